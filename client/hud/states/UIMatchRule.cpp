#include "client/hud/states/UIMatchRule.h"

#include "base/Format.h"
#include "base/Text.h"
#include "client/account/AccountHelpers.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/hud/HudParts.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "client/ui/widgets/Labels.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/GameMatch.h"
#include "stage/objects/Instantiate.h"
#include "stage/widgets/Anchor.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Toggle.h"

namespace hc {

namespace {

constexpr int kGap = 12;

}  // namespace

UIMatchRule* UIMatchRule::Create(const GameMatch& match) {
    const std::string preference =
        Format("DontPromptRule_{0}_{1}_{2}", MainPlayer::Instance().AccountID(), match.leagueType(), match.matchType());
    if (CommonFunction::PreferGetInt(preference) != 0) return nullptr;
    SceneObject* const popup = MakeForMatch("Prefab/GUI/MatchRule", &BasePanel());
    if (!popup) return nullptr;
    popup->SetActive(true);
    UIMatchRule& rule = popup->GetOrAdd<UIMatchRule>();
    rule.m_matchType = EnumText(match.matchType());
    rule.m_preference = preference;
    UIManager::Current()->BringPanelForward(popup);
    return &rule;
}

// First of all starts the timer that closes this popup, because the match waits until the popup closes. If a part is
// missing from the XML template, PartOf() throws an exception, but the match still continues.
void UIMatchRule::OnStarted() {
    StartRoutine(OKLater(ConfigManager::GetConfig<CommonConfig>()->GetFloat("gRuleDisplayTime")));
    AddClick(PartOf(object(), "Window/OK"), [this](SceneObject&) { OnOKClick(); });
    ListRules();
}

void UIMatchRule::ListRules() const {
    SceneObject& pane = PartOf(object(), "Window/Rule/RulePane");
    PartOf<MultiLabel>(pane, "Title").SetText(CommonFunction::GetConstString("MATCH_TYPE_NAME_" + m_matchType));
    const std::string rules = CommonFunction::GetConstString("MATCH_RULE_" + m_matchType);
    SceneObject& first = PartOf(pane, "1");
    SceneObject* above = nullptr;
    int number = 0;
    for (const std::string_view line : Split(rules, '\n')) {
        const std::string numeral = std::to_string(++number);
        SceneObject& entry = above ? InstantiateAs(numeral, first, &pane) : first;
        PartOf<Label>(entry, "Round/Num").set_text(numeral);
        PartOf<Label>(entry, "Label").set_text(std::string(line));
        if (above) entry.GetOrAdd<Anchor>().top = {above, 0, -kGap};
        above = &entry;
    }
}

Routine UIMatchRule::OKLater(float seconds) {
    co_await WaitSeconds(seconds);
    Close();
}

void UIMatchRule::OnOKClick() {
    Close();
    CommonFunction::PreferSetInt(m_preference, PartOf<Toggle>(object(), "Window/DontPrompt").value() ? 1 : 0);
    CommonFunction::PreferSave();
}

// The popup stays until the match leaves this phase, which takes a turn or more. Otherwise the empty court would flash.
void UIMatchRule::Close() {
    constexpr double kLongestTurn = 0.3;
    object().DestroyAfter(kLongestTurn);
    if (const auto action = std::exchange(onOK, {})) action();
}

}  // namespace hc
