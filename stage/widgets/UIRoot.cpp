#include "stage/widgets/UIRoot.h"

#include "stage/objects/World.h"

namespace hc {

void UIRoot::set_designHeight(int height) {
    m_designHeight = std::max(height, 1);
    transform().set_localScale(Vector3::one * (2 / static_cast<float>(m_designHeight)));
}

Rect UIRoot::rect() const {
    const Vector2 screen = World::Instance().screenSize;
    const auto height = static_cast<float>(m_designHeight);
    return Rect::Around({}, {height * screen.x / screen.y, height});
}

float UIRoot::pixelsPerUnit() const {
    return World::Instance().screenSize.y / static_cast<float>(m_designHeight);
}

}  // namespace hc
