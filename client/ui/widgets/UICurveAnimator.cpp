/*
 * Samples all enabled curves at one shared time and writes the results to the transform, the
 * widget and the label. The start fixes the total time and finds the targets, and each update then
 * advances the time until the object is destroyed.
 */
#include "client/ui/widgets/UICurveAnimator.h"

#include "stage/objects/SceneObject.h"
#include "stage/widgets/Label.h"

namespace hc {

void UICurveAnimator::OnStarted() {
    // Only enabled curves count, so a long curve that is switched off doesn't delay the end.
    if (mEnableTranslate) mTotalTime = std::max({mTotalTime, mCurveX.length(), mCurveY.length()});
    if (mEnableSize) mTotalTime = std::max({mTotalTime, mCurveSizeX.length(), mCurveSizeY.length()});
    if (mEnableAlpha) mTotalTime = std::max(mTotalTime, mCurveAlpha.length());
    if (!mUIWidget) mUIWidget = object().GetComponentBelow<Widget>();
    if (!mUILabel) mUILabel = object().GetComponentBelow<Label>();
    // Applies the starting values now, without waiting for the first update.
    Show();
}

void UICurveAnimator::OnUpdate(const StageTime& time) {
    mTime += time.seconds();
    if (mTime > mTotalTime) return (mRoot ? *mRoot : object()).Destroy();
    Show();
}

void UICurveAnimator::Show() {
    if (mEnableTranslate) transform().set_localPosition({mCurveX.At(mTime), mCurveY.At(mTime), 0});
    if (mEnableSize) transform().set_localScale({mCurveSizeX.At(mTime), mCurveSizeY.At(mTime), 1});
    if (mEnableAlpha) Fade(mCurveAlpha.At(mTime));
}

void UICurveAnimator::Fade(float alpha) const {
    if (mUIWidget) mUIWidget->set_alpha(alpha);
    if (!mUILabel) return;
    // Changes only the alpha, so the outline keeps its own colour.
    Colour outline = mUILabel->effectColour();
    outline.a = alpha;
    mUILabel->set_effectColour(outline);
}

}  // namespace hc
