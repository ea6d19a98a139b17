/*
 * Leads the player through the grades between score 0 and the current score. OnStarted() loads the
 * list and starts PlayAnimation(), which moves curGrade along it and plays the stages that
 * StagesBetween() chooses for each step. ShowTarget() draws the grade in curGrade. OnEnabled()
 * jumps to the last grade.
 */
#include "client/hallui/ranked/UIQualifyingNewerNewReason.h"

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/hallui/HallParts.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"

namespace hc {

// The sub-section decides first, and stars count only within the same one. From sub-section 3 with
// 2 stars to sub-section 4 with 1 star, the result is UPGRADE and ADD_STAR, although the number of
// stars falls.
std::vector<GradeStage> UIQualifyingNewerNewReason::StagesBetween(const Grade& before, const Grade& next) {
    if (before.sub_section < next.sub_section) return {Stage::UPGRADE, Stage::ADD_STAR};
    if (before.sub_section > next.sub_section) return {Stage::REDUCE, Stage::REMOVE_STAR};
    return {before.star < next.star ? Stage::ADD_STAR : Stage::REMOVE_STAR};
}

void UIQualifyingNewerNewReason::OnCreated() {
    UIParse("Middle/Middle/ButtonOK", "Middle/Middle/Tip/label");
    // AdjustLeagueIconAndXnPostion() subtracts its shift from these stored positions, so repeated
    // calls don't add up.
    _starGridLocaPostion = _starGrid->transform().localPosition();
    _starXnLabelLocalPostion = _starXnLabel->transform().localPosition();
}

void UIQualifyingNewerNewReason::OnEnabled() {
    if (grades.empty()) return;  // OnStarted() hasn't run yet
    curGrade = grades.back();
    LeaveUpgrade();
    ShowTarget(false);
    _btnContinue->SetActive(true);
}

void UIQualifyingNewerNewReason::OnStarted() {
    _qualifyingNewerScore = MainPlayer::Instance().QualifyingNewerScore;
    _tipLabel->object().parent()->SetActive(false);
    grades = table().GetGradeBetweenScores(0, _qualifyingNewerScore);
    // With an empty list, ShowTarget() only logs the null grade, and the loop in PlayAnimation()
    // has no step to play.
    curGrade = grades.empty() ? nullptr : grades.front();
    ShowTarget(false);
    StartRoutine(PlayAnimation());
}

Routine UIQualifyingNewerNewReason::PlayAnimation() {
    co_await EndOfFrame();
    if (grades.size() <= 1 && _qualifyingNewerScore >= table().MaxScore()) co_await XnStarNumChanged();
    // Starts at 1, because OnStarted() has already shown the first grade. Four grades give three
    // steps.
    for (size_t next = 1; next < grades.size(); ++next) {
        const std::vector<Stage> stages = StagesBetween(*curGrade, *grades[next]);
        // Moves on only after the stages are chosen, but before they play, because targetGrade()
        // returns this grade.
        curGrade = grades[next];
        for (const Stage stage : stages) co_await PlayAnimationByStep(stage);
    }
    _btnContinue->SetActive(true);
}

void UIQualifyingNewerNewReason::ShowTarget(bool allEmpty) {
    if (!curGrade) return Debug::LogError("Grad Null");
    ShowBadge(*curGrade, Format("match_qualifying_dun{0}", static_cast<int64_t>(curGrade->section) - 1));
    const bool isAtTop = curGrade->score >= table().MaxScore();
    ShowRow(*curGrade, isAtTop ? std::optional(_qualifyingNewerScore) : std::nullopt, allEmpty);
    if (isAtTop) AdjustLeagueIconAndXnPostion();
}

// Centres the star and the counter together.
void UIQualifyingNewerNewReason::AdjustLeagueIconAndXnPostion() {
    // A counter 60 wide moves both parts 30 to the left.
    const Vector3 shift = {static_cast<float>(_starXnLabel->width()) / 2, 0, 0};
    _starXnLabel->transform().set_localPosition(_starXnLabelLocalPostion - shift);
    _starGrid->transform().set_localPosition(_starGridLocaPostion - shift);
}

void UIQualifyingNewerNewReason::SetLeagueIcon(Sprite& sprite, const std::string& key) const {
    ShowSprite(sprite, "Texture/qualifying/z_" + key, "z_" + key);
}

void UIQualifyingNewerNewReason::OnContinued() {
    MainPlayer::Instance().MarkLastSeasonSeen();
}

}  // namespace hc
