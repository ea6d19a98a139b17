// The key frames of clips: when the ball leaves the hand, when a shot can be blocked, where a layup begins. They are
// defined clip by clip, and the clips are grouped into families of actions. A player refers to the clips of his body
// type, and his states look up key frames by clip and id.
//
// Clips and key frames belong to the table, and all players and matches share them. What changes during a match, such
// as which combo windows are open, is stored in the match.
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

// A key frame of a clip. The types below have ids of their own; any other id is a plain mark, such as "OnShoot".
struct KeyFrame {
    Name id;
    int32_t frame = 0;

    KeyFrame(Name id_, int32_t frame_) : id(id_), frame(frame_) {}
    virtual ~KeyFrame() = default;

    // Returns the time in seconds from the start of a clip that has `frameRate` frames per second.
    IM::Number TimeAt(IM::Number frameRate) const { return IM::Number::FromInt(frame) / frameRate; }
};

// The position at which a layup's jump begins, relative to the basket. The player glides there until this frame.
struct KeyFrame_MoveToStartPos final : KeyFrame {
    static inline const Name ID{"MoveToStartPos"};
    KeyFrame_MoveToStartPos(int32_t frame_, const IM::Vector3& toBasketOffset_)
        : KeyFrame(ID, frame_), toBasketOffset(toBasketOffset_) {}
    IM::Vector3 toBasketOffset;
};

// The offset from the player's root to the ball.
struct KeyFrame_Root2BallOffSet final : KeyFrame {
    static inline const Name ID{"Root2BallOffSet"};
    KeyFrame_Root2BallOffSet(int32_t frame_, const IM::Vector3& offset_) : KeyFrame(ID, frame_), offset(offset_) {}
    IM::Vector3 offset;
};

// The position at which the ball leaves the hand in a layup, relative to the basket.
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
    int32_t blockFrame;   // length of the window in frames
    int32_t blockableId;  // an action whose SkillInterrupt has this id may begin in the window
};

// The window in which an action can be blocked.
struct KeyFrame_Blockable final : KeyFrame {
    static inline const Name ID{"blockable"};
    KeyFrame_Blockable(int32_t frame_, int32_t blockFrame_) : KeyFrame(ID, frame_), blockFrame(blockFrame_) {}
    int32_t blockFrame;  // length of the window in frames
};

// The number of frames for which a defender is stunned. The match engine ignores this key frame.
struct KeyFrame_DefenderSpasticity final : KeyFrame {
    static inline const Name ID{"DefenderSpasticity"};
    KeyFrame_DefenderSpasticity(int32_t frame_, int32_t frameLength_)
        : KeyFrame(ID, frame_), frameLength(frameLength_) {}
    int32_t frameLength;
};

// Turns the player to an angle from the world's forward direction (`bWorld`), or from the direction to the basket.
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
    int32_t rot_type;  // 0: immediately, 1: smoothly
    int32_t duration;
    IM::Number frameRate = IM::Number::one;  // frame rate of the clip, set when the clips are read
};

// The key frames of one clip.
struct AnimAttr {
    Name strAnim;
    std::vector<std::unique_ptr<KeyFrame>> keyFrame;  // in table order
    IM::Number dunkOffSet = IM::Number::one;

    // Returns the first key frame with that id, or nullptr.
    const KeyFrame* GetKeyFrame(Name id) const;
    // Returns the first key frame of a type, or nullptr: Get<KeyFrame_Blockable>().
    template <class Kind>
    const Kind* Get() const {
        return dynamic_cast<const Kind*>(GetKeyFrame(Kind::ID));
    }
};

// Reads a clip's element of the animation table: its name, its dunk offset and its "KeyEvent" children.
std::unique_ptr<AnimAttr> ReadAnimAttr(pugi::xml_node clip);

using AnimFamily = NameMap<std::unique_ptr<AnimAttr>>;  // key frames by clip; the table owns them
using AnimAttrs = NameMap<const AnimAttr*>;             // key frames by clip; not owned

// One player's clips by family.
class PlayerAnimAttribute {
public:
    // Returns the key frames of a clip in a state, or nullptr if the state doesn't have that clip. Logs an error if the
    // state has no clips at all.
    const AnimAttr* GetAnimAttrById(PlayerStateType state, Name clip) const;
    // Returns the key frames of all clips of a state, to search them for combo windows. Empty for states in which combo
    // windows have no effect.
    std::vector<const AnimAttr*> GetAnimAttr(PlayerStateType state) const;
    // Returns the family with that name in the tables, such as "Dunk_Near", or nullptr.
    AnimAttrs* FindFamily(std::string_view family);

    AnimAttrs m_dunkNear, m_dunkFar, m_layupNear, m_layupFar, m_rebound, m_catch, m_block, m_shoot, m_crossOver,
        m_backToBack, m_interception, m_pickup, m_pass, m_followingDunk, m_AlleyoopDunk, m_AlleyoopPass, m_boxout,
        m_boxoutTurnRound, m_reboundingBall;
};

}  // namespace hc
