// The base class of a player's states. Most states work alike: OnEnter() decides what will happen, often at random, and
// starts a clip. A key frame of the clip triggers the action, and the clip's end leads to the next state. This class
// keeps the state's clock, moves and turns the player, tracks combo windows and the end of the clip, and starts the
// state that carries out a pending skill.
#pragma once

#include <map>
#include <unordered_map>
#include <vector>

#include "base/Name.h"
#include "matchcore/config/CoreConst.h"
#include "matchcore/fixmath/Vector3.h"
#include "matchcore/terms/Command.h"
#include "matchcore/terms/PlayerStateType.h"
#include "schema/Namespaces.h"
#include "schema/core/Enums.h"

namespace hc {

class GameMatch;
class Player;
class PlayerStateMachine;
class SkillInstance;
class UBasket;
class UBasketball;
struct AnimAttr;

class PlayerState {
public:
    using State = PlayerStateType;
    enum class RotateTo : int32_t { eNone, eBasket, eDefenseTarget, eBall };
    enum class RotateType : int32_t { eDirect, eSmooth };

    PlayerState(PlayerStateMachine& owner, GameMatch& match, PlayerStateType state);
    virtual ~PlayerState();

    // ---- hooks, roughly in the order of their calls
    // Returns the clips for which views prepare a mixing variant, which plays on top of others.
    virtual std::vector<Name> GetMixingAnimationList() const { return {}; }
    virtual void OnEnter(PlayerState* lastState);
    virtual bool IsNewSkill(PlayerState* lastState) const { return true; }
    virtual bool IsInCombo(int32_t comboId) const;
    virtual void Update(IM::Number fDeltaTime);
    virtual void OnGround() { m_speed = IM::Vector3::zero; }
    virtual void LateUpdate(IM::Number fDeltaTime);
    // Whether this state accepts a command. The range is checked because a table may contain any number as a command.
    virtual bool IsCommandValid(Command cmd) const {
        const auto bit = static_cast<uint32_t>(cmd);
        return bit < 64 && (m_validCommands >> bit & 1) != 0;
    }
    // Whether the player would pass if he got the command Pass now.
    virtual bool CanPass() const { return IsCommandValid(Command::Pass); }
    virtual void OnExit();

    bool HasComboFrames() const;  // whether any clip of this state has a combo window; false before the first Update()
    // Returns the time of this state's own clip in seconds, or 0 if it has none. Use this to act at a certain time of
    // the clip. AnimationManager::curPlayInfo() may still be the previous state's clip, which continues to play on top.
    IM::Number clipTime() const;
    // Whether the player is open. He isn't if an opponent is very close to him, or stands near him on the side towards
    // the basket.
    bool _CheckOpenShoot() const;
    // Returns the ball that the player holds, or otherwise the match's first ball.
    UBasketball* m_ball() const;
    Name clipOf(core::AnimType type) const;  // empty if the state has no such clip

    const PlayerStateType m_eState;
    Player& m_player;
    PlayerStateMachine& m_stateMachine;

    Name m_curAction;  // the state's clip, or empty
    core::AnimType m_animType{};
    std::map<core::AnimType, Name> m_mapAnimType;
    IM::Number m_time;  // seconds since the state was entered
    RotateTo m_rotateTo = RotateTo::eNone;
    RotateType m_rotateType = RotateType::eDirect;
    IM::Number m_relAngle;
    IM::Number m_turningSpeed;
    IM::Vector3 m_speed;
    int32_t maxStaminaCost = 0;
    int32_t minStaminaCost = INT32_MAX;
    int32_t curStaminaCost = 0;

protected:
    std::vector<Name> ClipsOf(std::initializer_list<core::AnimType> types) const;
    // Returns the name of the clip's mixing variant, which plays on top of the clip that moves the player.
    static Name Mixing(Name clip) { return Name(clip.text() + std::string(CoreConst::MIXING_TAG)); }
    void AddValidStateTrasition(Command cmd) { m_validCommands |= uint64_t{1} << static_cast<int>(cmd); }
    // Carries out a pending skill, if this state accepts its command.
    void _UpdatePassiveStateTransaction(SkillInstance* newSkill);
    virtual void _OnActionDone() {}
    // Returns the clip to which this state's clip will cross-fade. It depends on how the player stands or moves now.
    virtual Name _GetBlendAction() const;
    virtual IM::Number _GetActionDoneTime(Name fromAction, Name toAction) const;

    GameMatch& m_match;
    UBasket* m_basket;
    IM::Vector3 m_accelerate;
    bool m_bMoveForward = true;  // whether the velocity m_speed is in the player's local space, not in world space
    bool m_blendMode = true;     // whether the clip counts as done when the cross-fade to the next one begins
    IM::Number m_actionDelayTime;

private:
    struct ComboWindow;

    void FindComboWindows();
    void UpdateComboWindows();
    void UpdateRotation(IM::Number fDeltaTime);

    uint64_t m_validCommands = 0;
    bool m_initialized = false;
    std::vector<ComboWindow> m_comboWindows;
};

// A state that carries out a skill. On entry it takes the pending skill, finds the clip for its action, records its use
// and deducts its stamina. The subclass then starts the clip.
class PlayerState_Skill : public PlayerState {
public:
    using PlayerState::PlayerState;

    void OnEnter(PlayerState* lastState) override { EnterSkill(lastState); }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    // Whether the player's short chat messages may be sent when he enters this state.
    virtual bool EnableSendShortMsg() const { return true; }

    SkillInstance* m_curExecSkill = nullptr;
    core::Area m_skillArea = core::Area::eInvalid;
    bool m_bPersistent = false;

protected:
    // The common part of OnEnter() for skill states. Returns false if there is no skill to carry out. The player is
    // then already in the stand state, and the caller must return.
    bool EnterSkill(PlayerState* lastState);
    void _OnActionDone() override;
    // Returns the clip for the skill's current action. Use this function only for calculations before the action
    // starts. To play the action, use _ParseActionToPlay(), which may return a different clip. Don't merge the two
    // functions: other game clients also distinguish them, and all must compute the same match.
    Name _ParseAction(const SkillInstance& skill) const;
    // Returns the clip for an action that starts now. Beside the backboard, the side on which the player stands decides
    // between the clips for the left and the right hand. Elsewhere, this is the same clip as _ParseAction() returns.
    Name _ParseActionToPlay(const SkillInstance& skill) const;
    // Chooses between an action's clips for the left and the right hand.
    virtual Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const;
    using PlayerState::_GetActionDoneTime;
    virtual IM::Number _GetActionDoneTime() const;
};

}  // namespace hc
