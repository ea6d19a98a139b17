// The start of a season: walks from the lowest grade up to the one at which the player begins, and then offers to go
// on. When it was hidden on the way, it comes back at the end.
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
    std::vector<const Grade*> grades;  // of the whole walk
    const Grade* curGrade = nullptr;
    Vector3 _starGridLocaPostion, _starXnLabelLocalPostion;
};

}  // namespace hc
