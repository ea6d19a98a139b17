// The panel with the player's grade after a ranked match. It shows, star by star, how the match changed the account's
// score. QualifyingResultManager starts its animations.
#pragma once

#include "client/hallui/ranked/GradeScreen.h"

namespace hc {

class UIQualifyingResultPanel : public GradeScreen {
public:
    // Returns the stages of the animation from one score to another. Empty if both are in the highest grade, where only
    // the counter changes.
    static std::vector<Stage> BuildAnimationQueue(const QualifyingNewerConfig& grades, uint32_t before, uint32_t now);

    Routine PlayDanAnimation();
    // These show how the scream score prevents a demotion: the first removes a star, and the second gives it back.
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
