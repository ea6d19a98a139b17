#include "client/views/readouts/AssistTipView.h"

#include <algorithm>

#include "client/account/AccountHelpers.h"
#include "client/account/MainPlayer.h"
#include "client/common/LanguageConfig.h"
#include "client/common/Texts.h"
#include "client/hud/input/InputReader.h"
#include "client/hud/input/ValidCommands.h"
#include "client/hud/tips/MatchTipView.h"
#include "client/ui/widgets/GuideTip.h"
#include "client/views/MatchView.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/ai/AIUtils.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "matchcore/players/PlayerStateMachine.h"
#include "stage/objects/World.h"

namespace hc {

namespace {
constexpr const char* kTip = "Prefab/GUI/GuideTip_6";
}

AssistTipView::AssistTipView(MatchView& matchView)
    : _matchView(matchView), _enable(CommonFunction::PreferGetInt(PREF_NAME) == 0) {}

void AssistTipView::InitPreloadList(PreloadList& list) {
    list.InsertUnique(kTip, 1);
}

void AssistTipView::OnLoadingCompleteImpl() {
    if (_tip) return;
    if (const SceneObject* const tip = TakeFromPool(kTip, nullptr)) _tip = tip->GetComponent<GuideTip>();
}

void AssistTipView::ShowTip(Command cmd, SkillFailReason reason) {
    if (!_enable || !_tip || !_matchView.EnableAssistTips()) return;
    const std::string key = Format("ASSIST_TIP_{0}_{1}", cmd, reason);
    if (!ConfigManager::GetConfig<LanguageConfig>()->ContainsString(key)) return;

    const double now = World::Instance().time().now;
    const auto last = _lastShowTime.find({cmd, reason});
    if (last != _lastShowTime.end() && now - last->second < CD) return;

    _tip->Show();
    _tip->set_tip(CommonFunction::GetConstString(key));
    _showTime = _lastShowTime[{cmd, reason}] = now;
}

void AssistTipView::RegisterListeners() {
    m_presses =
        InputReader::Instance().onSent.Add([this](InputDirection direction, Command command) { OnCommand(command); });
    for (const Player* player : *_matchView.match()->playerMgr) player->eventHandler->AddListener(this, 0);
}

void AssistTipView::UnregisterListeners() {
    for (const Player* player : *_matchView.match()->playerMgr) player->eventHandler->RemoveListener(this);
    m_presses = {};
}

void AssistTipView::OnCommand(Command command) {
    constexpr double kTap = 0.3;
    // Metres by which the words are lower than usual. At the usual height they would cover the three-point line, to
    // which the player must go, if he stands under the basket.
    constexpr float kBelowLine = 0.8f;

    if (command == m_command) return;  // only the stick has moved
    const double now = World::Instance().time().now;
    const Command before = std::exchange(m_command, command);
    const bool wasBrief = now - std::exchange(m_pressedAt, now) < kTap;
    if (command != Command::None) m_lastPressed = command;

    const Player* const me = _matchView.mainRole();
    const GameMatch& match = *_matchView.match();
    // If he can't shoot now, for example because he is too tired, he learns nothing from holding Shoot.
    const bool isInVain = before == Command::Shoot && !(me && AIUtils::IsAttacking(*me));
    if (!wasBrief && !isInVain) m_held.insert(before);
    if (!me || match.curState() != MatchStateType::ePlaying || !_matchView.EnableAssistTips()) return;
    if (command == Command::Shoot && MustTakeBallOut(*me)) {
        _showTime = now;  // hides the HUD's message, which has the same text
        return Say(CommonFunction::GetConstString("MATCH_CHECK_BALL"), kBelowLine);
    }
    const bool mustBeHeld = before == Command::TraceBall || before == Command::Defense;
    const bool isStillOffered = std::ranges::count(InputReader::Instance().validCmdList, before) > 0;
    if (!wasBrief || command != Command::None || !mustBeHeld || !isStillOffered || isShown()) return;
    // Somebody who returns after a long time may have forgotten how to guard. While the stick rests, a tap is enough.
    const bool isBeginner = MainPlayer::Instance().Level() < _matchView.assistTipLevel;
    const bool isRunning = InputReader::Instance().curDir != InputDirection::None;
    if (isBeginner || (before == Command::Defense && isRunning && !m_held.contains(before))) AskToHold(before);
}

// The wind-up of a jump shot has ended. If the player has already released the button, the shot becomes a feint. His
// first one may be intentional. Layups and dunks don't raise this event.
void AssistTipView::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    const bool isMine = sender == _matchView.mainRole() && sender->operMode() == PlayerOperMode::Input;
    const bool isFeint =
        animEvent == AnimEvent::ePrepareToShoot && !sender->m_StateMachine->IsIn(PlayerStateType::eShoot);
    // In a replay, he presses nothing.
    if (!isMine || !isFeint || m_lastPressed != Command::Shoot || m_held.contains(Command::Shoot)) return;
    if (++m_feints > 1 && enabled() && _matchView.EnableHoldShootTip()) AskToHold(Command::Shoot);
}

void AssistTipView::AskToHold(Command command) const {
    if (!_enable) return;
    const std::string button = CommonFunction::GetConstString(Format("MATCH_COMMAND_{0}", command));
    Say(Format(CommonFunction::GetConstString("MATCH_TIPS_HOLD"), button));
}

void AssistTipView::Say(const std::string& text, float lower) const {
    constexpr Colour32 kAmber = {255, 181, 46, 255};  // as in the HUD's messages
    const PlayerView* const me = _matchView.GetPlayerView(_matchView.mainRole()->index);
    if (!me || !me->transform()) return;
    _matchView.HideTurnoverNotice();
    _matchView.tipView()->ShowHint(me->transform()->position() + Vector3::up * (1 - lower), text, kAmber);
}

void AssistTipView::OnUpdate(float deltaTime) {
    if (!_showTime || World::Instance().time().now - *_showTime <= DURATION) return;
    _showTime.reset();
    if (_tip) _tip->Hide();
}

void AssistTipView::OnDestroy() {
    if (_tip) ReleaseObject(&_tip->object(), kTip);
    _tip = {};
}

}  // namespace hc
