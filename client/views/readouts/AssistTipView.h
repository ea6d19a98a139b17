// Shows a beginner why his action failed, with a short hint that isn't repeated too often. A failure has a hint if the
// language table has the key ASSIST_TIP_command_reason.
//
// The engine doesn't report two other mistakes. This view detects them itself, and explains them below the player's
// feet. One is a shot by a player who must first take the ball behind the three-point line. The other is a tap on a
// button that must be held. Beginners get this hint for each tap on Guard or Chase. All others get it for Guard if they
// push the stick meanwhile, and everybody gets it for Shoot, until he has held that button once in the match.
#pragma once

#include <map>
#include <optional>
#include <set>

#include "base/Event.h"
#include "client/views/ViewBase.h"
#include "matchcore/terms/MatchListeners.h"
#include "matchcore/terms/PlayerListeners.h"

namespace hc {

class GuideTip;
class MatchView;

class AssistTipView : public ViewBase, public Onlooker<IActionEventListener> {
public:
    static constexpr float DURATION = 1;  // seconds that a hint stays
    static constexpr float CD = 3;        // seconds until the same hint may return
    static constexpr const char* PREF_NAME = "DisableAssistTip";

    explicit AssistTipView(MatchView& matchView);

    std::string name() const override { return "AssistTipView"; }

    void ShowTip(Command cmd, SkillFailReason reason);
    bool isShown() const { return _showTime.has_value(); }

    void OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) override;

protected:
    void RegisterListeners() override;
    void UnregisterListeners() override;
    void InitPreloadList(PreloadList& list) override;
    void OnLoadingCompleteImpl() override;
    void OnUpdate(float deltaTime) override;
    void OnDestroy() override;

private:
    void OnCommand(Command command);
    void AskToHold(Command command) const;
    void Say(const std::string& text, float lower = 0) const;  // `lower` in metres

    MatchView& _matchView;
    Ref<GuideTip> _tip;
    std::map<std::pair<Command, SkillFailReason>, double> _lastShowTime;
    std::optional<double> _showTime;  // when the displayed hint or warning appeared
    bool _enable;
    Subscription m_presses;
    Command m_command = Command::None;  // command of the button that is held
    Command m_lastPressed = Command::None;
    double m_pressedAt = 0;
    std::set<Command> m_held;  // commands whose buttons the player has held in this match, instead of only tapping them
    int m_feints = 0;          // shots that he has broken off before he held Shoot for the first time
};

}  // namespace hc
