// What a role's one special talent does in a match. Some talents change a number or answer a question while they are
// active; others put a buff of their own on rivals or team-mates, which then switches itself on and off.
#pragma once

#include <memory>

#include "matchcore/config/TalentConfig.h"
#include "matchcore/players/SkillBuff.h"

namespace hc {

class TalentBuff : public SkillBuff {
public:
    TalentBuff(Player& player, BuffName name, BState created);

    // The value as the talent changes it, while it is active.
    IM::PrecNumber ApplyTalent(SkillSpecParam param, IM::PrecNumber value) const;
    bool ApplyTalent() const;
    void Reset() override;
    void GameUpdate(IM::Number fdeltaTime) override;
    void OnExitState(PlayerState* state) override;
};

// What a talent does to another player.
class FeedBackTalentBuff : public SkillBuff {
public:
    FeedBackTalentBuff(Player& player, BuffName name, BuffName talent);

    IM::PrecNumber ApplyFeedBackTalent(SkillSpecParam param, IM::PrecNumber value);
    void GameUpdate(IM::Number fdeltaTime) override;
    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

private:
    bool IsRivalNear(IM::Number distance) const;

    const BuffName m_talent;  // that gave it
};

// Makes the talent's buff, and the buffs that it puts on others.
std::unique_ptr<SkillBuff> MakeTalentBuff(Player& player, BuffName talent);

}  // namespace hc
