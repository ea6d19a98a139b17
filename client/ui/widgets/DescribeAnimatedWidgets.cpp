/*
 * Ties each widget class to the name by which templates and scripts know it, and lists the members
 * and functions they can reach. DescribeAnimatedWidgets() is the one entry point and runs three
 * helpers, for labels, sprites and flights. A new widget needs a line in one of them. The quoted
 * names are separate from the C++ names, so a class can be renamed here without touching the
 * templates, as long as its string stays the same.
 */
#include "client/ui/widgets/DescribeAnimatedWidgets.h"

#include "client/ui/widgets/LabelFlashAnimation.h"
#include "client/ui/widgets/Labels.h"
#include "client/ui/widgets/ParabolaAnimation.h"
#include "client/ui/widgets/SpriteParts.h"
#include "client/ui/widgets/Ticker.h"
#include "client/ui/widgets/TweenNumber.h"
#include "client/ui/widgets/UICurveAnimator.h"
#include "client/ui/widgets/UIStaminaBar.h"
#include "client/ui/widgets/UIWeekAwardPoolHide.h"
#include "client/ui/widgets/UTimeCounter.h"
#include "stage/objects/Describe.h"
#include "stage/widgets/Label.h"

namespace hc {

namespace {

void DescribeLabels() {
    ClassInfo::DescribeEnum<CountingMode>("TweenNumber.Mode");
    DescribeComponent<TweenNumber>("TweenNumber")
        .HC_MEMBERS(TweenNumber, mode, prefix, suffix, updatePerc)
        .ForScripts()
        .HC_MEMBERS(TweenNumber, onFinish)
        .HC_PROPERTIES(TweenNumber, targetValue);
    // SetText() and SetColor() are offered as functions because they do more than set a field:
    // SetText() also passes the text on to the shadow.
    DescribeComponent<MultiLabel>("MultiLabel")
        .HC_MEMBERS(MultiLabel, IsConstString)
        .HC_FUNCTIONS(MultiLabel, SetText, SetColor);
    DescribeComponent<LabelFlashAnimation>("LabelFlashAnimation");
    // Has no members to list: naming the component in a template is enough, since it translates
    // its label as soon as it is created.
    DescribeComponent<LabelReplace>("LabelReplace");
    DescribeComponent<CheckUILabelText>("CheckUILabelText")
        .HC_MEMBERS(CheckUILabelText, runGameObj)
        .HC_FUNCTIONS(CheckUILabelText, checkText);
    DescribeComponent<UTimeCounter>("UTimeCounter").HC_MEMBERS(UTimeCounter, time, stop);
    DescribeComponent<basketballLabel_sender>("basketballLabel_sender");
    DescribeComponent<basketballLabel_subItem>("basketballLabel_subItem").HC_MEMBERS(basketballLabel_subItem, _speed);
    DescribeComponent<BasketBallMatchLabel>("BasketBallMatchLabel");
}

void DescribeSprites() {
    DescribeComponent<SpriteFrameAnimation>("SpriteFrameAnimation")
        .HC_MEMBERS(SpriteFrameAnimation, deltaTime, spriteCount);
    DescribeComponent<FrameAnimation>("FrameAnimation")
        .HC_MEMBERS(FrameAnimation, spritePrefix, beginFrame, endFrame, frameRate, makePixelPerfect, loop, autoStart)
        .HC_FUNCTIONS(FrameAnimation, Play, Stop);
    DescribeComponent<ClipSprite>("ClipSprite");
    DescribeComponent<SpriteReplace>("SpriteReplace").HC_MEMBERS(SpriteReplace, saveOldSize);
    DescribeComponent<BoxHighlight>("BoxHighlight").HC_MEMBERS(BoxHighlight, interval, countExtra);
    DescribeComponent<UIStaminaBar>("UIStaminaBar");
}

void DescribeFlights() {
    using Throw = ParabolaAnimation;
    // `Throw` is just a local short form; the registered name is still "ParabolaAnimation". The
    // macros take bare identifiers, with no string beside them that could keep an old name, so the
    // spelling of Excecute and ExcecuteScale has to match the class.
    DescribeComponent<Throw>("ParabolaAnimation")
        .HC_MEMBERS(Throw, translateStart, translateDuration, factor, AutoReleaseOnEnd)
        .HC_MEMBERS(Throw, doRotation, rotateStart, rotateDuration, startRotation, endRotation)
        .HC_MEMBERS(Throw, doScale, scaleStart, scaleDuration, startScale, endScale)
        .HC_MEMBERS(Throw, TweenMax, TweenMin, NormalScaleToMaxDuration, MaxScaleToMinDuration,
                    MinScaleToNormalDuration)
        .HC_FUNCTIONS(Throw, StartAtPosition, Excecute, ExcecuteScale);
    DescribeComponent<UICurveAnimator>("UICurveAnimator")
        .HC_MEMBERS(UICurveAnimator, mTotalTime, mEnableTranslate, mCurveX, mCurveY, mEnableSize, mCurveSizeX,
                    mCurveSizeY)
        .HC_MEMBERS(UICurveAnimator, mEnableAlpha, mCurveAlpha, mRoot, mUIWidget, mUILabel);
    DescribeComponent<UIWeekAwardPoolHide>("UIWeekAwardPoolHide");
}

}  // namespace

void DescribeAnimatedWidgets() {
    DescribeLabels();
    DescribeSprites();
    DescribeFlights();
}

}  // namespace hc
