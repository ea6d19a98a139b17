#include "client/views/readouts/AssistTipView.h"

#include "client/account/AccountHelpers.h"
#include "client/common/LanguageConfig.h"
#include "client/common/Texts.h"
#include "client/ui/widgets/GuideTip.h"
#include "client/views/MatchView.h"
#include "matchcore/config/ConfigManager.h"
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
    if (const SceneObject* const tip = TakeInto(kTip, nullptr)) _tip = tip->GetComponent<GuideTip>();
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
