// The screen at the start of a season. It shows all grades from the lowest one to that with which the player begins,
// and then a button to go on. If it is hidden meanwhile, it comes back with the last grade.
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
