// A widget that shows a sprite of an atlas, in one of four ways: stretched; sliced, so that its borders keep their
// size; tiled; or filled up to an amount, for bars and dials.
#pragma once

#include <string>

#include "stage/widgets/Atlas.h"
#include "stage/widgets/Widget.h"

namespace hc {

enum class SpriteType { Simple, Sliced, Tiled, Filled };
HC_ENUM_NAMES(SpriteType, Simple, Sliced, Tiled, Filled)
enum class Flip { None, Horizontally, Vertically, Both };
HC_ENUM_NAMES(Flip, None, Horizontally, Vertically, Both)
// Radial: clockwise about the centre, from the top.
enum class FillDirection { Horizontal, Vertical, Radial };
HC_ENUM_NAMES(FillDirection, Horizontal, Vertical, Radial)

// Mirrors quads within a rectangle.
void FlipQuads(std::vector<WidgetQuad>& quads, const Rect& within, Flip flip);

class Sprite : public Widget {
public:
    const std::shared_ptr<const Atlas>& atlas() const { return m_atlas; }
    void set_atlas(const std::shared_ptr<const Atlas>& atlas);
    const std::string& spriteName() const { return m_spriteName; }  // an unknown name shows nothing
    void set_spriteName(const std::string& name);
    SpriteType type() const { return m_type; }
    void set_type(SpriteType type);
    Flip flip() const { return m_flip; }
    void set_flip(Flip flip);

    FillDirection fillDirection() const { return m_fillDirection; }
    void set_fillDirection(FillDirection direction);
    float fillAmount() const { return m_fillAmount; }  // 0 to 1
    void set_fillAmount(float amount);
    bool isFillInverted() const { return m_isFillInverted; }  // fills from the opposite end
    void set_isFillInverted(bool isInverted);

    void MakePixelPerfect() override;
    void BuildQuads(std::vector<WidgetQuad>& filled) const override;

private:
    const AtlasSprite* Find() const;

    std::shared_ptr<const Atlas> m_atlas;
    std::string m_spriteName;
    SpriteType m_type = SpriteType::Simple;
    Flip m_flip = Flip::None;
    FillDirection m_fillDirection = FillDirection::Horizontal;
    float m_fillAmount = 1;
    bool m_isFillInverted = false;
};

}  // namespace hc
