// The screen at the start of a season. It shows one grade after the other, from the lowest to the one with which the
// player begins the season, and then a button to continue. If the screen is hidden before the end, it shows the last
// grade when it comes back.
#pragma once

#include "client/hallui/ranked/GradeScreen.h"

namespace hc {

class UIQualifyingNewerNewReason : public GradeScreen {
public:
    static std::vector<Stage> StagesBetween(const Grade& before, const Grade& next);

protected:
    void OnCreated() override;
    void OnEnabled() override;
    void OnStarted() override;

    const Grade& targetGrade() const override { return *curGrade; }
    void SetLeagueIcon(Sprite& sprite, const std::string& key) const override;
    void ShowTarget(bool allEmpty) override;
    void OnContinued() override;

private:
    Routine PlayAnimation();
    void AdjustLeagueIconAndXnPostion();

    uint32_t _qualifyingNewerScore = 0;
    std::vector<const Grade*> grades;  // all grades that are shown, in order
    const Grade* curGrade = nullptr;
    Vector3 _starGridLocaPostion, _starXnLabelLocalPostion;
};

}  // namespace hc
