// Base class of elements that pop up over the court: a number made of digit sprites, or the image for a missed shot. An
// effector animates the element.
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

    // Sets the colour of all sprites that are direct children of this object.
    virtual void SetColor(const Colour& colour);

    std::unique_ptr<UINumberEffector> m_effector;
};

enum class NumberAlignment { left, right, center };
HC_ENUM_NAMES(NumberAlignment, left, right, center)

// A number made of digit sprites. They are created again when its value or its alignment has changed.
class UINumber : public UIPopupElement {
public:
    using Alignment = NumberAlignment;

    // Sets the range of depths for the digits that are created next.
    void SetOrder(int32_t depth) { m_depth = depth * m_depthSectionCount; }
    // Sets the depth of all current digits.
    void _SetOrder(int32_t depth);

    int32_t m_value = 0;  // the number to show; a negative one is ignored
    Alignment m_alignMode = Alignment::left;
    std::shared_ptr<const Atlas> m_atlas;
    float m_fIntervalAdjust = 1;       // distance between digits, as a multiple of their width
    int32_t m_depth = 0;               // depth of the first digit
    int32_t m_depthSectionCount = 20;  // depths reserved for each number, so that two numbers never mix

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
