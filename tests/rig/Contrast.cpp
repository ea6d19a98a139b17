#include "tests/rig/Contrast.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

constexpr float kMost = 21;

// Returns a colour's relative luminance: the brightness that people perceive, from 0 to 1.
float LuminanceOf(const Colour& colour) {
    const auto linear = [](float part) {
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b);
}

Colour TexelAt(const Texture& texture, Vector2 uv) {
    const int x = std::clamp(static_cast<int>(uv.x * static_cast<float>(texture.width)), 0, texture.width - 1);
    const int y = std::clamp(static_cast<int>(uv.y * static_cast<float>(texture.height)), 0, texture.height - 1);
    const Texture::Pixels& pixels = texture.pixels();
    const size_t at = 4 * (static_cast<size_t>(y) * static_cast<size_t>(texture.width) + static_cast<size_t>(x));
    if (texture.format != Texture::Format::Colour || at + 3 >= pixels.size()) return {0, 0, 0, 0};
    return Colour32{pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]};
}

// Paints a widget's colour at a point of the world over the colour that is there.
void Paint(const Widget& widget, const Vector3& point, Colour& there) {
    const Vector3 local = widget.transform().ToLocal(point);
    for (const WidgetQuad& quad : widget.quads) {
        const auto& [from, unused, to, unusedToo] = quad.corners;
        const Vector2 size = to.position - from.position;
        const Vector2 share = {(local.x - from.position.x) / size.x, (local.y - from.position.y) / size.y};
        if (!quad.texture || !Rect{0, 0, 1, 1}.Contains(share)) continue;
        const Vector2 uv = {Lerp(from.uv.x, to.uv.x, share.x), Lerp(from.uv.y, to.uv.y, share.y)};
        const Colour colour = TexelAt(*quad.texture, uv) * Colour(from.colour);
        there = Lerp(there, colour, colour.a * widget.finalAlpha());
    }
}

}  // namespace

float ContrastOf(const Label& label) {
    if (label.effect() == TextEffect::Outline) return kMost;
    std::vector<const Widget*> behind;
    const DrawOrder order = label.panel()->OrderOf(&label);
    for (const Widget* widget : label.object().GetComponentAbove<UIRoot>()->object().GetComponentsBelow<Widget>()) {
        const bool isText = dynamic_cast<const Label*>(widget) != nullptr;
        if (!isText && widget->isVisible() && widget->panel()->OrderOf(widget) < order) behind.push_back(widget);
    }
    std::ranges::sort(behind, {}, [](const Widget* widget) { return widget->panel()->OrderOf(widget); });

    float least = kMost;
    for (const WidgetQuad& quad : label.quads) {
        const Vector2 middle = (quad.corners[0].position + quad.corners[2].position) / 2;
        const Vector3 point = label.transform().ToWorld({middle.x, middle.y, 0});
        Colour ground = {0, 0, 0, 1};
        for (const Widget* widget : behind) Paint(*widget, point, ground);
        const Colour ink = Lerp(ground, quad.corners[0].colour, label.finalAlpha());
        const auto [dark, light] = std::minmax({LuminanceOf(ground), LuminanceOf(ink)});
        least = std::min(least, (light + 0.05f) / (dark + 0.05f));
    }
    return least;
}

}  // namespace hc
