// All buffs of one player, at most one of each name, in order of addition. This class forwards the player's state
// changes and clip events to the buffs. It also applies the buffs to values, such as the running speed.
#pragma once

#include <memory>
#include <vector>

#include "matchcore/players/SkillBuff.h"
#include "matchcore/terms/SkillTypes.h"

namespace hc {

class SkillBuffSystem : public IPlayerStateListener, public IActionEventListener {
public:
    explicit SkillBuffSystem(Player& player) : m_player(player) {}

    // Call this once all players of the match exist, because a player's buffs depend on the other players.
    void InitBuffs();
    void AddBuff(std::unique_ptr<SkillBuff> buff);
    SkillBuff* GetSkillBuff(BuffName name) const;  // nullptr if the player lacks the buff
    bool IsActive(BuffName name) const;
    void Update(IM::Number fDeltaTime);
    void ResetSystem();
    void ResetBuff(BuffName name);

    // Returns the value as changed by the buff, or unchanged if the buff is missing or not active.
    IM::PrecNumber ApplyTalentBuff(BuffName name, SkillSpecParam spec, IM::PrecNumber value);
    IM::PrecNumber ApplyTalentFeedBackBUff(BuffName name, SkillSpecParam spec, IM::PrecNumber value);
    bool ApplyTalentBuff(BuffName name);  // returns whether the talent is active, and changes nothing

    void PreEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnEnterState(PlayerState* lastState, PlayerState* state) override;
    void OnExitState(PlayerState* state) override;
    void OnCollided(Player* collidedPlayer) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

private:
    void AddAlleyoopBuff();
    void AddTalentBuff();

    Player& m_player;
    std::vector<std::unique_ptr<SkillBuff>> m_skillBuffs;
};

}  // namespace hc
