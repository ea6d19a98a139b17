// Moves, scales and fades a widget along curves over time, and then destroys it.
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

    float mTotalTime = 1;  // seconds; longer curves extend it
    bool mEnableTranslate = true;
    Curve mCurveX{{{0, 0}, {1, 0}}}, mCurveY = mCurveX;
    bool mEnableSize = true;
    Curve mCurveSizeX{{{0, 1}, {1, 1}}}, mCurveSizeY = mCurveSizeX;
    bool mEnableAlpha = true;
    Curve mCurveAlpha = mCurveSizeX;
    Ref<SceneObject> mRoot;  // destroyed at the end; nullptr: this component's object
    Ref<Widget> mUIWidget;   // the widget to fade; nullptr: the first one on this object or below
    Ref<Label> mUILabel;     // the label whose outline fades; nullptr: the first one on this object or below

protected:
    void OnStarted() override;
    void OnUpdate(const StageTime& time) override;

private:
    void Show();
    void Fade(float alpha) const;

    float mTime = 0;
};

}  // namespace hc
