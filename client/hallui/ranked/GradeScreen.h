// The common base of two screens: the result of a ranked match, and the start of a season. Both have a badge, a row of
// stars, a counter for the stars in the highest grade, and a button to continue. The animation of a new grade
// consists of stages, of which there are four types. The derived class chooses the stages, and draws the new badge.
#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "base/EnumNames.h"
#include "client/halltables/QualifyingNewerConfig.h"
#include "stage/maths/Vector.h"
#include "stage/objects/Component.h"

namespace hc {

class Grid;
class Label;
class Sprite;
class StarEffect;

enum class GradeStage { ADD_STAR = 1, UPGRADE, REMOVE_STAR, REDUCE };
HC_ENUM_NAMES(GradeStage, ADD_STAR, UPGRADE, REMOVE_STAR, REDUCE)

class GradeScreen : public Component {
public:
    using Stage = GradeStage;
    using Grade = QualifyingNewerConfig::Grade;
    static constexpr uint32_t kPointsPerStar = 10;

    std::function<void()> ClickOkCallBack;

    // Returns the world position of the first dark star. If there is none, returns that of the last star, or of the
    // row.
    Vector3 GetEmpetStarPostion() const;
    Routine PlayAnimationByStep(Stage stage);
    // Closes the screen, even during the animation.
    void OnContiuneClick();

protected:
    // --- implemented by the two screens
    virtual const Grade& targetGrade() const = 0;
    virtual void SetLeagueIcon(Sprite& sprite, const std::string& key) const = 0;
    // Shows the badge and the stars of targetGrade(). With `allEmpty`, all stars are dark.
    virtual void ShowTarget(bool allEmpty) = 0;
    virtual void OnUpgraded() {}
    virtual void OnContinued() = 0;

    // --- shared by the two screens
    static const QualifyingNewerConfig& table();
    void UIParse(std::string_view continueButton, std::string_view tip);
    void ShowBadge(const Grade& grade, const std::string& nameSprite);
    // Shows the row of stars. `topScore` is only set if the score has reached the highest grade. Then the row has a
    // single star, and a label such as "×3" shows the number of stars.
    void ShowRow(const Grade& grade, std::optional<uint32_t> topScore, bool allEmpty);
    Routine XnStarNumChanged();
    // Hides the animated badge of an upgrade that was interrupted, and shows the ordinary badge again.
    void LeaveUpgrade();

    Ref<Sprite> _leagueIcon;
    Ref<SceneObject> _btnContinue;
    Ref<Label> _starXnLabel, _tipLabel;
    Ref<Grid> _starGrid;

private:
    void ClearRow();
    StarEffect* FirstDarkStar() const;
    StarEffect* LastLitStar() const;
    Routine ShowSectionUpgrade();
    void PlayReduceAnimation();

    Ref<SceneObject> _starObject, _upgradeObject, _lostSection;
    Ref<Sprite> _leagueName, _subLeagueName;
    std::vector<Ref<StarEffect>> _starGroup;
};

}  // namespace hc
