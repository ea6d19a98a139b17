// Tells a beginner why his action failed: a short hint, and the same one not too often. The language table decides
// which failures have one, by the key ASSIST_TIP_command_reason. What the engine doesn't even try is answered over the
// player's head: a shot before the ball was behind the arc, and a tap on a button that wants to be held.
#pragma once

#include <map>
#include <optional>

#include "base/Event.h"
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
    bool isShown() const { return _showTime.has_value(); }

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override { m_presses = {}; }
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    void OnCommand(Command command);
    void Say(const std::string& key) const;

    MatchView& _matchView;
    Ref<GuideTip> _tip;
    std::map<std::pair<Command, SkillFailReason>, double> _lastShowTime;
    std::optional<double> _showTime;  // of the one that is shown
    bool _enable;
    Subscription m_presses;
    Command m_command = Command::None;  // of the button that is held
    double m_pressedAt = 0;
};

}  // namespace hc
