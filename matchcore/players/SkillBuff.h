// A buff: a modifier of a player's abilities. It permits an alley-oop, or is the effect of his own or another player's
// talent. A buff is absent (None), present without effect (InActive) or active. Some buffs end after a time.
#pragma once

#include "base/EnumNames.h"
#include "matchcore/fixmath/PrecNumber.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

enum class BuffName : int32_t {
    None = 0,
    Alleyoop = 1,
    // Talents, with their ids in the talent table.
    BoxoutFallDown = 2000,
    CrossOver,
    NoDisturbOnShoot,
    EnlargeReboundArea,
    ReduceBallOwnerSpeed,
    AddBallOwnerSpeed,
    AddShootRateByPass,
    EnlargeDunkArea,
    ReducePlayerSpeed,
    EnlargeReboundingArea,
    ShootHitFallDown,
    // Effects of some talents on other players.
    FeedBack_ReduceBallOwnerSpeed = 10000,
    FeedBack_AddShootRateByPass,
    FeedBack_ReducePlayerSpeed,
    FeedBack_ShootHitFallDown,
};
HC_ENUM_NAMES(BuffName, None, Alleyoop, BoxoutFallDown, CrossOver, NoDisturbOnShoot, EnlargeReboundArea,
              ReduceBallOwnerSpeed, AddBallOwnerSpeed, AddShootRateByPass, EnlargeDunkArea, ReducePlayerSpeed,
              EnlargeReboundingArea, ShootHitFallDown, FeedBack_ReduceBallOwnerSpeed, FeedBack_AddShootRateByPass,
              FeedBack_ReducePlayerSpeed, FeedBack_ShootHitFallDown)

enum class BuffState : int32_t { None, InActive, Active };
HC_ENUM_NAMES(BuffState, None, InActive, Active)

class SkillBuff {
public:
    using BName = BuffName;
    using BState = BuffState;
    enum class Type : int32_t { Permanent, TimeLimit };  // a Permanent buff ignores its duration

    SkillBuff(Player& player, Type type, BuffName name) : m_name(name), m_player(player), m_type(type) {}
    virtual ~SkillBuff() = default;

    virtual void UpdateTime(IM::Number ftime);
    virtual void GameUpdate(IM::Number fdeltaTime) { UpdateTime(fdeltaTime); }
    virtual void Reset();
    virtual void SetState(BState state);
    virtual void SetState(BState state, IM::Number duration);
    virtual void SetDuration(IM::Number time);
    virtual void OnEnterState(PlayerState* lastState, PlayerState* state) {}
    virtual void OnPreEnterState(PlayerState* lastState, PlayerState* state) {}
    virtual void OnExitState(PlayerState* state) {}
    virtual void OnCollided(Player* collidedPlayer) {}
    virtual void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {}

    Player& player() const { return m_player; }
    BState m_state() const { return m_buffState; }
    IM::Number m_remaintime() const { return m_duration - m_time; }

    const BuffName m_name;

protected:
    Player& m_player;
    const Type m_type;
    BState m_buffState = BState::None;
    IM::Number m_duration;
    IM::Number m_time;  // seconds since the duration was set
};

}  // namespace hc
