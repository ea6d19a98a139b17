// Moves, sizes and fades a widget along curves over seconds, and ends it when the longest has run out.
#pragma once

#include "stage/objects/Component.h"
#include "stage/play/Curve.h"

namespace hc {

class Label;
class Widget;

class UICurveAnimator : public Component {
public:
    float GetCurTime() const { return mTime; }
    void SetCurTime(float time) { mTime = time; }

    float mTotalTime = 1;  // at least
    bool mEnableTranslate = true;
    Curve mCurveX{{{0, 0}, {1, 0}}}, mCurveY = mCurveX;
    bool mEnableSize = true;
    Curve mCurveSizeX{{{0, 1}, {1, 1}}}, mCurveSizeY = mCurveSizeX;
    bool mEnableAlpha = true;
    Curve mCurveAlpha = mCurveSizeX;
    Ref<SceneObject> mRoot;  // what ends; none: its own object
    Ref<Widget> mUIWidget;   // none: the first below it
    Ref<Label> mUILabel;     // whose outline fades along; likewise

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    void Show();
    void Fade(float alpha) const;

    float mTime = 0;
};

}  // namespace hc
