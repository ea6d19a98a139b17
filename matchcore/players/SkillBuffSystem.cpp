/*
 * Creates a player's buffs and passes the match's events on to them. InitBuffs adds the alley-oop
 * buff and the talent buff through AddBuff, which keeps names unique; GetSkillBuff relies on that
 * and returns the first match. Updates, resets, state changes, collisions and clip events then go
 * to the buffs in the order in which they were added. The Apply methods look up a buff by name and
 * let it alter a value.
 */
#include "matchcore/players/SkillBuffSystem.h"

#include <algorithm>

#include "base/Debug.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/MatchTables.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/AlleyoopBuff.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/SkillSystem.h"
#include "matchcore/players/TalentBuffs.h"

namespace hc {

void SkillBuffSystem::InitBuffs() {
    AddAlleyoopBuff();
    AddTalentBuff();
}

// An alley-oop needs a point guard who can throw the lob and a big man who catches it. Without both, nobody gets the
// buff.
void SkillBuffSystem::AddAlleyoopBuff() {
    const auto canThrow = [](const Player* player) {
        return player->m_position == core::PositionType::PT_PG &&
               !player->m_skillSystem->GetSkillList(Command::Alleyoop).empty();
    };
    const Team& team = *m_player.m_team;
    // An inside player needs any teammate who can throw; any other player must be the thrower
    // himself and have an inside teammate. A shooting guard therefore gets no buff, even in a team
    // with a complete pair.
    const bool isNeeded = IsInsidePosition(m_player)
                              ? std::any_of(team.begin(), team.end(), canThrow)
                              : canThrow(&m_player) && std::any_of(team.begin(), team.end(),
                                                                   [](const auto* p) { return IsInsidePosition(*p); });
    if (isNeeded) AddBuff(std::make_unique<AlleyoopBuff>(m_player));
}

void SkillBuffSystem::AddTalentBuff() {
    const auto talent = static_cast<BuffName>(m_player.match->tables->roles.GetPlayerSpecilTalnetAttr(m_player.m_id()));
    // MakeTalentBuff may return null, and the player then simply has no talent buff.
    if (auto buff = MakeTalentBuff(m_player, talent)) AddBuff(std::move(buff));
}

// Takes ownership. A buff whose name is already present is destroyed on return, and the first one
// stays with its state and timer.
void SkillBuffSystem::AddBuff(std::unique_ptr<SkillBuff> buff) {
    if (GetSkillBuff(buff->m_name)) {
        Debug::LogWarningFormat("已经存在相同的BUFF了,buff:{0}", buff->m_name);
        return;
    }
    m_skillBuffs.push_back(std::move(buff));
}

SkillBuff* SkillBuffSystem::GetSkillBuff(BuffName name) const {
    for (const auto& buff : m_skillBuffs) {
        if (buff->m_name == name) return buff.get();
    }
    return nullptr;
}

bool SkillBuffSystem::IsActive(BuffName name) const {
    const SkillBuff* buff = GetSkillBuff(name);
    return buff && buff->m_state() == BuffState::Active;
}

void SkillBuffSystem::Update(IM::Number fDeltaTime) {
    // The count is taken first and the loop uses indexes, so a buff may add another during
    // GameUpdate: a reallocation does no harm, and the new buff gets its first update in the next
    // call.
    const size_t count = m_skillBuffs.size();
    for (size_t i = 0; i < count; ++i) m_skillBuffs[i]->GameUpdate(fDeltaTime);
}

void SkillBuffSystem::ResetSystem() {
    for (const auto& buff : m_skillBuffs) buff->Reset();
}

void SkillBuffSystem::ResetBuff(BuffName name) {
    if (SkillBuff* buff = GetSkillBuff(name)) buff->Reset();
}

IM::PrecNumber SkillBuffSystem::ApplyTalentBuff(BuffName name, SkillSpecParam spec, IM::PrecNumber value) {
    // The cast gives null both for a missing buff and for one that isn't a TalentBuff; either way
    // the value comes back unchanged.
    const auto* talent = dynamic_cast<const TalentBuff*>(GetSkillBuff(name));
    return talent ? talent->ApplyTalent(spec, value) : value;
}

IM::PrecNumber SkillBuffSystem::ApplyTalentFeedBackBUff(BuffName name, SkillSpecParam spec, IM::PrecNumber value) {
    auto* feedBack = dynamic_cast<FeedBackTalentBuff*>(GetSkillBuff(name));
    return feedBack ? feedBack->ApplyFeedBackTalent(spec, value) : value;
}

bool SkillBuffSystem::ApplyTalentBuff(BuffName name) {
    const auto* talent = dynamic_cast<const TalentBuff*>(GetSkillBuff(name));
    return talent && talent->ApplyTalent();
}

void SkillBuffSystem::PreEnterState(PlayerState* lastState, PlayerState* state) {
    // This loop and those below use iterators, so a buff must not add to this same system from its
    // callbacks.
    for (const auto& buff : m_skillBuffs) buff->OnPreEnterState(lastState, state);
}

void SkillBuffSystem::OnEnterState(PlayerState* lastState, PlayerState* state) {
    for (const auto& buff : m_skillBuffs) buff->OnEnterState(lastState, state);
}

void SkillBuffSystem::OnExitState(PlayerState* state) {
    for (const auto& buff : m_skillBuffs) buff->OnExitState(state);
}

void SkillBuffSystem::OnCollided(Player* collidedPlayer) {
    for (const auto& buff : m_skillBuffs) buff->OnCollided(collidedPlayer);
}

void SkillBuffSystem::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    for (const auto& buff : m_skillBuffs) buff->OnEvent(animEvent, sender, context);
}

}  // namespace hc
