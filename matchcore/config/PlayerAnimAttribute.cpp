/*
 * Turns the XML of animation clips into AnimAttr objects with their key frames, and finds clips by
 * player state. ReadAnimAttr() builds one clip and calls ReadKeyEvent() for each of its events.
 * Clips are grouped in families, which are members of PlayerAnimAttribute: FindFamily() gets a
 * family from its name, while the table kClipsOfStates links player states to families. Both
 * lookups by state walk that table, so a new state needs a row there.
 */
#include "matchcore/config/PlayerAnimAttribute.h"

#include <algorithm>
#include <pugixml.hpp>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

// Reads a key event. Its id and its frame (`x`) are attributes; all other values are in child elements. A missing
// RotateType is 1. Any other missing child counts as one without attributes.
std::unique_ptr<KeyFrame> ReadKeyEvent(pugi::xml_node event) {
    const Name id(event.attribute("id").value());
    const auto frame = ParseStrict<int32_t>(event.attribute("x").value());
    const pugi::xml_node param = event.child("Param");

    // The id selects the class of the frame, and so which values the event must carry. Since each
    // subclass is returned as a unique_ptr to KeyFrame, KeyFrame needs a virtual destructor.
    if (id == KeyFrame_MoveToStartPos::ID) {
        return std::make_unique<KeyFrame_MoveToStartPos>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_Root2BallOffSet::ID) {
        return std::make_unique<KeyFrame_Root2BallOffSet>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_LayupShootPos::ID) {
        return std::make_unique<KeyFrame_LayupShootPos>(frame, XmlGetAttr_Vec3(param));
    }
    if (id == KeyFrame_Combo::ID) {
        // Both values are read as fixed-point numbers and cut to whole ones, so 12.7 gives 12.
        return std::make_unique<KeyFrame_Combo>(frame, XmlGetAttr_Number(param, "x").truncate(),
                                                XmlGetAttr_Number(param, "y").truncate());
    }
    if (id == KeyFrame_Blockable::ID) return std::make_unique<KeyFrame_Blockable>(frame, XmlGetAttr_Int(param, "x"));
    if (id == KeyFrame_DefenderSpasticity::ID) {
        return std::make_unique<KeyFrame_DefenderSpasticity>(frame, XmlGetAttr_Int(param, "x"));
    }
    if (id == KeyFrame_RotateToAngle::ID) {
        // Only the value 1 sets bWorld; another number, such as 2, leaves it false.
        const bool bWorld = XmlGetAttr_Number(event.child("WorldSpace"), "x") == IM::Number::one;
        return std::make_unique<KeyFrame_RotateToAngle>(frame, bWorld, XmlGetAttr_Number(param, "x"));
    }
    if (id == KeyFrame_RotateToBasket::ID) {
        const pugi::xml_node type = event.child("RotateType");
        return std::make_unique<KeyFrame_RotateToBasket>(frame, type ? XmlGetAttr_Int(type, "x") : 1,
                                                         XmlGetAttr_Int(event.child("Duration"), "x"));
    }
    // An id without a class of its own isn't an error. It gives a plain frame that has only its id
    // and frame number, and any Param is ignored.
    return std::make_unique<KeyFrame>(id, frame);
}

// Links a state to one family. `family` is a pointer to a member, so one constant table serves all
// PlayerAnimAttribute objects. `hasCombos` matters to GetAnimAttr() alone; GetAnimAttrById() also
// finds clips in rows where it is false.
struct ClipsOfState {
    PlayerStateType state;
    AnimAttrs PlayerAnimAttribute::*family;
    bool hasCombos = true;
};

// The clip families of each state. Layups and dunks have two: one for actions near the basket, and one for actions from
// farther away. GetAnimAttrById() searches a state's families in the order of this list. `false` means that combo
// windows have no effect in the state.
constexpr ClipsOfState kClipsOfStates[] = {
    {PlayerStateType::eCrossOver, &PlayerAnimAttribute::m_crossOver},
    {PlayerStateType::eDefenseCross, &PlayerAnimAttribute::m_crossOver, false},
    {PlayerStateType::ePickup, &PlayerAnimAttribute::m_pickup, false},
    {PlayerStateType::eCatch, &PlayerAnimAttribute::m_catch},
    {PlayerStateType::eBackToStand, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eBackTurnRun, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eBackBlock, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eBackCompete, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eBackToBack, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eBackToBackForward, &PlayerAnimAttribute::m_backToBack},
    {PlayerStateType::eInterception, &PlayerAnimAttribute::m_interception},
    {PlayerStateType::eRebound, &PlayerAnimAttribute::m_rebound, false},
    {PlayerStateType::ePass, &PlayerAnimAttribute::m_pass},
    {PlayerStateType::eLayup, &PlayerAnimAttribute::m_layupNear},
    {PlayerStateType::eLayup, &PlayerAnimAttribute::m_layupFar},
    {PlayerStateType::ePrepareToShoot, &PlayerAnimAttribute::m_shoot},
    {PlayerStateType::eShoot, &PlayerAnimAttribute::m_shoot},
    {PlayerStateType::eDunk, &PlayerAnimAttribute::m_dunkNear},
    {PlayerStateType::eDunk, &PlayerAnimAttribute::m_dunkFar},
    {PlayerStateType::eBlock, &PlayerAnimAttribute::m_block, false},
    {PlayerStateType::eBoxout, &PlayerAnimAttribute::m_boxout},
    {PlayerStateType::eFollowingDunk, &PlayerAnimAttribute::m_followingDunk, false},
    {PlayerStateType::eAlleyoopPass, &PlayerAnimAttribute::m_AlleyoopPass, false},
    {PlayerStateType::aAlleyoopDunk, &PlayerAnimAttribute::m_AlleyoopDunk, false},
    {PlayerStateType::eBoxoutTrunRound, &PlayerAnimAttribute::m_boxoutTurnRound},
    {PlayerStateType::eReboundingBall, &PlayerAnimAttribute::m_reboundingBall},
};

}  // namespace

std::unique_ptr<AnimAttr> ReadAnimAttr(pugi::xml_node clip) {
    auto attr = std::make_unique<AnimAttr>();
    attr->strAnim = Name(clip.attribute("name").value());
    // Without the attribute, dunkOffSet keeps its default.
    if (const auto offset = clip.attribute("dunkOffSet")) ReadLenient(offset.value(), attr->dunkOffSet);
    // Keeps the order of the events in the XML, on which GetKeyFrame() depends when an id occurs
    // twice.
    for (const pugi::xml_node event : clip.children("KeyEvent")) attr->keyFrame.push_back(ReadKeyEvent(event));
    return attr;
}

// Returns the first frame with the id, or nullptr if the clip has none. The clip still owns the
// frame, so the pointer must not outlive it.
const KeyFrame* AnimAttr::GetKeyFrame(Name id) const {
    for (const auto& key : keyFrame) {
        if (key->id == id) return key.get();
    }
    return nullptr;
}

// For eLayup, a clip that is only in m_layupFar is missed in the first matching row and found in
// the second. If both families have the name, the near one wins. A known state without the clip
// returns nullptr silently; only a state without a row in the table is logged.
const AnimAttr* PlayerAnimAttribute::GetAnimAttrById(PlayerStateType state, Name clip) const {
    bool isKnown = false;
    for (const ClipsOfState& clips : kClipsOfStates) {
        if (clips.state != state) continue;
        isKnown = true;
        if (const AnimAttr* attr = (this->*clips.family).Get(clip)) return attr;
    }
    if (!isKnown) Debug::LogErrorFormat("Unable to find state mapping:{0}", state);
    return nullptr;
}

// Collects the clips whose combo windows count in the state. eLayup gives the near clips and then
// the far ones. eDefenseCross gives none, although it shares m_crossOver with eCrossOver, because
// its row has `false`. A state without a row also gives an empty list, and nothing is logged.
std::vector<const AnimAttr*> PlayerAnimAttribute::GetAnimAttr(PlayerStateType state) const {
    std::vector<const AnimAttr*> all;
    for (const ClipsOfState& clips : kClipsOfStates) {
        if (clips.state != state || !clips.hasCombos) continue;
        for (const auto& [_, attr] : this->*clips.family) all.push_back(attr);
    }
    return all;
}

// Names must match exactly, including case, and some differ from the member's name: "PickBall"
// stands for m_pickup. An unknown name returns nullptr without a log entry, so the caller has to
// check. The pointer leads into this object and lets the caller change the family.
AnimAttrs* PlayerAnimAttribute::FindFamily(std::string_view family) {
    struct Family {
        std::string_view name;
        AnimAttrs PlayerAnimAttribute::*member;
    };
    static constexpr Family kFamilies[] = {
        {"Dunk_Near", &PlayerAnimAttribute::m_dunkNear},
        {"Dunk_Far", &PlayerAnimAttribute::m_dunkFar},
        {"Layup_Near", &PlayerAnimAttribute::m_layupNear},
        {"Layup_Far", &PlayerAnimAttribute::m_layupFar},
        {"Rebound", &PlayerAnimAttribute::m_rebound},
        {"Catch", &PlayerAnimAttribute::m_catch},
        {"Block", &PlayerAnimAttribute::m_block},
        {"Shoot", &PlayerAnimAttribute::m_shoot},
        {"CrossOver", &PlayerAnimAttribute::m_crossOver},
        {"BackToBack", &PlayerAnimAttribute::m_backToBack},
        {"Interception", &PlayerAnimAttribute::m_interception},
        {"PickBall", &PlayerAnimAttribute::m_pickup},
        {"Pass", &PlayerAnimAttribute::m_pass},
        {"FollowingDunk", &PlayerAnimAttribute::m_followingDunk},
        {"AlleyoopDunk", &PlayerAnimAttribute::m_AlleyoopDunk},
        {"AlleyoopPass", &PlayerAnimAttribute::m_AlleyoopPass},
        {"Boxout", &PlayerAnimAttribute::m_boxout},
        {"BoxoutTurnRound", &PlayerAnimAttribute::m_boxoutTurnRound},
        {"ReboundingBall", &PlayerAnimAttribute::m_reboundingBall},
    };
    const auto* at = std::find_if(std::begin(kFamilies), std::end(kFamilies),
                                  [family](const Family& known) { return known.name == family; });
    return at == std::end(kFamilies) ? nullptr : &(this->*at->member);
}

}  // namespace hc
