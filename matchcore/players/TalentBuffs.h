// The effects of a player's special talent. Each role (basketball character) has at most one. Some talents change a
// value or permit something while they are active. Others give opponents or team-mates a feedback buff, which then
// activates and deactivates itself. Values and thresholds come from the talent's row in the table. Of the talents in
// this file, only four affect a match: BoxoutFallDown, AddBallOwnerSpeed, ReducePlayerSpeed and ShootHitFallDown. No
// rule reads the others. Talents that change a single action are in TalentType.h.
#pragma once

#include <memory>

#include "matchcore/config/TalentConfig.h"
#include "matchcore/players/SkillBuff.h"

namespace hc {

// The thresholds that a talent's row in the table may set.
enum class TalentConditionParamID : uint32_t {
    DistToBallOwner = 1,
    ValidTime,
    DistToPlayer,
    MinAngle,
    MaxAngle,
    DistToPlayer_2,
};

// ------------------------------------------------------------------------------------------------------------- talents

class TalentBuff : public SkillBuff {
public:
    TalentBuff(Player& player, BuffName name, BState created = BState::Active);

    // Returns the value as changed by the talent, or unchanged while the talent isn't active.
    IM::PrecNumber ApplyTalent(SkillSpecParam param, IM::PrecNumber value) const;
    bool ApplyTalent() const;  // whether the talent is active

    // HasConditions() returns whether the talent's row sets any thresholds. Condition() returns one threshold, or
    // `fallback` if the row doesn't set it.
    bool HasConditions() const { return m_conditions != nullptr; }
    IM::Number Condition(TalentConditionParamID id, IM::Number fallback) const;

private:
    const TalentCondtionParams* m_conditions;
};

// A talent that is active during the whole match.
template <BuffName name>
class LastingTalentBuff : public TalentBuff {
public:
    explicit LastingTalentBuff(Player& player) : TalentBuff(player, name) {}
    void Reset() override {}
};
using TalentBuff_BoxoutFallDown = LastingTalentBuff<BuffName::BoxoutFallDown>;
using TalentBuff_NoDisturbOnShoot = LastingTalentBuff<BuffName::NoDisturbOnShoot>;
using TalentBuff_EnlargeReboundArea = LastingTalentBuff<BuffName::EnlargeReboundArea>;
using TalentBuff_EnlargeDunkArea = LastingTalentBuff<BuffName::EnlargeDunkArea>;
using TalentBuff_EnlargeReboundingArea = LastingTalentBuff<BuffName::EnlargeReboundingArea>;

// Active after the player has beaten a defender with a crossover, until nobody holds the ball.
class TalentBuff_CrossOver : public TalentBuff {
public:
    explicit TalentBuff_CrossOver(Player& player) : TalentBuff(player, BuffName::CrossOver, BState::None) {}
    void GameUpdate(IM::Number fdeltaTime) override;
    void OnExitState(PlayerState* state) override;
};

// Active while the player has the ball.
class TalentBuff_AddBallOwnerSpeed : public TalentBuff {
public:
    explicit TalentBuff_AddBallOwnerSpeed(Player& player)
        : TalentBuff(player, BuffName::AddBallOwnerSpeed, BState::InActive) {}
    void GameUpdate(IM::Number fdeltaTime) override;
};

// A talent that acts on other players.
class AffectTalentBuff : public TalentBuff {
public:
    using TalentBuff::TalentBuff;
    virtual void AddFeedBackBuff() = 0;
};

class TalentBuff_ReduceBallOwnerSpeed : public AffectTalentBuff {
public:
    explicit TalentBuff_ReduceBallOwnerSpeed(Player& player)
        : AffectTalentBuff(player, BuffName::ReduceBallOwnerSpeed) {}
    void AddFeedBackBuff() override;
    void Reset() override {}
};

class TalentBuff_AddShootRateByPass : public AffectTalentBuff {
public:
    explicit TalentBuff_AddShootRateByPass(Player& player) : AffectTalentBuff(player, BuffName::AddShootRateByPass) {}
    void AddFeedBackBuff() override;
    void Reset() override {}
};

class TalentBuff_ReducePlayerSpeed : public AffectTalentBuff {
public:
    explicit TalentBuff_ReducePlayerSpeed(Player& player) : AffectTalentBuff(player, BuffName::ReducePlayerSpeed) {}
    void AddFeedBackBuff() override;
    void Reset() override {}
};

// The player's shots may knock opponents down, even while this buff isn't active: see ShootHitFallDownHelper.
class TalentBuff_ShootHitFallDown : public AffectTalentBuff {
public:
    explicit TalentBuff_ShootHitFallDown(Player& player) : AffectTalentBuff(player, BuffName::ShootHitFallDown) {}
    void AddFeedBackBuff() override;
};

// Creates a talent's buff, and gives other players its feedback buffs. Returns nullptr if the name isn't a talent's.
std::unique_ptr<TalentBuff> MakeTalentBuff(Player& player, BuffName talent);

// ------------------------------------------------------------------------------------------- effects on other players

class FeedBackTalentBuff : public SkillBuff {
public:
    FeedBackTalentBuff(Player& player, Type type, BuffName name, BuffName talent)
        : SkillBuff(player, type, name), resourceTalentName(talent) {}

    // Returns the value as changed by the talent that gave this buff, or unchanged while the buff isn't active.
    virtual IM::PrecNumber ApplyFeedBackTalent(SkillSpecParam param, IM::PrecNumber value);

    const BuffName resourceTalentName;
};

// Active while an opponent with the talent is near.
class NearRivalFeedBackBuff : public FeedBackTalentBuff {
public:
    NearRivalFeedBackBuff(Player& player, BuffName name, BuffName talent, IM::Number workDistance)
        : FeedBackTalentBuff(player, Type::Permanent, name, talent), m_workDistance(workDistance) {}
    void GameUpdate(IM::Number fdeltaTime) override;

protected:
    virtual bool IsAffected() const;

private:
    const IM::Number m_workDistance;
};

// Active while the player has the ball and an opponent with the talent is near.
class FeedBackBuff_ReduceBallOwnerSpeed : public NearRivalFeedBackBuff {
public:
    FeedBackBuff_ReduceBallOwnerSpeed(Player& player, IM::Number workDistance)
        : NearRivalFeedBackBuff(player, BuffName::FeedBack_ReduceBallOwnerSpeed, BuffName::ReduceBallOwnerSpeed,
                                workDistance) {}

protected:
    bool IsAffected() const override;
};

class FeedBackBuff_ReducePlayerSpeed : public NearRivalFeedBackBuff {
public:
    FeedBackBuff_ReducePlayerSpeed(Player& player, IM::Number workDistance)
        : NearRivalFeedBackBuff(player, BuffName::FeedBack_ReducePlayerSpeed, BuffName::ReducePlayerSpeed,
                                workDistance) {}
};

class FeedBackBuff_ShootHitFallDown : public NearRivalFeedBackBuff {
public:
    FeedBackBuff_ShootHitFallDown(Player& player, IM::Number workDistance)
        : NearRivalFeedBackBuff(player, BuffName::FeedBack_ShootHitFallDown, BuffName::ShootHitFallDown, workDistance) {
    }
};

// Active after the player has caught a pass from a team-mate with the talent, for a limited time and one use.
class FeedBackBuff_AddShootRateByPass : public FeedBackTalentBuff {
public:
    FeedBackBuff_AddShootRateByPass(Player& player, IM::Number validTime)
        : FeedBackTalentBuff(player, Type::TimeLimit, BuffName::FeedBack_AddShootRateByPass,
                             BuffName::AddShootRateByPass)
        , m_validTime(validTime) {}
    IM::PrecNumber ApplyFeedBackTalent(SkillSpecParam param, IM::PrecNumber value) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

private:
    const IM::Number m_validTime;
};

}  // namespace hc
