/*
 * Shows the rules popup and the count-downs, and rates the players. Both count-down views take the
 * same banner from the pool: the tip-off shows it on entry, the begin view only when the remaining
 * time is short enough. The begin view changes the banner's last word, so it must restore the word
 * before the banner goes back.
 */
#include "client/hud/states/StartViews.h"

#include <utility>

#include "base/Debug.h"
#include "client/common/Hierarchy.h"
#include "client/common/Scheduler.h"
#include "client/hud/HudParts.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/states/UIMatchRule.h"
#include "client/views/MatchView.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameRuler.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/PlayerStatistics.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/states/StartStates.h"
#include "matchcore/players/Player.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr const char* kBeginCounter = "Prefab/GUI/UIBeginCounter";

void EndRules() {
    InputReader::Instance().endShowRule = true;
}

}  // namespace

// --- the rules

void MatchStateViewShowRule::Enter() {
    // The match may be in another phase than this view's. Then there is neither a popup to show
    // nor a phase to end.
    if (match().curState() != state()) return;
    _panel = UIMatchRule::Create(match());
    // There is no popup if the player has turned this prompt off, or if the prefab can't be made.
    // Nobody would call `onOK` then, so the phase is ended at once.
    if (!_panel) return EndRules();
    _panel->onOK = EndRules;
}

void MatchStateViewShowRule::Exit() {
    // The reference is emptied first, so a second Exit() finds nothing to destroy.
    if (UIMatchRule* const popup = std::exchange(_panel, nullptr).get()) popup->object().Destroy();
}

// --- the count-downs

SceneObject* CountDownView::ShowBanner() {
    // A banner that is still held is used again, and only its clip restarts.
    if (!m_goBeginUI) m_goBeginUI = ShowFromPool(kBeginCounter);
    if (m_goBeginUI) {
        PlayClip(*m_goBeginUI, "counter");
    } else {
        Debug::LogError("Error -- can not find ui resource UIBeginCounter");
    }
    return m_goBeginUI.get();
}

void CountDownView::Exit() {
    ViewBase::ReturnToPool(m_goBeginUI, kBeginCounter);
}

void MatchStateViewTipoff::Enter() {
    m_counterDone = engineState<MatchStateTipOff>().onCounterDone.Add([this] { OnCounterDone(); });
    ShowBanner();
}

// If a person controls a whole team, he now controls the player who jumps for the ball. So the camera moves to that
// player.
void MatchStateViewTipoff::OnCounterDone() const {
    const Player* const me = _matchView->mainRole();
    if (me && me->m_team->isEnableSwitch() && _matchView->m_cam) _matchView->m_cam->Positioning(true);
}

void MatchStateViewTipoff::Exit() {
    // The callback holds `this`, so the subscription ends with the phase.
    m_counterDone = {};
    CountDownView::Exit();
}

void MatchStateViewBegin::Enter() {
    if (engineState<MatchStateBegin>().needShowScreenShotAmin && _matchView->enabled() &&
        _matchView->EnableScreenShotAnim() && _matchView->m_cam) {
        _matchView->ShowScreenShotAmination(_matchView->m_cam->camera());
    }
}

void MatchStateViewBegin::Update(float deltaTime) {
    if (m_isCounting || !match().TimmingOnStarting()) return;
    const IM::Number left = match().m_ruler->prepareTime - engineState<MatchStateBegin>().countTime();
    // The count-down begins when its length is all that remains. With a `prepareTime` of 5,
    // nothing happens at a `countTime` of 1.5, as 3.5 seconds are left; at 2, the banner appears.
    if (static_cast<float>(left) > kCountdownSeconds) return;
    // Set before the banner is requested, so that a missing banner is reported once and not on
    // every frame.
    m_isCounting = true;
    if (auto* const word = GameUtils::GetComponentInChild<Sprite>(ShowBanner(), "Counter/Begin")) {
        // Must be saved before the two calls below overwrite the name and the size.
        m_tipOffWord = {*word, word->spriteName(), word->width(), word->height()};
        word->set_spriteName("gameInterface_tip_a-start2");
        word->SetSize(156, 83);
    }
}

void MatchStateViewBegin::Word::Restore() const {
    // Empty if the banner had no such word.
    if (!sprite) return;
    sprite->set_spriteName(name);
    sprite->SetSize(width, height);
}

// The last word of the count-down appears only when this phase ends, so the banner stays for another moment. Then the
// tip-off's word is restored, because the next tip-off gets the same banner from the pool.
void MatchStateViewBegin::Exit() {
    constexpr float kSecondsToRead = 0.9f;
    if (!std::exchange(m_isCounting, false)) return;
    // The banner and the word move into the callback, so this view is ready for its next
    // count-down while the old banner is still visible. The callback doesn't capture `this`, and
    // so doesn't depend on the view's lifetime.
    const auto clear = [banner = std::exchange(m_goBeginUI, {}), word = std::exchange(m_tipOffWord, {})]() mutable {
        word.Restore();
        ViewBase::ReturnToPool(banner, kBeginCounter);
    };
    Scheduler::Instance().AddTimer(kSecondsToRead, false, {nullptr, nullptr, clear});
}

Player* MatchStateViewBegin::CalcMvp(const GameMatch& match) {
    Player* best = nullptr;
    float bestRating = 0;
    for (Player* player : *match.playerMgr) {
        const core::MatchRoleData& record = player->mStatistics->data;
        // For example, 10 points, 2 blocks and 1 assist give 10 + 3.8 + 2.1 = 15.9, which beats 12
        // points and 1 steal with 14.5.
        const float rating = static_cast<float>(player->mStatistics->total_score()) +
                             1.9f * static_cast<float>(record.success_block_times) +
                             2.1f * static_cast<float>(record.secondary_attack) +
                             2.5f * static_cast<float>(record.success_steal_times);
        if (rating <= bestRating) continue;
        best = player;
        bestRating = rating;
    }
    return best;
}

}  // namespace hc
