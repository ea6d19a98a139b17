/*
 * Builds the textured quads of a sprite. BuildQuads() looks up the sprite in its atlas and picks a
 * function for its type, which divides the rectangle into parts and hands each to a Painter. The
 * Painter derives texture coordinates from a corner's place in the rectangle, so cut parts show
 * cut pixels. Flipping comes last and mirrors the finished quads, so the other steps needn't know
 * about it. The setters call MarkChanged() after a change.
 */
#include "stage/widgets/Sprite.h"

#include <cmath>

#include "stage/draw/Texture.h"

namespace hc {

namespace {

// Adds quads that show parts of a texture in parts of a rectangle.
struct Painter {
    std::vector<WidgetQuad>& quads;
    const Texture& texture;
    Colour32 colour;

    // `pixels` is measured from the texture's upper left corner, so its bottom is larger than its top.
    void Add(const Rect& place, const Rect& pixels) const {
        // Drops parts without an area, such as slices without a border or a bar filled to 0. It
        // also protects the divisions by width and height in AddCorners().
        if (place.width() <= 0 || place.height() <= 0) return;
        AddCorners({place.left, place.bottom}, {place.left, place.top}, {place.right, place.top},
                   {place.right, place.bottom}, place, pixels);
    }
    // Takes the corners in the order that Add() uses: lower left, upper left, upper right, lower
    // right. They may lie anywhere in `place`, which only sets the scale between positions and
    // pixels.
    void AddCorners(Vector2 a, Vector2 b, Vector2 c, Vector2 d, const Rect& place, const Rect& pixels) const {
        const auto corner = [&](Vector2 at) {
            const float x = pixels.left + (at.x - place.left) / place.width() * pixels.width();
            // pixels.height() is negative, since the texture's y points down. For rows 10 to 30, a
            // corner halfway up gives 30 + 0.5 * -20 = 20.
            const float y = pixels.bottom + (at.y - place.bottom) / place.height() * pixels.height();
            return WidgetQuad::Corner{
                at, {x / static_cast<float>(texture.width), y / static_cast<float>(texture.height)}, colour};
        };
        quads.push_back({&texture, {corner(a), corner(b), corner(c), corner(d)}});
    }
};

Rect PixelsOf(const AtlasSprite& sprite) {
    const auto x = static_cast<float>(sprite.x), y = static_cast<float>(sprite.y);
    return {x, y + static_cast<float>(sprite.height), x + static_cast<float>(sprite.width), y};
}

void AddSliced(const Painter& painter, const Rect& place, const AtlasSprite& sprite) {
    const Rect pixels = PixelsOf(sprite);
    const auto left = static_cast<float>(sprite.left), right = static_cast<float>(sprite.right);
    const auto top = static_cast<float>(sprite.top), bottom = static_cast<float>(sprite.bottom);
    // Borders shrink if the rectangle is too small for them.
    const float fitX = std::min(1.0f, place.width() / std::max(left + right, 0.01f));
    // The 0.01 avoids a division by zero for sprites without borders.
    const float fitY = std::min(1.0f, place.height() / std::max(top + bottom, 0.01f));
    // Borders of 10 and 10 in a width of 10 get fitX = 0.5 and take 5 each. The middle column is
    // then empty, and Painter::Add() skips it.
    const float xs[] = {place.left, place.left + left * fitX, place.right - right * fitX, place.right};
    const float ys[] = {place.bottom, place.bottom + bottom * fitY, place.top - top * fitY, place.top};
    const float us[] = {pixels.left, pixels.left + left, pixels.right - right, pixels.right};
    // Runs from bottom to top like `ys`, so the lower border is subtracted and the upper one added
    // in the texture's downward rows.
    const float vs[] = {pixels.bottom, pixels.bottom - bottom, pixels.top + top, pixels.top};
    for (int y = 0; y < 3; ++y) {
        for (int x = 0; x < 3; ++x) {
            painter.Add({xs[x], ys[y], xs[x + 1], ys[y + 1]}, {us[x], vs[y], us[x + 1], vs[y + 1]});
        }
    }
}

void AddTiled(const Painter& painter, const Rect& place, const AtlasSprite& sprite) {
    const Rect pixels = PixelsOf(sprite);
    // The minimum keeps the loops advancing for a sprite without a size, and limits the number of
    // quads for a tiny one.
    const auto width = static_cast<float>(std::max(sprite.width, 2));
    const auto height = static_cast<float>(std::max(sprite.height, 2));
    for (float y = place.bottom; y < place.top; y += height) {
        const float high = std::min(height, place.top - y);
        for (float x = place.left; x < place.right; x += width) {
            // The last column is cut, not squeezed: a sprite 32 wide fills a width of 80 with 32,
            // 32 and 16, and the same 16 pixels are taken from its left side.
            const float wide = std::min(width, place.right - x);
            painter.Add({x, y, x + wide, y + high},
                        {pixels.left, pixels.bottom, pixels.left + wide, pixels.bottom - high});
        }
    }
}

// Returns a point on the rectangle's edge. `turns` is the point's angle around the centre in full circles, clockwise
// from the top. The angle is measured in a square, which is then stretched to the rectangle. So 1/8 is always the upper
// right corner.
Vector2 EdgePoint(const Rect& place, float turns) {
    const float angle = turns * 2 * kPi;
    const float x = std::sin(angle), y = std::cos(angle);
    // Dividing by the larger coordinate moves the point from the circle to the square around it.
    // At 1/8 both are about 0.707, so the result is 1, 1, the upper right corner.
    const float reach = 1 / std::max(std::abs(x), std::abs(y));
    return {place.centre().x + x * reach * place.width() / 2, place.centre().y + y * reach * place.height() / 2};
}

void AddFilled(const Painter& painter, const Rect& place, const AtlasSprite& sprite, FillDirection direction,
               float amount, bool isInverted) {
    const Rect pixels = PixelsOf(sprite);
    if (direction == FillDirection::Radial) {
        // An inverted fill keeps the end of the circle: an amount of 0.25 covers 0.75 to 1, the
        // upper left quarter.
        const float begin = isInverted ? 1 - amount : 0;
        const float end = isInverted ? 1 : amount;
        for (float at = begin; at < end;) {
            // Adds triangles that end at the rectangle's corners, which lie at 1/8, 3/8, 5/8 and 7/8 of a full
            // circle.
            const float corner = (std::floor(at * 4 + 0.5f) + 0.5f) / 4;
            // Rounding can yield the corner where `at` already is. Moving on by a quarter then
            // keeps the loop from standing still. An amount of 0.5 gives the pieces 0 to 0.125,
            // 0.125 to 0.375 and 0.375 to 0.5.
            const float next = std::min(corner > at + 1e-5f ? corner : corner + 0.25f, end);
            const Vector2 last = EdgePoint(place, next);
            // A quad with two equal corners serves as a triangle.
            painter.AddCorners(place.centre(), EdgePoint(place, at), last, last, place, pixels);
            at = next;
        }
        return;
    }
    // Rectangle and pixels are cut by the same fraction, so filling uncovers the sprite without
    // stretching it. At 0.25, a bar 200 wide shows the left quarter of the pixels in its left 50
    // units, or the right quarter on the right if inverted.
    Rect part = place, shown = pixels;
    if (direction == FillDirection::Horizontal) {
        (isInverted ? part.left : part.right) =
            isInverted ? place.right - place.width() * amount : place.left + place.width() * amount;
        (isInverted ? shown.left : shown.right) =
            isInverted ? pixels.right - pixels.width() * amount : pixels.left + pixels.width() * amount;
    } else {
        (isInverted ? part.bottom : part.top) =
            isInverted ? place.top - place.height() * amount : place.bottom + place.height() * amount;
        (isInverted ? shown.bottom : shown.top) =
            isInverted ? pixels.top - pixels.height() * amount : pixels.bottom + pixels.height() * amount;
    }
    painter.Add(part, shown);
}

}  // namespace

void FlipQuads(std::vector<WidgetQuad>& quads, const Rect& within, Flip flip) {
    const bool flipsX = flip == Flip::Horizontally || flip == Flip::Both;
    const bool flipsY = flip == Flip::Vertically || flip == Flip::Both;
    for (WidgetQuad& quad : quads) {
        for (WidgetQuad::Corner& corner : quad.corners) {
            // Only positions are mirrored, while the texture coordinates stay with their corners,
            // and that turns the picture round. Within 10 to 30, x = 12 becomes 28.
            if (flipsX) corner.position.x = within.left + within.right - corner.position.x;
            if (flipsY) corner.position.y = within.bottom + within.top - corner.position.y;
        }
        // Mirroring in one direction reverses the order of the corners. This restores it.
        if (flipsX != flipsY) std::swap(quad.corners[1], quad.corners[3]);
    }
}

void Sprite::set_atlas(const std::shared_ptr<const Atlas>& atlas) {
    // Compares the pointers, not the contents of the atlases.
    if (m_atlas == atlas) return;
    m_atlas = atlas;
    MarkChanged();
}

void Sprite::set_spriteName(const std::string& name) {
    if (m_spriteName == name) return;
    m_spriteName = name;
    MarkChanged();
}

void Sprite::set_type(SpriteType type) {
    m_type = type;
    MarkChanged();
}

void Sprite::set_flip(Flip flip) {
    if (m_flip == flip) return;
    m_flip = flip;
    MarkChanged();
}

void Sprite::set_fillDirection(FillDirection direction) {
    m_fillDirection = direction;
    MarkChanged();
}

void Sprite::set_fillAmount(float amount) {
    // Clamped before the comparison, so that a bar that is already full ignores values above 1.
    amount = Clamp01(amount);
    if (m_fillAmount == amount) return;
    m_fillAmount = amount;
    MarkChanged();
}

void Sprite::set_isFillInverted(bool isInverted) {
    m_isFillInverted = isInverted;
    MarkChanged();
}

const AtlasSprite* Sprite::Find() const {
    return m_atlas ? m_atlas->sprites.Find(m_spriteName) : nullptr;
}

void Sprite::MakePixelPerfect() {
    // Without a sprite the widget keeps its size.
    if (const AtlasSprite* const sprite = Find()) SetSize(sprite->width, sprite->height);
}

void Sprite::BuildQuads(std::vector<WidgetQuad>& filled) const {
    const AtlasSprite* const sprite = Find();
    // Adds no quads if the atlas, the sprite or the texture is missing. Find() has already ruled
    // out a missing atlas when m_atlas is used here.
    if (!sprite || !m_atlas->texture) return;
    const Rect place = drawnRect();
    // The painter refers to `filled` and to the texture without owning them, so it must not
    // outlive this call.
    const Painter painter = {filled, *m_atlas->texture, tint()};
    switch (m_type) {
        case SpriteType::Simple:
            painter.Add(place, PixelsOf(*sprite));
            break;
        case SpriteType::Sliced:
            AddSliced(painter, place, *sprite);
            break;
        case SpriteType::Tiled:
            AddTiled(painter, place, *sprite);
            break;
        case SpriteType::Filled:
            AddFilled(painter, place, *sprite, m_fillDirection, m_fillAmount, m_isFillInverted);
            break;
    }
    // Mirrors all quads in `filled`, including those that were there before the call, so a caller
    // should pass only quads that belong to this sprite.
    if (m_flip != Flip::None) FlipQuads(filled, place, m_flip);
}

}  // namespace hc
