/*
 * Works out colours at sample points from the widgets' quads and textures instead of reading back
 * a drawn image. For contrast, it collects the widgets behind the measured one, paints them in
 * drawing order over opaque black, and compares the luminance of the result with that of the
 * foreground. Comparing two pictures uses the same painting, but on white and without the widgets
 * behind them. The quads must therefore be up to date when a measurement starts.
 */
#include "tests/rig/Contrast.h"

#include <algorithm>
#include <cmath>
#include <vector>

#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"
#include "stage/widgets/Sprite.h"
#include "stage/widgets/UIRoot.h"

namespace hc {

namespace {

// The ratio of white to black: (1 + 0.05) / (0 + 0.05).
constexpr float kMost = 21;

// Returns a colour's relative luminance: the brightness that people perceive, from 0 to 1.
float LuminanceOf(const Colour& colour) {
    const auto linear = [](float part) {
        // Undoes the sRGB curve, because the weights below apply to linear light. A channel of 0.5
        // becomes about 0.21.
        return part <= 0.04045f ? part / 12.92f : std::pow((part + 0.055f) / 1.055f, 2.4f);
    };
    return 0.2126f * linear(colour.r) + 0.7152f * linear(colour.g) + 0.0722f * linear(colour.b);
}

Colour TexelAt(const Texture& texture, Vector2 uv) {
    // A coordinate of exactly 1 would lie one past the edge: with a width of 64 it gives 64, which
    // is clamped to 63.
    const int x = std::clamp(static_cast<int>(uv.x * static_cast<float>(texture.width)), 0, texture.width - 1);
    const int y = std::clamp(static_cast<int>(uv.y * static_cast<float>(texture.height)), 0, texture.height - 1);
    const Texture::Pixels& pixels = texture.pixels();
    const size_t at = 4 * (static_cast<size_t>(y) * static_cast<size_t>(texture.width) + static_cast<size_t>(x));
    // A transparent result makes Paint() leave the colour beneath unchanged.
    if (texture.format != Texture::Format::Colour || at + 3 >= pixels.size()) return {0, 0, 0, 0};
    return Colour32{pixels[at], pixels[at + 1], pixels[at + 2], pixels[at + 3]};
}

// Paints a widget's colour at a point of the world over the colour that is there.
void Paint(const Widget& widget, const Vector3& point, Colour& there) {
    const Vector3 local = widget.transform().ToLocal(point);
    for (const WidgetQuad& quad : widget.quads) {
        // Two opposite corners are enough for an upright rectangle. In a mirrored quad the signs
        // cancel: from 10 to 0, the point 4 gives -6 / -10 = 0.6.
        const auto& [from, unused, to, unusedToo] = quad.corners;
        const Vector2 size = to.position - from.position;
        const Vector2 share = {(local.x - from.position.x) / size.x, (local.y - from.position.y) / size.y};
        if (!quad.texture || !Rect{0, 0, 1, 1}.Contains(share)) continue;
        const Vector2 uv = {Lerp(from.uv.x, to.uv.x, share.x), Lerp(from.uv.y, to.uv.y, share.y)};
        const Colour colour = TexelAt(*quad.texture, uv) * Colour(from.colour);
        there = Lerp(there, colour, colour.a * widget.finalAlpha());
    }
}

// Returns the widgets that are drawn before this one, in order.
std::vector<const Widget*> WidgetsBehind(const Widget& front) {
    std::vector<const Widget*> behind;
    const DrawOrder order = front.panel()->OrderOf(&front);
    for (const Widget* widget : front.object().GetComponentAbove<UIRoot>()->object().GetComponentsBelow<Widget>()) {
        const bool isText = dynamic_cast<const Label*>(widget) != nullptr;
        // The strict comparison also excludes the widget itself.
        if (!isText && widget->isVisible() && widget->panel()->OrderOf(widget) < order) behind.push_back(widget);
    }
    std::ranges::sort(behind, {}, [](const Widget* widget) { return widget->panel()->OrderOf(widget); });
    return behind;
}

float ContrastBetween(const Colour& a, const Colour& b) {
    // The braces matter: with a list, minmax returns values, but with two plain arguments it would
    // return references to temporaries that no longer exist.
    const auto [dark, light] = std::minmax({LuminanceOf(a), LuminanceOf(b)});
    return (light + 0.05f) / (dark + 0.05f);
}

}  // namespace

float ContrastOf(const Label& label) {
    if (label.effect() == TextEffect::Outline) return kMost;
    const std::vector<const Widget*> behind = WidgetsBehind(label);
    // A label without quads keeps this value.
    float least = kMost;
    for (const WidgetQuad& quad : label.quads) {
        const Vector2 middle = (quad.corners[0].position + quad.corners[2].position) / 2;
        const Vector3 point = label.transform().ToWorld({middle.x, middle.y, 0});
        Colour ground = {0, 0, 0, 1};
        for (const Widget* widget : behind) Paint(*widget, point, ground);
        // A faded label is judged by the colour that reaches the screen. White at half alpha on
        // black gives 0.5, and a ratio of about 5.3 instead of 21.
        const Colour ink = Lerp(ground, quad.corners[0].colour, label.finalAlpha());
        least = std::min(least, ContrastBetween(ground, ink));
    }
    return least;
}

float ContrastAtEndOf(const Sprite& bar) {
    const Rect& rect = bar.rect();
    // One unit inside the filled part, counted from the left: a bar from -100 to 100 that is half
    // full is measured at -1.
    const float end = rect.left + bar.fillAmount() * rect.width() - 1;
    const Vector3 point = bar.transform().ToWorld({end, rect.centre().y, 0});
    Colour ground = {0, 0, 0, 1};
    for (const Widget* widget : WidgetsBehind(bar)) Paint(*widget, point, ground);
    return ContrastBetween(ground, bar.colour());
}

float GreyDifference(const Sprite& a, const Sprite& b) {
    constexpr int kSteps = 24;
    const auto brightnessAt = [](const Sprite& sprite, Vector2 share) {
        const Rect& rect = sprite.rect();
        // Samples lie at shares of each sprite's own rectangle, so size and position don't matter.
        const Vector3 local = {Lerp(rect.left, rect.right, share.x), Lerp(rect.bottom, rect.top, share.y), 0};
        Colour there = {1, 1, 1, 1};
        Paint(sprite, sprite.transform().ToWorld(local), there);
        return LuminanceOf(there);
    };
    float sum = 0;
    for (int x = 0; x < kSteps; ++x) {
        for (int y = 0; y < kSteps; ++y) {
            const Vector2 share = {(static_cast<float>(x) + 0.5f) / kSteps, (static_cast<float>(y) + 0.5f) / kSteps};
            sum += std::abs(brightnessAt(a, share) - brightnessAt(b, share));
        }
    }
    return sum / (kSteps * kSteps);
}

}  // namespace hc
