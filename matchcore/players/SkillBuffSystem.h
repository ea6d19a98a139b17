// All buffs of one player, one of each name at most, in order of addition. Passes on what happens to him, and lets them
// change a number.
#pragma once

#include <memory>
#include <vector>

#include "matchcore/players/SkillBuff.h"
#include "matchcore/terms/SkillTypes.h"

namespace hc {

class SkillBuffSystem : public IPlayerStateListener, public IActionEventListener {
public:
    explicit SkillBuffSystem(Player& player) : m_player(player) {}

    // Once all players of the match are there.
    void InitBuffs();
    void AddBuff(std::unique_ptr<SkillBuff> buff);
    SkillBuff* GetSkillBuff(BuffName name) const;  // none when he has it not
    bool IsActive(BuffName name) const;
    void Update(IM::Number fDeltaTime);
    void ResetSystem();
    void ResetBuff(BuffName name);

    // The value as the buff changes it; unchanged when it has no effect now.
    IM::PrecNumber ApplyTalentBuff(BuffName name, SkillSpecParam spec, IM::PrecNumber value);
    IM::PrecNumber ApplyTalentFeedBackBUff(BuffName name, SkillSpecParam spec, IM::PrecNumber value);
    bool ApplyTalentBuff(BuffName name);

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
