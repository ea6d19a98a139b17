/*
 * Draws the scream score on a dial with a marker at the score that protects the grade, or on a
 * plain bar. Refresh() must run before the other drawing, because it stores the thresholds of the
 * account's grade that the helpers use. In a match result it draws the old score, from which
 * PlayScoreProcessAnimation() moves on; SkipAnimationShow() jumps to the new one. The bar keeps no
 * state and reads the account whenever it is enabled.
 */
#include "client/hallui/ranked/UIScreamScorePanel.h"

#include <algorithm>
#include <cmath>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/Screens.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/ProgressBar.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;

// The dial is a ring that is open at the bottom. These are its fill amounts, and the pointer's angles, at both ends.
constexpr float USE_BEGIN_OFFSET = 0.102f, USE_PRCENT = 0.898f;
constexpr float BEGIN_RANGLE = 44, END_RANGLE = 316;
constexpr int kScaleSteps = 4;  // intervals between the numbers on the dial
constexpr float kApproachPerSecond = 2;
constexpr Colour kUnprotected = {0.5f, 0.5f, 0.5f, 1};

// Both stay 0 if the account's score has no grade. ShareOf() then keeps the dial empty instead of
// dividing by zero.
struct Thresholds {
    float protect = 0, maximum = 0;
};

Thresholds ThresholdsOfAccount() {
    const auto& table = *ConfigManager::GetConfig<QualifyingNewerConfig>();
    const auto* const grade = table.GetGrade(MainPlayer::Instance().QualifyingNewerScore);
    if (!grade) return {};
    return {static_cast<float>(table.GetProtectScreamScore(grade->sub_section)),
            static_cast<float>(table.GetAddStarScreamScore(grade->sub_section))};
}

// Returns the filled share of the dial, from 0 to 1; 0 if there is no maximum.
float ShareOf(float score, float maximum) {
    return maximum > 0 ? std::clamp(score / maximum, 0.0f, 1.0f) : 0;
}

// Share 0 gives -44 degrees, 0.5 gives -180 and 1 gives -316.
void PointAt(SceneObject& hand, float share) {
    hand.transform.set_eulerAngles({0, 0, -std::lerp(BEGIN_RANGLE, END_RANGLE, share)});
}

}  // namespace

void UIScreamScorePanel::OnCreated() {
    // Read here, before _UpdateScoreProtectLabel() can turn the label grey, so that the colour can
    // be restored later.
    _defaultColor = PartOf<Label>(object(), "Text2").colour();
    AddClick(PartOf(object(), "Rule"), [](SceneObject&) { CallScript("showScreamRule"); });
}

void UIScreamScorePanel::Refresh() {
    // Refresh() never switches the button on again, so it stays hidden even if UseType changes
    // later.
    if (UseType == kInResult) PartOf(object(), "Rule").SetActive(false);
    const Thresholds thresholds = ThresholdsOfAccount();
    _protectScore = thresholds.protect;
    _maxScore = thresholds.maximum;
    if (_maxScore == 0) Debug::LogError("配置错误,段位尖叫指数最大分数不能为0");

    const MainPlayer& account = MainPlayer::Instance();
    if (UseType == kInHall) _UpdateScreamScoreInfo(static_cast<float>(account.QualifyingNewerScreamScore));
    if (UseType == kInResult) _UpdateScreamScoreInfo(static_cast<float>(account.QualifyingNewerPreScreamScore));
    _UpdateLabelDans();
}

// ---- drawing

void UIScreamScorePanel::_UpdateScreamScoreInfo(float score) {
    _UpdateScoreProtectLabel(score);
    if (UseType == kInHall) {
        PartOf<Label>(object(), "Text3").set_text(Format(GetConstString("STR_Qualifying_scream_1"), _maxScore, 1));
    }
    PointAt(PartOf(object(), "Circle2"), ShareOf(_protectScore, _maxScore));
    // Without a protection score, the marker, its text and its line have nothing to show. Parts
    // that the object lacks are skipped.
    for (const char* name : {"Circle2", "Text2", "Line"}) {
        if (SceneObject* const part = object().Find(name)) part->SetActive(_protectScore > 0);
    }
    ShowScore(score);
}

void UIScreamScorePanel::ShowScore(float score) {
    const float share = ShareOf(score, _maxScore);
    // An empty dial still has a fill of 0.102, which lies in the gap at the bottom. Half the score
    // gives 0.5, and a full dial 0.898.
    PartOf<Sprite>(object(), "Circle1").set_fillAmount(std::lerp(USE_BEGIN_OFFSET, USE_PRCENT, share));
    PointAt(PartOf(object(), "Pointer"), share);
    PartOf<Label>(object(), "Num").set_text(Format("{0}/[b4ff11]{1}[-]", static_cast<int64_t>(score), _maxScore));
}

void UIScreamScorePanel::_UpdateScoreProtectLabel(float score) {
    Label& line = PartOf<Label>(object(), "Text2");
    // Reaching the threshold exactly is enough. With a threshold of 60, a score of 45 shows a grey
    // text with the 15 missing points.
    const bool isProtected = score >= _protectScore;
    line.set_colour(isProtected ? _defaultColor : kUnprotected);
    line.set_text(isProtected ? GetConstString("STR_Qualifying_scream_4")
                              : Format(GetConstString("STR_Qualifying_scream_2"), _protectScore - score));
}

void UIScreamScorePanel::_UpdateLabelDans() {
    for (int step = 0; step <= kScaleSteps; ++step) {
        // The labels are named from 1, while the steps count from 0. A maximum of 200 puts 0, 50,
        // 100, 150 and 200 on labels 1 to 5.
        PartOf<Label>(object(), Format("DialBG/{0}", step + 1))
            .set_text(Format("{0}", _maxScore / kScaleSteps * static_cast<float>(step)));
    }
}

// ---- animation

Routine UIScreamScorePanel::PlayScoreProcessAnimation(bool isProtectMode) {
    const MainPlayer& account = MainPlayer::Instance();
    // In protect mode the dial goes to the account's new score, even if the scream points raise
    // the ranked score.
    const bool bringsStar = account.QualifyingNewerScore < account.QualifyingNewerScoreAfterScream() && !isProtectMode;
    const auto from = static_cast<float>(account.QualifyingNewerPreScreamScore);
    const float to = bringsStar ? _maxScore : static_cast<float>(account.QualifyingNewerScreamScore);
    if (from != to) co_await _PlayAnimation(from, to);
}

// Moves the dial gradually to a higher score, but immediately to a lower one.
Routine UIScreamScorePanel::_PlayAnimation(float from, float to) {
    // The text shows the final state at once, while the dial still moves.
    _UpdateScoreProtectLabel(to);
    for (float shown = from;;) {
        // Each frame covers a part of the remaining distance, so the dial slows down towards the
        // end. From 0 to 100 with frames of 0.1 seconds, it shows 20, 36 and 48.8. The limit of 1
        // keeps a long frame from overshooting.
        shown = std::lerp(shown, to, std::min(kApproachPerSecond * World::Instance().time().seconds(), 1.0f));
        // The approach alone would hardly ever reach the target, so the last point is a jump. For
        // a lower target the difference is negative, which ends the loop in the first pass.
        if (to - shown < 1) break;
        ShowScore(shown);
        co_await NextFrame();
    }
    ShowScore(to);
}

void UIScreamScorePanel::SkipAnimationShow() {
    const auto score = static_cast<float>(MainPlayer::Instance().QualifyingNewerScreamScore);
    ShowScore(score);
    _UpdateScoreProtectLabel(score);
}

void UIScreamScoreProgessBar::OnEnabled() {
    auto* const bar = object().GetComponent<ProgressBar>();
    if (!bar) return;
    const auto score = static_cast<float>(MainPlayer::Instance().QualifyingNewerScreamScore);
    // Hides an empty bar by its alpha, so the object itself stays active.
    if (Widget* const ground = object().GetComponent<Widget>()) ground->set_alpha(score != 0 ? 1 : 0);
    bar->set_value(ShareOf(score, ThresholdsOfAccount().maximum));
}

}  // namespace hc
