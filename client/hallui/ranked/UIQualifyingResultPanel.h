// The grade after a ranked match: shows how the account's score went from the one before to the present one, star by
// star. QualifyingResultManager tells it when.
#pragma once

#include "client/hallui/ranked/GradeScreen.h"

namespace hc {

class UIQualifyingResultPanel : public GradeScreen {
public:
    // The stages from one score to another. None between two at or above the highest grade: the counter shows that.
    static std::vector<Stage> BuildAnimationQueue(const QualifyingNewerConfig& grades, uint32_t before, uint32_t now);

    Routine PlayDanAnimation();
    // The two halves of a demotion that is averted: a star goes, and later comes back.
    Routine RemoveStarForReduceDan();
    Routine AddStarForReduceDan();

protected:
    void OnCreated() override;

    const Grade& targetGrade() const override;
    void SetLeagueIcon(Sprite& sprite, const std::string& key) const override;
    void ShowTarget(bool allEmpty) override { ShowScore(_qualifyingNewerScore, allEmpty); }
    void OnUpgraded() override;
    void OnContinued() override;

private:
    void ShowScoreBefore();
    void ShowScore(uint32_t score, bool allEmpty);
    void RefreshLeagueInfo(uint32_t score);
    void RefreshTipLabel();
    Routine PlayAnimation();

    uint32_t _qualifyingNewerScore = 0, _qualifyingNewerPreScore = 0;
};

}  // namespace hc
