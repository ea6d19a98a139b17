/*
 * Note compares the match's phase and each player's description with the values kept from its
 * previous call, and appends a line only where they differ. Describe builds a player's description
 * from his movement state, his action state and his current clip. AddLine puts the turn in front
 * and the number of random draws behind.
 */
#include "headless/MatchLog.h"

#include "base/Format.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/AnimationManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerState.h"
#include "matchcore/players/PlayerStateMachine.h"

namespace hc {

namespace {

std::string Describe(const Player& player) {
    const PlayerState* moving = player.m_StateMachine->GetCurState(ParallalLayer::eMovement);
    const PlayerState* acting = player.m_StateMachine->GetCurState(ParallalLayer::eAction);
    std::string text;
    if (moving) text += EnumText(moving->m_eState);
    if (moving && acting) text += '+';
    if (acting) text += EnumText(acting->m_eState);
    if (const AnimationManager::PlayInfo* clip = player.animMgr->curPlayInfo()) text += " " + clip->clipName.text();
    return text;
}

}  // namespace

void MatchLog::Note() {
    if (m_match.curState() != m_phase) {
        m_phase = m_match.curState();
        AddLine("match", std::string(EnumText(m_phase)));
    }
    // A new entry is empty, so a player gets a line at the first call, unless his description is
    // empty too.
    m_doing.resize(static_cast<size_t>(m_match.playerMgr->GetPlayerCount()));
    for (const Player* player : *m_match.playerMgr) {
        std::string& doing = m_doing[static_cast<size_t>(player->index)];
        std::string now = Describe(*player);
        if (now == doing) continue;
        doing = std::move(now);
        AddLine(std::to_string(player->index), doing);
    }
}

void MatchLog::AddLine(const std::string& who, const std::string& what) {
    m_text +=
        Format("{0,5}  {1,-5}  {2,-36}{3,6}\n", m_match.curGameUpdateID, who, what, m_match.m_random->drawCount());
}

}  // namespace hc
