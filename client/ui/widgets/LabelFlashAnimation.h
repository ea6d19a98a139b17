// Makes a label flash when its value has changed: it grows in another colour, and shrinks back.
#pragma once

#include <functional>

#include "base/Event.h"
#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class LabelFlashAnimation : public Component {
public:
    void SetChanged(bool isChanged) { hasChanged = isChanged; }
    // Starts a flash, if SetChanged(true) was called before. During a flash, only replaces `onFinished`.
    void Play(const Colour& colour, std::function<void()> onFinished = {});

protected:
    void OnStarted() override { CheckLabel(); }

private:
    bool CheckLabel() const;
    void TweenTo(float scale, const Colour& colour, std::function<void()> then);
    void Finish();

    std::function<void()> finishCB;
    Subscription m_arrived;
    bool hasChanged = false;
    bool isPlaying = false;
};

}  // namespace hc
