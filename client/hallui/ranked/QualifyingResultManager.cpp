/*
 * Turns three scores into a list of steps and plays them in turn, each one awaited before the
 * next. The steps tell the two panels what to animate, while the scores themselves are kept in
 * MainPlayer. UPGRADE_FORUPDATE_DATA moves those scores on, so steps before it work with the
 * match's change, and steps after it with the change through scream points. Its place in the list
 * therefore matters.
 */
#include "client/hallui/ranked/QualifyingResultManager.h"

#include <utility>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/hallui/ranked/UIQualifyingResultPanel.h"
#include "client/hallui/ranked/UIScreamScoreResultPanel.h"
#include "client/ui/Screens.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

using enum ResultStep;

std::vector<ResultStep> QualifyingResultManager::_BuildAnimationQueue(const QualifyingNewerConfig& grades,
                                                                      uint32_t before, uint32_t afterMatch,
                                                                      uint32_t afterScream) {
    const bool hasGained = afterScream > afterMatch;
    // Only a fall to a lower sub_section counts as a drop; a lost star within the same one
    // doesn't. The test for an empty table comes first, because the grades are dereferenced.
    const bool hasDropped = afterMatch < before && !grades.grades.empty() &&
                            grades.GetGrade(afterMatch)->sub_section < grades.GetGrade(before)->sub_section;
    // The points make up for a drop, for example with scores of 100, 95 and 105 if 95 lies in a
    // lower sub_section. A drop without scream points takes the ordinary list below.
    if (hasGained && hasDropped) {
        return {REMOVE_STAR_FORREDUCE,  SHOW_ALL,          PLAY_ACHIVE_LIST, PROTECT_DAN, SHOW_PROCESS,
                UPGRADE_FORUPDATE_DATA, ADD_STAR_FORREDUCE};
    }
    std::vector<Step> queue = {PLAY_DAN, SHOW_ALL, PLAY_ACHIVE_LIST, SHOW_PROCESS, UPGRADE_FORUPDATE_DATA};
    if (!hasGained) return queue;
    // The second pass: a star is made, flies to the row, and the grade is played again with the
    // updated scores. With 100, 110 and 120 the list has nine steps; with 100, 110 and 110 it ends
    // after five.
    for (const Step step : {GENERATE_STAR, SHOW_PROCESS, MOVE_STAR, PLAY_DAN}) queue.push_back(step);
    return queue;
}

void QualifyingResultManager::OnCreated() {
    _rightPanel = PartOf<UIQualifyingResultPanel>(object(), ".");
    _leftPanel = PartOf<UIScreamScoreResultPanel>(object(), "Middle/Dial/UIScreamScoreResultPanel");
}

void QualifyingResultManager::OnStarted() {
    const MainPlayer& account = MainPlayer::Instance();
    // The list is built once from the scores at the start, so the later update of the account
    // doesn't change the order.
    StartRoutine(PlayAnimation(_BuildAnimationQueue(*ConfigManager::GetConfig<QualifyingNewerConfig>(),
                                                    account.QualifyingNewerPreScore, account.QualifyingNewerScore,
                                                    account.QualifyingNewerScoreAfterScream())));
}

Routine QualifyingResultManager::PlayAnimation(std::vector<Step> queue) {
    for (const Step step : queue) co_await PlayAnimationByStep(step);
}

Routine QualifyingResultManager::PlayAnimationByStep(Step step) {
    Debug::LogFormat("Ranked result: {0}", step);
    MainPlayer& account = MainPlayer::Instance();
    switch (step) {
        case GENERATE_STAR:
            // In the list this step comes after UPGRADE_FORUPDATE_DATA, so the zero replaces the
            // scream score stored there.
            account.QualifyingNewerPreScreamScore = 0;
            co_await _leftPanel->GenerateStarAnimtion();
            break;
        case MOVE_STAR:
            // The target is read when the star starts to move, from the row as the first pass left
            // it.
            co_await _leftPanel->MoveStarAnimtion(_rightPanel->GetEmpetStarPostion());
            break;
        case SHOW_PROCESS:
            // The mode is false unless PROTECT_DAN has run, which is why that step precedes this
            // one in its list.
            co_await _leftPanel->PlayScoreProcessAnimation(_isProectMode);
            break;
        case PLAY_DAN:
            co_await _rightPanel->PlayDanAnimation();
            break;
        case PROTECT_DAN:
            account.QualifyingNewerPreScreamScore = 0;
            _isProectMode = true;
            co_await _leftPanel->PlayProtecdAnimation();
            break;
        case UPGRADE_FORUPDATE_DATA:
            // Shifts the scores by one stage: from 100 before and 95 after the match, with 105
            // after the points, it makes 95 and 105. The new score is computed before the old one
            // is overwritten.
            account.QualifyingNewerPreScore =
                std::exchange(account.QualifyingNewerScore, account.QualifyingNewerScoreAfterScream());
            account.QualifyingNewerPreScreamScore = account.QualifyingNewerScreamScore;
            co_await NextFrame();
            break;
        case PLAY_ACHIVE_LIST:
            co_await _leftPanel->PlayAchivementListAnimation();
            break;
        case ADD_STAR_FORREDUCE:
            co_await _rightPanel->AddStarForReduceDan();
            _leftPanel->RefreshScreamPanel();
            break;
        case REMOVE_STAR_FORREDUCE:
            co_await _rightPanel->RemoveStarForReduceDan();
            break;
        case SHOW_ALL:
            co_await ShowAll();
            break;
    }
}

Routine QualifyingResultManager::ShowAll() {
    PartOf<ClipPlayer>(object(), "Middle").Play("ScreamResultEffect");
    // The next step starts 0.3 seconds into the clip, whatever the clip's length.
    co_await WaitSeconds(0.3);
}

}  // namespace hc
