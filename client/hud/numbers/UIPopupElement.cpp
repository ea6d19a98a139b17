/*
 * Builds a number from one sprite per decimal digit, and tints elements for their effectors.
 * UINumber::OnUpdate() compares value and alignment with those drawn last; on a change it checks
 * the object's place in the hierarchy, discards the old digits, lays out new ones from left to
 * right and shifts them if they are to be centred. UIPopup_Miss uses a single sprite that already
 * exists below its object.
 */
#include "client/hud/numbers/UIPopupElement.h"

#include "base/Debug.h"
#include "client/common/TagDef.h"
#include "client/hud/numbers/UINumberEffector.h"
#include "client/resources/ResourceLoadManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/widgets/Sprite.h"

namespace hc {

// Defined here, where UINumberEffector is a complete type, because the unique_ptr must be able to
// delete it and the header only declares it.
UIPopupElement::UIPopupElement() = default;
UIPopupElement::~UIPopupElement() = default;

void UIPopupElement::SetColor(const Colour& colour) {
    for (const SceneObject* child : object().children()) {
        if (Sprite* const sprite = child->GetComponent<Sprite>()) sprite->set_colour(colour);
    }
}

// --- a number

void UINumber::OnStarted() {
    if (!m_atlas)
        m_atlas = ResourceLoadManager::Instance().GetAtlas("Atlas/NumberUI", true, ResourceTag::etAtlasNotConfirmed);
    if (!m_atlas) Debug::LogError("atlas can not be loaded.");
}

void UINumber::OnUpdate(const StageTime& time) {
    // The new value is stored only after Validate() succeeds, so a number in the wrong place is
    // tried again, and logs its error, in each update.
    if ((m_value == m_iLastValue && m_alignMode == m_lastAlignment) || !Validate()) return;
    m_iLastValue = m_value;
    m_lastAlignment = m_alignMode;
    // The list has to be empty before the rebuild, because IntepretToNumber() counts its entries
    // to find each digit's depth.
    for (const Ref<Sprite>& digit : std::exchange(m_sprites, {})) digit->object().DestroyNow();
    IntepretToNumber(m_value);
    if (m_alignMode == Alignment::center) _AlignCenter();
}

bool UINumber::Validate() const {
    if (m_value < 0) return false;
    for (const SceneObject* above = object().parent(); above; above = above->parent()) {
        if (above->tag.name() == TagDef::GUIRoot && above->layer == object().layer) return true;
    }
    Debug::LogError("GUINumber component owner must attached under UIRoot and layer must be the same");
    return false;
}

void UINumber::IntepretToNumber(int32_t value) {
    const std::string digits = std::to_string(value);
    if (std::ssize(digits) > m_depthSectionCount) {
        Debug::LogWarningFormat("number value: {0}exceed: {1}", digits.size(), m_depthSectionCount);
    }
    float offset = 0;
    // 105 becomes Time1, Time0 and Time5. With sprites 30 wide and an interval of 1, their centres
    // are at 15, 45 and 75; _AlignCenter() then moves them by 45, to -30, 0 and 30.
    for (const char digit : digits) {
        Sprite& sprite = SceneObject::Create("Digit", &object()).AddComponent<Sprite>();
        sprite.set_atlas(m_atlas);
        sprite.set_spriteName(Format("Time{0}", digit));
        sprite.set_depth(m_depth + static_cast<int>(m_sprites.size()));
        sprite.MakePixelPerfect();
        const auto width = static_cast<float>(sprite.width());
        sprite.transform().set_localPosition({offset + width / 2, 0, 0});
        offset += width * m_fIntervalAdjust;
        m_sprites.emplace_back(sprite);
    }
}

void UINumber::_AlignCenter() {
    float width = 0;
    for (const Ref<Sprite>& digit : m_sprites) width += static_cast<float>(digit->width());
    for (SceneObject* child : object().children()) {
        child->transform.set_localPosition(child->transform.localPosition() - Vector3{width / 2, 0, 0});
    }
}

void UINumber::_SetOrder(int32_t depth) {
    for (const Ref<Sprite>& digit : m_sprites) digit->set_depth(depth);
}

// --- a miss

void UIPopup_Miss::OnStarted() {
    mPic = object().GetComponentBelow<Sprite>();
    if (mPic) mPic->MakePixelPerfect();
}

// The sprite may be deeper than a direct child, where the base class would not look. It is null
// until OnStarted() has found it.
void UIPopup_Miss::SetColor(const Colour& colour) {
    if (mPic) mPic->set_colour(colour);
}

}  // namespace hc
