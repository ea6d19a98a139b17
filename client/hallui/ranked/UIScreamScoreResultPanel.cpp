/*
 * Lists the scream points of a match and plays the effects around the dial. CreateItem() gets the
 * points through ParseData() and builds the lines, which PlayAchivementListAnimation() slides in
 * one after the other and SkipAnimationShow() shows at once. The dial belongs to
 * UIScreamScorePanel, to which its calls are passed on. GenerateStarAnimtion() leaves the star's
 * trail running and MoveStarAnimtion() stops it, so they belong together in this order.
 */
#include "client/hallui/ranked/UIScreamScoreResultPanel.h"

#include "client/account/MainPlayer.h"
#include "client/common/Texts.h"
#include "client/hallui/HallParts.h"
#include "client/hallui/ranked/UIScreamScorePanel.h"
#include "client/resources/ResourceLoadManager.h"
#include "schema/msg/MatchResults.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/play/Tweens.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

using Points = msg::ScreamScoreInfo;
using enum AchiveType;

// The achievements, in the order in which the list shows them.
constexpr std::pair<AchiveType, uint32_t Points::*> kAchievements[] = {
    {MVP, &Points::mvp},
    {SCORE_KING, &Points::score_king},
    {BLOCK_KING, &Points::block_king},
    {STEAL_KING, &Points::steal_king},
    {ASSIST_KING, &Points::assist_king},
    {REBOUND_KING, &Points::rebound_king},
    {TWO_WIN, &Points::two_win},
    {THREE_WIN, &Points::three_win},
    {FOUR_WIN, &Points::four_win},
    {FIVE_WIN_UP, &Points::five_win_up},
    {TWO_GRADE, &Points::two_grade},
    {THREE_GRADE_UP, &Points::three_grade_up},
    {NOT_PASSIVE, &Points::not_passive},
    {OPEN_PASS, &Points::open_pass},
    {PICK_AND_ROLL, &Points::pick_and_role},
    {CRITICAL_SHOOT, &Points::kill_goal},
};

// Each line beyond these pushes the total down by kLineHeight: with 8 lines, 3 * 25 = 75.
constexpr size_t kLinesAboveTotal = 5;
constexpr float kLineHeight = 25;

}  // namespace

// ---- a line of the list

void ScreamScoreAchiveItem::SetNum(uint32_t points) {
    PartOf<Label>(object(), "Num").set_text(Format("+{0}", points));
}

void ScreamScoreAchiveItem::SetScoreLabel(const std::string& text) {
    PartOf<Label>(object(), ".").set_text(text);
}

void ScreamScoreAchiveItem::SetAlpha(float alpha) {
    TweenAlpha::Set(object(), alpha);
}

void ScreamScoreAchiveItem::Play() {
    PlayHallSound("UI/screamTip");
    const float y = transform().localPosition().y;
    // Goes back to the left end of the slide, but keeps the height that the grid gave to the line.
    transform().set_localPosition({0, y, 0});
    SetAlpha(0);
    // The durations come from the tweens on the line's own object, so they can be tuned there
    // without changing this code.
    TweenPosition::Begin(object(), PartOf<TweenPosition>(object(), ".").duration, {kSlide, y, 0});
    TweenAlpha::Begin(object(), PartOf<TweenAlpha>(object(), ".").duration, 1);
}

// ---- the list

void UIScreamScoreResultPanel::OnCreated() {
    _totalNode = PartOf(object(), "Text0");
    _totalNode->SetActive(false);
    _screamPanel = object().GetComponentBelow<UIScreamScorePanel>();
    _screamGrid = PartOf<Grid>(object(), "Grid");
    // Both ways of showing the list place the grid relative to this position, so it must be read
    // before either of them moves the grid.
    _grideDefaultPostion = _screamGrid->transform().localPosition();

    // Stops each effect as it is looked up, so that none plays before its animation asks for it.
    const auto stopped = [this](std::string_view path) -> ParticleSystem& {
        auto& effect = PartOf<ParticleSystem>(object(), path);
        effect.Stop();
        return effect;
    };
    _explosionEffect = stopped("Node/EffectNode/Jianjiao_Shengji/Jianjiao_Left");
    _starMoveEffect = stopped("Node/EffectNode/Jianjiao_Shengji/Center_Trail");
    _danProtectFlashEffect = stopped("Node/EffectProtect/Duanwei_baohu/Left");
    _danProtectExposionEffect = stopped("Node/EffectProtect/Duanwei_baohu/Right");
}

void UIScreamScoreResultPanel::ParseData() {
    const auto& record = MainPlayer::Instance().QualifyingNewerScreamInfo;
    // Without a record, the total and the list keep their previous values.
    if (!record) return;
    totalScore = 0;
    achiveList.clear();
    for (const auto& [type, field] : kAchievements) {
        const uint32_t points = (*record).*field;
        totalScore += points;
        // Achievements without points get no line. With 10 points for MVP and 5 for TWO_WIN, the
        // list has two lines and the total is 15.
        if (points != 0) achiveList.emplace_back(type, points);
    }
}

UIScreamScoreResultPanel::Lines UIScreamScoreResultPanel::CreateItem() {
    ParseData();
    PartOf<Label>(*_totalNode, "Num").set_text(Format("+{0}", totalScore));
    const SceneObject* const original = ResourceLoadManager::Instance().LoadPrefab("Prefab/GUI/ScreamScoreAchiveItem");
    Lines lines;
    for (const auto& [type, points] : achiveList) {
        auto& line = CopyBelow<ScreamScoreAchiveItem>(original, _screamGrid->object());
        line.SetScoreLabel(CommonFunction::GetConstString(Format("STR_AT_{0}", type)));
        line.SetNum(points);
        lines.emplace_back(line);
    }
    if (lines.size() > kLinesAboveTotal) {
        const Vector3 down = {0, -kLineHeight * static_cast<float>(lines.size() - kLinesAboveTotal), 0};
        _totalNode->transform.set_localPosition(_totalNode->transform.localPosition() + down);
    }
    // Runs after all lines are added, because Play() later relies on their final heights.
    _screamGrid->LayOut();
    return lines;
}

// Moves the grid to the left by kSlide, because each line then slides to the right by that distance.
Routine UIScreamScoreResultPanel::PlayAchivementListAnimation() {
    while (!object().activeInHierarchy()) co_await NextFrame();
    Lines lines = CreateItem();
    _screamGrid->transform().set_localPosition(_grideDefaultPostion - Vector3{ScreamScoreAchiveItem::kSlide, 0, 0});
    // The lines are moved into the coroutine's parameter, which lives as long as the coroutine
    // itself.
    const RoutineHandle show = StartRoutine(_ShowAchiveAnimtion(std::move(lines)));
    while (!show.done()) co_await NextFrame();
}

Routine UIScreamScoreResultPanel::_ShowAchiveAnimtion(Lines lines) {
    for (const auto& line : lines) {
        line->Play();
        // Delays the next line, not the end of this one's slide. Five lines take about 1.5 seconds
        // to start.
        co_await WaitSeconds(0.3);
    }
    co_await NextFrame();
}

void UIScreamScoreResultPanel::SkipAnimationShow() {
    // Must come before the grid is cleared, or a running list animation would go on with lines
    // that are being removed.
    StopAllRoutines();
    CommonFunction::ClearGridChild(&_screamGrid->object());
    // New lines are invisible until their alpha is set, and Play() doesn't run here.
    for (const auto& line : CreateItem()) line->SetAlpha(1);
    // These lines don't slide, so the grid needs its original place and not the one shifted by
    // kSlide.
    _screamGrid->transform().set_localPosition(_grideDefaultPostion);
    _screamPanel->SkipAnimationShow();
}

// ---- the dial and its effects

void UIScreamScoreResultPanel::RefreshScreamPanel() {
    _screamPanel->Refresh();
}

Routine UIScreamScoreResultPanel::PlayScoreProcessAnimation(bool isProtectMode) {
    // The sound plays even if the score is unchanged and the dial stays still.
    PlayHallSound("UI/screamProgress");
    co_await _screamPanel->PlayScoreProcessAnimation(isProtectMode);
}

Routine UIScreamScoreResultPanel::GenerateStarAnimtion() {
    PlayHallSound("UI/screamGenStar");
    _explosionEffect->Play();
    co_await WaitSeconds(0.3);
    // Redraws the dial in the middle of the explosion, so that the effect accompanies the change.
    RefreshScreamPanel();
    co_await WaitSeconds(0.3);
    _starMoveEffect->Play();
    _explosionEffect->Stop();
}

Routine UIScreamScoreResultPanel::MoveStarAnimtion(Vector3 target) {
    constexpr float kSeconds = 0.5f;
    PlayHallSound("UI/screamMoveStar");
    TweenPosition::Begin(_starMoveEffect->object(), kSeconds, _starMoveEffect->transform().ToLocal(target));
    // Waits as long as the tween runs, so that the trail stops when the star arrives.
    co_await WaitSeconds(kSeconds);
    _starMoveEffect->Stop();
}

Routine UIScreamScoreResultPanel::PlayProtecdAnimation() {
    PlayHallSound("UI/screamProtect");
    _danProtectFlashEffect->Play();
    co_await WaitSeconds(0.4);
    RefreshScreamPanel();
    _danProtectExposionEffect->Play();
    // The flash runs for 1.2 seconds in all, and the explosion for the last 0.8 of them.
    co_await WaitSeconds(0.8);
    _danProtectFlashEffect->Stop();
    _danProtectExposionEffect->Stop();
}

}  // namespace hc
