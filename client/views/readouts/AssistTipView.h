// Shows a beginner why his action failed, with a short hint that isn't repeated too often. A failure has a hint if the
// language table has the key ASSIST_TIP_command_reason.
//
// The engine doesn't report two other mistakes. This view detects them itself, and explains them below the player's
// feet. One is a shot by a player who must first take the ball behind the three-point line. The other is a tap on a
// button that must be held.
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
    static constexpr float CD = 3;        // seconds until the same hint may return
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
    void Say(const std::string& text, float lower = 0) const;  // `lower` in metres

    MatchView& _matchView;
    Ref<GuideTip> _tip;
    std::map<std::pair<Command, SkillFailReason>, double> _lastShowTime;
    std::optional<double> _showTime;  // when the displayed hint or warning appeared
    bool _enable;
    Subscription m_presses;
    Command m_command = Command::None;  // command of the button that is held
    double m_pressedAt = 0;
};

}  // namespace hc
