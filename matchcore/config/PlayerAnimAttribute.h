// What happens where inside a clip: the frame at which the ball leaves the hand, the frames in which a shot can be
// blocked, where a layup begins. Authors write these key frames clip by clip, in families of actions; a player
// holds the clips of his body type, and his states ask by clip and by key frame.
//
// Clips and key frames belong to the table and are shared by every player and every match. Which combo windows are
// open changes in play, so a match keeps a list of those itself.
#pragma once

#include <cstdint>
#include <memory>
#include <string_view>
#include <vector>

#include "base/NameMap.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/PlayerStateType.h"

namespace pugi {
class xml_node;
}

namespace hc {

// The id says which of the kinds below a key frame is; any other id is a plain mark, such as "OnShoot".
struct KeyFrame {
    Name id;
    int32_t frame = 0;

    KeyFrame(Name id_, int32_t frame_) : id(id_), frame(frame_) {}
    virtual ~KeyFrame() = default;

    // Seconds from the start of a clip with that many frames a second.
    IM::Number TimeAt(IM::Number frameRate) const { return IM::Number::FromInt(frame) / frameRate; }
};

// Where a layup starts, from the basket.
struct KeyFrame_MoveToStartPos final : KeyFrame {
    static inline const Name ID{"MoveToStartPos"};
    KeyFrame_MoveToStartPos(int32_t frame_, const IM::Vector3& toBasketOffset_)
        : KeyFrame(ID, frame_), toBasketOffset(toBasketOffset_) {}
    IM::Vector3 toBasketOffset;
};

// From the root to the ball.
struct KeyFrame_Root2BallOffSet final : KeyFrame {
    static inline const Name ID{"Root2BallOffSet"};
    KeyFrame_Root2BallOffSet(int32_t frame_, const IM::Vector3& offset_) : KeyFrame(ID, frame_), offset(offset_) {}
    IM::Vector3 offset;
};

// Where a layup leaves the hand, from the basket.
struct KeyFrame_LayupShootPos final : KeyFrame {
    static inline const Name ID{"OnLayupShot"};
    KeyFrame_LayupShootPos(int32_t frame_, const IM::Vector3& toBasketOffset_)
        : KeyFrame(ID, frame_), toBasketOffset(toBasketOffset_) {}
    IM::Vector3 toBasketOffset;
};

// A window in which the next action of a combo may begin.
struct KeyFrame_Combo final : KeyFrame {
    static inline const Name ID{"Combo"};
    KeyFrame_Combo(int32_t frame_, int32_t blockFrame_, int32_t blockableId_)
        : KeyFrame(ID, frame_), blockFrame(blockFrame_), blockableId(blockableId_) {}
    int32_t blockFrame;   // its length in frames
    int32_t blockableId;  // the combo's id
};

// The frames in which an action can be blocked.
struct KeyFrame_Blockable final : KeyFrame {
    static inline const Name ID{"blockable"};
    KeyFrame_Blockable(int32_t frame_, int32_t blockFrame_) : KeyFrame(ID, frame_), blockFrame(blockFrame_) {}
    int32_t blockFrame;  // how many
};

// How long a defender is stiff.
struct KeyFrame_DefenderSpasticity final : KeyFrame {
    static inline const Name ID{"DefenderSpasticity"};
    KeyFrame_DefenderSpasticity(int32_t frame_, int32_t frameLength_)
        : KeyFrame(ID, frame_), frameLength(frameLength_) {}
    int32_t frameLength;
};

// Turns the player to an angle, from the world's forward or from the state's own direction.
struct KeyFrame_RotateToAngle final : KeyFrame {
    static inline const Name ID{"RotateToAngle"};
    KeyFrame_RotateToAngle(int32_t frame_, bool bWorld_, IM::Number angle_)
        : KeyFrame(ID, frame_), bWorld(bWorld_), angle(angle_) {}
    bool bWorld;
    IM::Number angle;  // degrees
};

// Turns the player to the basket within `duration` frames.
struct KeyFrame_RotateToBasket final : KeyFrame {
    static inline const Name ID{"RotateToBasket"};
    KeyFrame_RotateToBasket(int32_t frame_, int32_t rot_type_, int32_t duration_)
        : KeyFrame(ID, frame_), rot_type(rot_type_), duration(duration_) {}
    int32_t rot_type;  // 0 at once, 1 smoothly
    int32_t duration;
    IM::Number frameRate = IM::Number::one;  // the clip's, once the clips are read
};

// The key frames of one clip.
struct AnimAttr {
    Name strAnim;
    std::vector<std::unique_ptr<KeyFrame>> keyFrame;  // in table order
    IM::Number dunkOffSet = IM::Number::one;

    // The first of that id.
    const KeyFrame* GetKeyFrame(Name id) const;
    // The first of a kind: Get<KeyFrame_Blockable>().
    template <class Kind>
    const Kind* Get() const {
        return dynamic_cast<const Kind*>(GetKeyFrame(Kind::ID));
    }
};

// A clip's element of the animation table: its name, its dunk offset and its "KeyEvent" children.
std::unique_ptr<AnimAttr> ReadAnimAttr(pugi::xml_node clip);

using AnimFamily = NameMap<std::unique_ptr<AnimAttr>>;  // by clip, as the table owns them
using AnimAttrs = NameMap<const AnimAttr*>;             // by clip, as a player refers to them

// One player's clips by family.
class PlayerAnimAttribute {
public:
    // The clip's key frames for a state; none for a clip or a state without any.
    const AnimAttr* GetAnimAttrById(PlayerStateType state, Name clip) const;
    // All clips of a state, for those states whose combos count.
    std::vector<const AnimAttr*> GetAnimAttr(PlayerStateType state) const;
    // By the name that the tables use: "Dunk_Near". None for an unknown one.
    AnimAttrs* FindFamily(std::string_view family);

    AnimAttrs m_dunkNear, m_dunkFar, m_layupNear, m_layupFar, m_rebound, m_catch, m_block, m_shoot, m_crossOver,
        m_backToBack, m_interception, m_pickup, m_pass, m_followingDunk, m_AlleyoopDunk, m_AlleyoopPass, m_boxout,
        m_boxoutTurnRound, m_reboundingBall;
};

}  // namespace hc
