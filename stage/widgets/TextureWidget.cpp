#include "stage/widgets/TextureWidget.h"

#include "stage/draw/Texture.h"

namespace hc {

namespace {

const Texture& WhiteTexture() {
    static const std::unique_ptr<const Texture> white = [] {
        auto texture = std::make_unique<Texture>("White", 2, 2);
        texture->EditPixels().assign(2 * 2 * 4, 255);
        return texture;
    }();
    return *white;
}

}  // namespace

void TextureWidget::set_texture(const std::shared_ptr<const Texture>& texture) {
    if (m_texture == texture) return;
    m_texture = texture;
    MarkChanged();
}

void TextureWidget::set_uvRect(const Vector4& rect) {
    m_uvRect = rect;
    MarkChanged();
}

void TextureWidget::set_flip(Flip flip) {
    m_flip = flip;
    MarkChanged();
}

void TextureWidget::MakePixelPerfect() {
    if (m_texture) SetSize(m_texture->width, m_texture->height);
}

void TextureWidget::BuildQuads(std::vector<WidgetQuad>& filled) const {
    const Rect place = drawnRect();
    if (place.width() <= 0 || place.height() <= 0) return;
    const Vector2 from = {m_uvRect.x, m_uvRect.y};
    const Vector2 to = {m_uvRect.x + m_uvRect.z, m_uvRect.y + m_uvRect.w};
    filled.push_back({m_texture ? m_texture.get() : &WhiteTexture(),
                      {{{{place.left, place.bottom}, {from.x, to.y}, tint()},
                        {{place.left, place.top}, from, tint()},
                        {{place.right, place.top}, {to.x, from.y}, tint()},
                        {{place.right, place.bottom}, to, tint()}}}});
    if (m_flip != Flip::None) FlipQuads(filled, place, m_flip);
}

}  // namespace hc
