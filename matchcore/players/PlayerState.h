// One thing that a player can be doing. Every state reads the same way: its entry decides and draws, a key moment of
// its clip acts, and the end of the clip leads on. The base keeps the state's clock, moves and turns the player as the
// state asked for, watches the combo windows and the end of the clip, and turns a pending skill into the next state.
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

    // ---- hooks, in the order in which a state lives
    // Clips that views prepare for mixing.
    virtual std::vector<Name> GetMixingAnimationList() const { return {}; }
    virtual void OnEnter(PlayerState* lastState);
    virtual bool IsNewSkill(PlayerState* lastState) const { return true; }
    virtual bool IsInCombo(int32_t comboId) const;
    virtual void Update(IM::Number fDeltaTime);
    virtual void OnGround() { m_speed = IM::Vector3::zero; }
    virtual void LateUpdate(IM::Number fDeltaTime);
    // A table may name any number as the command of a skill.
    virtual bool IsCommandValid(Command cmd) const {
        const auto bit = static_cast<uint32_t>(cmd);
        return bit < 64 && (m_validCommands >> bit & 1) != 0;
    }
    // A pass that is called for now may be played.
    virtual bool CanPass() const { return IsCommandValid(Command::Pass); }
    virtual void OnExit();

    bool HasComboFrames() const;  // of any clip
    // How far his own clip has come; 0 without one. Whoever acts by a moment of a state's clip asks here: what the player
    // shows may still be the clip of the state before, which plays on over his arms.
    IM::Number clipTime() const;
    // No opponent is near, or between him and the basket.
    bool _CheckOpenShoot() const;
    // The ball he holds, or the match's.
    UBasketball* m_ball() const;
    Name clipOf(core::AnimType type) const;  // empty for none

    const PlayerStateType m_eState;
    Player& m_player;
    PlayerStateMachine& m_stateMachine;

    Name m_curAction;  // the clip; empty for none
    core::AnimType m_animType{};
    std::map<core::AnimType, Name> m_mapAnimType;
    IM::Number m_time;  // since the entry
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
    // The variant of a clip that plays on top of what moves him.
    static Name Mixing(Name clip) { return Name(clip.text() + std::string(CoreConst::MIXING_TAG)); }
    void AddValidStateTrasition(Command cmd) { m_validCommands |= uint64_t{1} << static_cast<int>(cmd); }
    // Carries out a pending skill when this state accepts it.
    void _UpdatePassiveStateTransaction(SkillInstance* newSkill);
    virtual void _OnActionDone() {}
    // The clip that he would stand or move in now, into which this one fades.
    virtual Name _GetBlendAction() const;
    virtual IM::Number _GetActionDoneTime(Name fromAction, Name toAction) const;

    GameMatch& m_match;
    UBasket* m_basket;
    IM::Vector3 m_accelerate;
    bool m_bMoveForward = true;  // m_speed is seen from the player
    bool m_blendMode = true;     // the clip is done when the fade into the next one begins
    IM::Number m_actionDelayTime;

private:
    struct ComboWindow;

    void FindComboWindows();
    void UpdateComboWindows();
    void UpdateTurn(IM::Number fDeltaTime);

    uint64_t m_validCommands = 0;
    bool m_initialized = false;
    std::vector<ComboWindow> m_comboWindows;
};

// A state that carries out a skill. It takes the pending skill on entry, picks the clip of its action, counts it and
// pays for it; the subclass then starts the clip.
class PlayerState_Skill : public PlayerState {
public:
    using PlayerState::PlayerState;

    void OnEnter(PlayerState* lastState) override { EnterSkill(lastState); }
    void Update(IM::Number fDeltaTime) override;
    void OnExit() override;
    // Whether the screen may show a short message when the state is entered.
    virtual bool EnableSendShortMsg() const { return true; }

    SkillInstance* m_curExecSkill = nullptr;
    core::Area m_skillArea = core::Area::eInvalid;
    bool m_bPersistent = false;

protected:
    // The usual entry. False when there is no skill to carry out: the player already stands, and the caller returns.
    bool EnterSkill(PlayerState* lastState);
    void _OnActionDone() override;
    // The clip of the skill's current action. Whoever weighs an action uses this one, and so does every other peer.
    Name _ParseAction(const SkillInstance& skill) const;
    // The same for one that he begins now: beside the board, the side on which he stands decides in place of the hand.
    Name _ParseActionToPlay(const SkillInstance& skill) const;
    // Chooses between the clips for either hand.
    virtual Name _OnIntepretAction(Name lHandActionId, Name rHandActionId) const;
    using PlayerState::_GetActionDoneTime;
    virtual IM::Number _GetActionDoneTime() const;
};

}  // namespace hc
