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
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/players/Player.h"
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
}

void AssistTipView::OnCommand(Command command) {
    constexpr double kTap = 0.3;
    // Metres by which the words are lower than usual. At the usual height they would cover the three-point line, to
    // which the player must go, if he stands under the basket.
    constexpr float kBelowLine = 0.8f;

    if (command == m_command) return;  // only the stick has moved
    const double now = World::Instance().time().now;
    const Command before = std::exchange(m_command, command);
    const bool wasTap = now - std::exchange(m_pressedAt, now) < kTap && command == Command::None;

    const Player* const me = _matchView.mainRole();
    const GameMatch& match = *_matchView.match();
    if (!me || match.curState() != MatchStateType::ePlaying) return;
    if (command == Command::Shoot && MustTakeBallOut(*me) && _matchView.EnableAssistTips()) {
        _showTime = now;  // hides the HUD's message, which has the same text
        return Say(CommonFunction::GetConstString("MATCH_CHECK_BALL"), kBelowLine);
    }
    const bool isHeld = before == Command::TraceBall || before == Command::Defense;
    const bool isStillOffered = std::ranges::count(InputReader::Instance().validCmdList, before) > 0;
    const bool isBeginner = MainPlayer::Instance().Level() < _matchView.assistTipLevel;
    if (!wasTap || !isHeld || !isStillOffered || !isBeginner || isShown()) return;
    const std::string button = CommonFunction::GetConstString(Format("MATCH_COMMAND_{0}", before));
    Say(Format(CommonFunction::GetConstString("MATCH_TIPS_HOLD"), button));
}

void AssistTipView::Say(const std::string& text, float lower) const {
    constexpr Colour32 kAmber = {255, 181, 46, 255};  // as in the HUD's messages
    const PlayerView* const me = _matchView.GetPlayerView(_matchView.mainRole()->index);
    if (!me || !me->transform()) return;
    _matchView.HideTurnoverNotice();
    _matchView.tipView()->ShowTips(me->transform()->position() + Vector3::up * (1 - lower), text, kAmber,
                                   _matchView.EnableAssistTips());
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
