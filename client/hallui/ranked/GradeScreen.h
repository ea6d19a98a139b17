// What the result of a ranked match and the start of a season share: a badge, a row of stars, a counter for those above
// the highest grade, a button to go on, and the four stages in which a change of grade is shown. Each of the two says
// which stages come, and what the badge looks like at their end.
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

    // In the world: the first dark star's, or else the last one's; the row's while it has none.
    Vector3 GetEmpetStarPostion() const;
    Routine PlayAnimationByStep(Stage stage);
    // Ends the screen, wherever its show is.
    void OnContiuneClick();

protected:
    // --- what differs
    virtual const Grade& targetGrade() const = 0;
    virtual void SetLeagueIcon(Sprite& sprite, const std::string& key) const = 0;
    // Badge and row as the running stage leaves them.
    virtual void ShowTarget(bool allEmpty) = 0;
    virtual void OnUpgraded() {}
    virtual void OnContinued() = 0;

    // --- what is shared
    static const QualifyingNewerConfig& table();
    void UIParse(std::string_view continueButton, std::string_view tip);
    void ShowBadge(const Grade& grade, const std::string& nameSprite);
    // With a score at or above the highest grade's: one star, and the counter.
    void ShowRow(const Grade& grade, std::optional<uint32_t> topScore, bool allEmpty);
    Routine XnStarNumChanged();
    // Where a show was cut off in an upgrade, the badge of that stage still stands in place of the own one.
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
