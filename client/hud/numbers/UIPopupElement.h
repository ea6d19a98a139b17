// What may pop out of the court: a number made of digit sprites, or the picture for a miss. An effector moves it.
#pragma once

#include <memory>
#include <vector>

#include "base/EnumNames.h"
#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class Atlas;
class Sprite;
class UINumberEffector;

class UIPopupElement : public Component {
public:
    UIPopupElement();
    ~UIPopupElement() override;

    // Of the sprites right below it.
    virtual void SetColor(const Colour& colour);

    std::unique_ptr<UINumberEffector> m_effector;
};

enum class NumberAlignment { left, right, center };
HC_ENUM_NAMES(NumberAlignment, left, right, center)

// It draws its digits anew when its value or its alignment has changed.
class UINumber : public UIPopupElement {
public:
    using Alignment = NumberAlignment;

    // Gives it that section of the depths, from its next drawing on.
    void SetOrder(int32_t depth) { m_depth = depth * m_depthSectionCount; }
    // Gives the digits that stand now this very depth.
    void _SetOrder(int32_t depth);

    int32_t m_value = 0;  // below zero nothing is drawn
    Alignment m_alignMode = Alignment::left;
    std::shared_ptr<const Atlas> m_atlas;
    float m_fIntervalAdjust = 1;       // how far apart the digits stand, in their own width
    int32_t m_depth = 0;               // of the first digit
    int32_t m_depthSectionCount = 20;  // depths for each number, so that two never mix their digits

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    bool Validate() const;
    void IntepretToNumber(int32_t value);
    void _AlignCenter();

    std::vector<Ref<Sprite>> m_sprites;  // left to right
    int32_t m_iLastValue = 0;
    Alignment m_lastAlignment = Alignment::left;
};

class UIPopup_Miss : public UIPopupElement {
public:
    void SetColor(const Colour& colour) override;

protected:
    void OnStarted() override;

private:
    Ref<Sprite> mPic;
};

}  // namespace hc
