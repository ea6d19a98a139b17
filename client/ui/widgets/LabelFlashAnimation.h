// Lets a label whose value has changed swell in another colour, and shrink back.
#pragma once

#include <functional>

#include "base/Event.h"
#include "stage/maths/Colour.h"
#include "stage/objects/Component.h"

namespace hc {

class LabelFlashAnimation : public Component {
public:
    void SetChanged(bool isChanged) { hasChanged = isChanged; }
    // Only after a change. During a flash it replaces no more than who is told of its end.
    void Play(const Colour& colour, std::function<void()> onFinished = {});

protected:
    void OnStarted() override { HasLabel(); }

private:
    bool HasLabel() const;
    void TweenTo(float scale, const Colour& colour, std::function<void()> then);
    void Finish();

    std::function<void()> finishCB;
    Subscription m_arrived;
    bool hasChanged = false;
    bool isPlaying = false;
};

}  // namespace hc
