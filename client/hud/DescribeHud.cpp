/*
 * Registers the classes of the HUD under their names, together with selected fields and functions.
 * DescribeHud() is the entry point: it defines a tag, calls one function for each group of
 * classes, and finally has the preview described too. The descriptions are built by chained calls,
 * and no component is created here.
 */
#include "client/hud/DescribeHud.h"

#include "client/hud/boards/Indicators.h"
#include "client/hud/boards/MvpBadge.h"
#include "client/hud/boards/ScoreBoard.h"
#include "client/hud/boards/ScoreBoard_new.h"
#include "client/hud/boards/TimerBoard.h"
#include "client/hud/boards/UIAppointment.h"
#include "client/hud/boards/UIMatch.h"
#include "client/hud/boards/UIMatchBlockStorm.h"
#include "client/hud/boards/UIMatchMessageBlob.h"
#include "client/hud/boards/UIMatchReboundStorm.h"
#include "client/hud/boards/UScore.h"
#include "client/hud/boards/UTimeCounter24.h"
#include "client/hud/input/SpeedUpButton.h"
#include "client/hud/input/UController.h"
#include "client/hud/input/UIJoystick.h"
#include "client/hud/loading/ChallengeLoadingItem.h"
#include "client/hud/loading/UIMatchLoading.h"
#include "client/hud/numbers/UIMatchNumber.h"
#include "client/hud/numbers/UIPopupElement.h"
#include "client/hud/states/MatchVerdict.h"
#include "client/hud/states/UIMatchRule.h"
#include "client/hud/tips/MatchAchievementConfig.h"
#include "client/hud/tips/MatchAchievementItem.h"
#include "client/hud/tips/UITracePlayer.h"
#include "client/views/preview/DescribePreview.h"
#include "stage/objects/Describe.h"
#include "stage/play/Tween.h"
#include "stage/render/Assets.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

// Each call in a chain extends the description of the same class, so the long list of the joystick
// can be split over several HC_MEMBERS. The identifiers must match the class exactly, including
// unusual spellings such as doubleTabMethodeName.
void DescribeControls() {
    DescribeComponent<UController>("UController").HC_MEMBERS(UController, joystick, btns);
    DescribeComponent<UIJoystick>("UIJoystick")
        .HC_MEMBERS(UIJoystick, target, scale, radius, deadZone, normalize, centerOnPress, range, widgetsToCenter)
        .HC_MEMBERS(UIJoystick, circleSpeedUp, colSpeedHighlight, colWhite)
        .HC_MEMBERS(UIJoystick, doubleTapTimeWindow, doubleTapMessageTarget, doubleTabMethodeName);
    DescribeComponent<SpeedUpButton>("SpeedUpButton").HC_MEMBERS(SpeedUpButton, speedLevels);
}

// The template argument selects the type, and the string gives its name. The compiler doesn't
// compare the two, so they have to be kept in step by hand. A class without HC_MEMBERS is
// registered with its name alone, as are the HUDs of the two storm modes. Member functions such as
// OnFinish and CloseDlg are listed through HC_FUNCTIONS, apart from the fields.
void DescribeBoards() {
    DescribeComponent<UIMatch>("UIMatch").HC_MEMBERS(UIMatch, voiceBar);
    DescribeComponent<UIMatchBlockStorm>("UIMatchBlockStorm");
    DescribeComponent<UIMatchReboundStorm>("UIMatchReboundStorm");
    DescribeComponent<UIMatchMessageBlob>("UIMatchMessageBlob").HC_MEMBERS(UIMatchMessageBlob, m_dispearTime);
    DescribeComponent<MvpBadge>("MvpBadge");
    DescribeComponent<TimerBoard>("TimerBoard");
    DescribeComponent<UTimeCounter24>("UTimeCounter24");
    DescribeComponent<ScoreBoard_new>("ScoreBoard_new");
    DescribeComponent<UScore>("UScore").HC_MEMBERS(UScore, arrLab, arrAni).HC_FUNCTIONS(UScore, OnFinish);
    DescribeComponent<ScoreBoard>("ScoreBoard")
        .HC_MEMBERS(ScoreBoard, spritePrefix, winScore, curScore, digitCount, isLeft, bgVisible, gap);
    DescribeComponent<ButtonWifi>("ButtonWifi");
    DescribeComponent<ButtonBattery>("ButtonBattery");
    DescribeComponent<UIAppointment>("UIAppointment").HC_FUNCTIONS(UIAppointment, CloseDlg);
}

void DescribeScreensOfMatch() {
    DescribeComponent<UIMatchLoading>("UIMatchLoading").HC_MEMBERS(UIMatchLoading, wait_character_load, wait_ui_load);
    DescribeComponent<ChallengeLoadingItem>("ChallengeLoadingItem");
    DescribeComponent<UIMatchRule>("UIMatchRule");
    DescribeComponent<MatchVerdict>("MatchVerdict");
    DescribeComponent<MatchAchievementItem>("MatchAchievementItem");
    // The achievement and its configuration are described through ClassInfo directly, not as
    // components. The configuration also names its base class, ConfigBase.
    ClassInfo::Describe<MatchAchievement>("MatchAchievement")
        .HC_MEMBERS(MatchAchievement, type, level, value, title, intro);
    ClassInfo::Describe<MatchAchievementConfig, ConfigBase>("MatchAchievementConfig")
        .Function<&MatchAchievementConfig::GetMatchAchievement>("GetMatchAchievement", {"type", "value"});
    DescribeComponent<UITracePlayer>("UITracePlayer");
}

// The members of UIMatchNumber differ in the case of their prefixes, m_Spring and m_spring, and
// C++ treats these as different names.
void DescribeNumbers() {
    DescribeComponent<UINumber>("UINumber")
        .HC_MEMBERS(UINumber, m_value, m_alignMode, m_atlas, m_fIntervalAdjust, m_depth, m_depthSectionCount);
    DescribeComponent<UIPopup_Miss>("UIPopup_Miss");
    DescribeComponent<UIMatchNumber>("UIMatchNumber")
        .HC_MEMBERS(UIMatchNumber, m_SpringNumberIntervalAdjustment, m_SpringNumberPosOffset, m_SpringNumberSize)
        .HC_MEMBERS(UIMatchNumber, m_SpringNumberWorldSpawnOffset, m_SpringRamdonSpawnRange, m_pfNumAtlas, m_resNumber)
        .HC_MEMBERS(UIMatchNumber, m_springEffectorOffsetX, m_springEffectorOffsetY, m_springEffectorScale)
        .HC_MEMBERS(UIMatchNumber, m_springEffectorRed, m_springEffectorGreen, m_springEffectorBlue,
                    m_springEffectorAlpha);
}

}  // namespace

// The functions above are local to this file, so a new group of classes is registered only if it
// is called from here.
void DescribeHud() {
    Tag::Define("Number");
    DescribeControls();
    DescribeBoards();
    DescribeScreensOfMatch();
    DescribeNumbers();
    DescribePreview();
}

}  // namespace hc
