/*
 * Stands in for a view by moving the client through its states: Begin() sets the loading state,
 * and the routine reports a frame later that the match is loaded. From then on, Update() watches
 * for the end of the match.
 */
#include "client/session/HeadlessPresenter.h"

#include "client/common/GameSystemSateManager.h"
#include "client/common/Scheduler.h"
#include "client/session/Client.h"
#include "client/session/match/MatchMsgCenter.h"
#include "matchcore/engine/GameMatch.h"

namespace hc {

bool HeadlessPresenter::Begin(GameMatch& match) {
    Client::Current()->set_curClientState(ClientState::gameLoading);
    GameSystemSateManager::Instance().set_GameState(GameSystemSate::GAME_STATE_LOAD_MATCH);
    m_loading = Scheduler::Instance().StartRoutine(Load());
    return true;
}

Routine HeadlessPresenter::Load() {
    // Without this wait, OnMatchLoaded() could run inside Begin(), before CreateNewMatch() has
    // finished.
    co_await NextFrame();
    Client::Current()->OnMatchLoaded();
}

void HeadlessPresenter::Update(float seconds) {
    MatchMsgCenter& center = MatchMsgCenter::Instance();
    // Never null here, because Client calls Update() only while it has a match, and sets it in the
    // center before Begin().
    const GameMatch& match = *center.match();
    const bool counts =
        match.leagueType() != core::LeagueType::LT_PRACTISE || match.matchType() == core::MatchType::MT_GAMEGUIDE1ON1;
    // matchResultSent() keeps later frames from sending the result again.
    if (center.isMatchOver() && counts && !center.matchResultSent()) center.SendMatchResult();
}

}  // namespace hc
