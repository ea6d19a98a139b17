/*
 * Draws the badge and the row of stars, and plays the stages of a grade change on them. UIParse
 * must run first, because it finds the parts that the other methods use. ShowRow rebuilds the
 * whole row, and the stages then choose their star by its isHas flag, so the outcome of a stage
 * depends on the row that the previous one left. An upgrade ends with a dark row of the new grade,
 * which later stages can light.
 */
#include "client/hallui/ranked/GradeScreen.h"

#include "base/Debug.h"
#include "client/hallui/HallParts.h"
#include "client/hallui/ranked/StarEffect.h"
#include "client/resources/ResourceLoadManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr double kStageSeconds = 1;
constexpr double kSecondsBetweenStars = 0.3;
constexpr double kSecondsUntilNewBadge = 1.08;  // after the start of the animation clip "Win_eff"
constexpr double kSecondsUntilNewCount = 0.5;   // after the start of the animation clip "ui_NumChanged"

}  // namespace

const QualifyingNewerConfig& GradeScreen::table() {
    return *ConfigManager::GetConfig<QualifyingNewerConfig>();
}

// The names of the button and the tip are parameters, because the two screens name them
// differently; the badge has the same layout in both.
void GradeScreen::UIParse(std::string_view continueButton, std::string_view tip) {
    const SceneObject& badge = PartOf(object(), "Middle/Middle");
    _upgradeObject = PartOf(badge, "upgrade");
    _lostSection = PartOf(badge, "diao_duan");
    _leagueIcon = PartOf<Sprite>(badge, "Icon");
    _leagueName = PartOf<Sprite>(badge, "danName");
    _subLeagueName = PartOf<Sprite>(badge, "danLevel");
    _starXnLabel = PartOf<Label>(badge, "xN");
    _starGrid = PartOf<Grid>(badge, "StarGrid");
    _tipLabel = PartOf<Label>(object(), tip);
    _btnContinue = PartOf(object(), continueButton);

    // Hidden and stopped here, so that the clip is first seen when PlayReduceAnimation starts it.
    _lostSection->SetActive(false);
    PartOf<ClipPlayer>(*_lostSection, ".").Stop();
    AddClick(*_btnContinue, [this](SceneObject&) { OnContiuneClick(); });
}

void GradeScreen::OnContiuneClick() {
    // Stops the animation first, so that no stage resumes while the screen is being closed.
    StopAllRoutines();
    const Ref<SceneObject> screen = object();  // a weak handle, because the callback may destroy this screen
    // Calls a copy, so that the function stays alive while it runs, even if it replaces
    // ClickOkCallBack.
    if (const auto callback = ClickOkCallBack) callback();
    OnContinued();
    if (screen) screen->Destroy();
}

// ---- badge and stars

void GradeScreen::ShowBadge(const Grade& grade, const std::string& nameSprite) {
    constexpr int kGap = 2;
    SetLeagueIcon(*_leagueIcon, grade.icon);
    ShowSprite(*_leagueName, nameSprite);
    if (grade.sub_league_icon.empty()) return;
    ShowSprite(*_subLeagueName, grade.sub_league_icon);
    const Vector3 name = _leagueName->transform().localPosition();
    // Places the second sprite to the right of the name, by half the name's width and the gap.
    // With the name at x = 10 and a width of 80, that is 10 + 40 + 2 = 52. The width is read after
    // the name sprite has been set.
    _subLeagueName->transform().set_localPosition(
        {name.x + static_cast<float>(_leagueName->width() / 2 + kGap), name.y, 0});
}

void GradeScreen::ShowRow(const Grade& grade, std::optional<uint32_t> topScore, bool allEmpty) {
    const uint32_t stars = topScore ? 1 : table().GetMaxStarNum(grade.section);
    // `allEmpty` takes precedence, even in the highest grade.
    const uint32_t lit = allEmpty ? 0 : topScore ? 1 : grade.star;
    _starXnLabel->object().SetActive(topScore.has_value());
    // The score must not be below MaxScore(), because the subtraction is unsigned. If MaxScore()
    // is 500, a score of 500 gives ×1, and 520 gives 20 / 10 + 1 = ×3.
    if (topScore) _starXnLabel->set_text(Format("×{0}", (*topScore - table().MaxScore()) / kPointsPerStar + 1));

    ClearRow();
    // Loaded on first use, because a result may show stars before this component has started.
    if (!_starObject) {
        _starObject = ResourceLoadManager::Instance().LoadPrefab(StarEffect::kTemplate, true, ResourceTag::etUIAtlas);
    }
    for (uint32_t place = 0; place < stars; ++place) {
        auto& star = CopyBelow<StarEffect>(_starObject.get(), _starGrid->object());
        // Stars are lit from the start of the row: with five places and three lit, places 0 to 2
        // are bright.
        star.ShowDefaultStatus(place < lit);
        _starGroup.emplace_back(star);
    }
    _starGrid->LayOut();
}

void GradeScreen::ClearRow() {
    // The handles go together with the objects, so that the searches below don't meet stars of the
    // old row.
    _starGroup.clear();
    CommonFunction::ClearGridChild(&_starGrid->object());
}

StarEffect* GradeScreen::FirstDarkStar() const {
    for (const auto& star : _starGroup) {
        if (star && !star->isHas) return star.get();
    }
    return nullptr;
}

StarEffect* GradeScreen::LastLitStar() const {
    // Searches from the end, because the star that was lit last is the first to be lost.
    for (auto star = _starGroup.rbegin(); star != _starGroup.rend(); ++star) {
        if (*star && (*star)->isHas) return star->get();
    }
    return nullptr;
}

Vector3 GradeScreen::GetEmpetStarPostion() const {
    const StarEffect* const star = FirstDarkStar() ? FirstDarkStar() : LastLitStar();
    return (star ? star->transform() : _starGrid->transform()).position();
}

// ---- stages of the animation

Routine GradeScreen::PlayAnimationByStep(Stage stage) {
    Debug::LogFormat("播放排位赛结算动画：step:{0}", stage);
    switch (stage) {
        case Stage::ADD_STAR:
            if (StarEffect* const star = FirstDarkStar()) star->GetNewStar();
            co_await WaitSeconds(kStageSeconds);
            break;
        case Stage::UPGRADE:
            // The old stars flash one after another before the badge changes: five stars take 5 ×
            // 0.3 = 1.5 seconds.
            for (size_t place = 0; place < _starGroup.size(); ++place) {
                _starGroup[place]->ShowUpGrade();
                co_await WaitSeconds(kSecondsBetweenStars);
            }
            co_await ShowSectionUpgrade();
            break;
        case Stage::REMOVE_STAR:
            if (StarEffect* const star = LastLitStar()) star->LostStar();
            co_await WaitSeconds(kStageSeconds);
            break;
        case Stage::REDUCE:
            // The clip plays over the old badge. Only after the wait are the badge and stars of
            // the target grade drawn.
            PlayReduceAnimation();
            co_await WaitSeconds(kStageSeconds);
            ShowTarget(false);
            co_await NextFrame();
            break;
    }
}

// Shows the new badge. At first all its stars are dark, and the next stages of the animation light them.
Routine GradeScreen::ShowSectionUpgrade() {
    ClearRow();
    SetLeagueIcon(PartOf<Sprite>(*_upgradeObject, "Win_eff/win_dun/duanwei_ui2"), targetGrade().icon);
    SetLeagueIcon(PartOf<Sprite>(*_upgradeObject, "Win_eff/win_dun/duanwei_ui1"), targetGrade().icon);
    _upgradeObject->SetActive(true);
    // The animated badge takes the place of the ordinary one, and stays when this routine ends.
    // LeaveUpgrade swaps them back.
    _leagueIcon->object().SetActive(false);
    PartOf<ClipPlayer>(*_upgradeObject, ".").PlayFromStart("Win_eff");
    const Ref<ParticleSystem> burst = PartOf<ParticleSystem>(*_upgradeObject, "xingxing_baokai");
    // Held back until the new badge appears in the clip, and started after the wait.
    burst->Stop();
    PlayHallSound("UI/getDan");

    co_await WaitSeconds(kSecondsUntilNewBadge);
    Debug::Log("段位升星后，更新段位");
    burst->Play();
    // Comes before ShowTarget, so that what the derived class changes here already counts when the
    // new row is drawn.
    OnUpgraded();
    ShowTarget(true);
}

void GradeScreen::LeaveUpgrade() {
    _upgradeObject->SetActive(false);
    _leagueIcon->object().SetActive(true);
}

void GradeScreen::PlayReduceAnimation() {
    _lostSection->SetActive(true);
    PartOf<ClipPlayer>(*_lostSection, ".").PlayFromStart("diao_duan");
    PlayHallSound("UI/lostDan");
}

Routine GradeScreen::XnStarNumChanged() {
    PartOf<ClipPlayer>(_starXnLabel->object(), ".").PlayFromStart("ui_NumChanged");
    // The number changes while the clip is playing, not after it.
    co_await WaitSeconds(kSecondsUntilNewCount);
    ShowTarget(false);
}

}  // namespace hc
