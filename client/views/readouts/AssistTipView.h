// Tells a beginner why his action failed: a short hint, and the same one not too often. The language table decides
// which failures have one, by the key ASSIST_TIP_command_reason.
#pragma once

#include <map>
#include <optional>

#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"

namespace hc {

class GuideTip;
class MatchView;

class AssistTipView : public ViewBase {
public:
    static constexpr float DURATION = 1;  // seconds that a hint stays
    static constexpr float CD = 3;        // and until it may come again
    static constexpr const char* PREF_NAME = "DisableAssistTip";

    explicit AssistTipView(MatchView& matchView);

    std::string name() const override { return "AssistTipView"; }

    void ShowTip(Command cmd, SkillFailReason reason);

protected:
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    MatchView& _matchView;
    Ref<GuideTip> _tip;
    std::map<std::pair<Command, SkillFailReason>, double> _lastShowTime;
    std::optional<double> _showTime;  // of the one that is shown
    bool _enable;
};

}  // namespace hc
