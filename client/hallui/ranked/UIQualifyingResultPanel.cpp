/*
 * Animates the player's grade from the score before the match to the score after it.
 * ShowScoreBefore() copies both scores from the account and draws the old one;
 * BuildAnimationQueue() turns their difference into stages, which PlayAnimation() plays in turn.
 * targetGrade() and ShowTarget() work with the new score, while the other display helpers take a
 * score or use both.
 */
#include "client/hallui/ranked/UIQualifyingResultPanel.h"

#include <algorithm>

#include "base/ParseNumber.h"
#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/hallui/HallParts.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Turns a missing grade into an exception, so that callers can use the reference without a check.
const GradeScreen::Grade& GradeOf(const QualifyingNewerConfig& grades, uint32_t score) {
    const GradeScreen::Grade* const grade = grades.GetGrade(score);
    if (!grade) throw MissingError("There are no grades.");
    return *grade;
}

}  // namespace

std::vector<GradeStage> UIQualifyingResultPanel::BuildAnimationQueue(const QualifyingNewerConfig& grades,
                                                                     uint32_t before, uint32_t now) {
    std::vector<Stage> queue;
    // The lower score decides: a change that starts or ends below the maximum still gets stages.
    if (now == before || std::min(before, now) >= grades.MaxScore()) return queue;
    const auto add = [&](uint32_t times, Stage stage) { queue.insert(queue.end(), times, stage); };
    const Grade& grade = GradeOf(grades, before);
    if (now > before) {
        const uint32_t won = (now - before) / kPointsPerStar;
        // std::max keeps the difference from falling below zero if the grade has more stars than
        // its section's maximum. No star is dark then.
        const uint32_t dark = std::max(grades.GetMaxStarNum(grade.section), grade.star) - grade.star;
        add(std::min(won, dark), Stage::ADD_STAR);
        // Filling the row exactly doesn't upgrade. With 3 of 5 stars lit, winning 2 gives two
        // ADD_STAR; winning 3 gives two ADD_STAR, UPGRADE and one more ADD_STAR.
        if (won <= dark) return queue;
        add(1, Stage::UPGRADE);
        add(won - dark, Stage::ADD_STAR);
    } else {
        const uint32_t lost = (before - now) / kPointsPerStar;
        // The highest grade counts as one lit star, so the first star lost there already leads to
        // REDUCE.
        const uint32_t lit = before < grades.MaxScore() ? grade.star : 1;
        add(std::min(lost, lit), Stage::REMOVE_STAR);
        // Unlike a win, using up the row exactly does change the grade. With 2 stars lit, losing 1
        // gives one REMOVE_STAR; losing 2 gives two and then REDUCE.
        if (lost < lit) return queue;
        add(1, Stage::REDUCE);
        add(lost - lit, Stage::REMOVE_STAR);
    }
    return queue;
}

void UIQualifyingResultPanel::OnCreated() {
    UIParse("Middle/ButtonOK", "Middle/Tip/label");
}

// ---- animations

// The animation runs in a coroutine of this panel, so that the panel's button can stop it.
Routine UIQualifyingResultPanel::PlayDanAnimation() {
    // Must come first, because it loads the scores from which PlayAnimation() builds its queue.
    ShowScoreBefore();
    const RoutineHandle stages = StartRoutine(PlayAnimation());
    while (!stages.done()) co_await NextFrame();
}

Routine UIQualifyingResultPanel::PlayAnimation() {
    const uint32_t before = _qualifyingNewerPreScore, now = _qualifyingNewerScore;
    const std::vector<Stage> queue = BuildAnimationQueue(table(), before, now);
    co_await EndOfFrame();
    // Without stages only the badge is drawn again, and in the highest grade the counter runs too.
    if (queue.empty()) {
        RefreshLeagueInfo(now);
        if (now >= table().MaxScore()) co_await XnStarNumChanged();
        co_return;
    }
    for (const Stage stage : queue) co_await PlayAnimationByStep(stage);
    // Stage::REDUCE already shows the final row of stars, but later stages then remove stars from it. So this shows the
    // final row again.
    if (now < before) ShowTarget(false);
}

Routine UIQualifyingResultPanel::RemoveStarForReduceDan() {
    ShowScoreBefore();
    co_await PlayAnimationByStep(Stage::REMOVE_STAR);
}

// Loads no scores itself, so it relies on those that RemoveStarForReduceDan() loaded just before.
Routine UIQualifyingResultPanel::AddStarForReduceDan() {
    return PlayAnimationByStep(Stage::ADD_STAR);
}

// ---- display

void UIQualifyingResultPanel::ShowScoreBefore() {
    _qualifyingNewerScore = MainPlayer::Instance().QualifyingNewerScore;
    _qualifyingNewerPreScore = MainPlayer::Instance().QualifyingNewerPreScore;
    RefreshTipLabel();
    ShowScore(_qualifyingNewerPreScore, false);
}

void UIQualifyingResultPanel::ShowScore(uint32_t score, bool allEmpty) {
    RefreshLeagueInfo(score);
    ShowRow(GradeOf(table(), score), score >= table().MaxScore() ? std::optional(score) : std::nullopt, allEmpty);
}

void UIQualifyingResultPanel::RefreshLeagueInfo(uint32_t score) {
    const Grade& grade = GradeOf(table(), score);
    ShowBadge(grade, grade.sub_league_icon);
}

void UIQualifyingResultPanel::RefreshTipLabel() {
    const uint32_t before = _qualifyingNewerPreScore, now = _qualifyingNewerScore;
    const bool isShown = targetGrade().show_rule != 0 && now != before;
    _tipLabel->object().parent()->SetActive(isShown);
    if (!isShown) return;
    const std::string text =
        CommonFunction::GetConstString(now > before ? "QUALIFYING_GET_STAR" : "QUALIFYING_LOST_STAR");
    // Subtracts the smaller score from the larger, because the unsigned difference would wrap
    // after a loss.
    _tipLabel->set_text(Format(text, (std::max(before, now) - std::min(before, now)) / kPointsPerStar));
}

const GradeScreen::Grade& UIQualifyingResultPanel::targetGrade() const {
    return GradeOf(table(), _qualifyingNewerScore);
}

// Does nothing for an unknown key.
void UIQualifyingResultPanel::SetLeagueIcon(Sprite& sprite, const std::string& key) const {
    constexpr uint32_t kFirstKey = 10;
    constexpr const char* kSprites[] = {"dw1_xx", "dw2_tb",  "dw3_zl",  "dw4_wp",
                                        "dw5_jc", "dw6_qmx", "dw7_mrt", "dw8_cq"};
    // A key below 10 wraps to a huge number, so the single comparison below rejects keys on both
    // sides of the range. Key 12 gives place 2, "dw3_zl".
    const uint32_t place = ParseOr<uint32_t>(key) - kFirstKey;
    if (place < std::size(kSprites)) ShowSprite(sprite, kSprites[place]);
}

void UIQualifyingResultPanel::OnUpgraded() {
    _leagueIcon->object().SetActive(true);
}

void UIQualifyingResultPanel::OnContinued() {
    MainPlayer& account = MainPlayer::Instance();
    // Changes only the account; the panel's own copies keep the scores that it has shown.
    account.QualifyingNewerScore = account.QualifyingNewerScoreAfterScream();
}

}  // namespace hc
