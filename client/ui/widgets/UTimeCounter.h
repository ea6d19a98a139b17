// A count-down in digit sprites: minutes and seconds, and for the last ten seconds red, with hundredths.
#pragma once

#include "base/Event.h"
#include "stage/objects/Component.h"

namespace hc {

class UTimeCounter : public Component {
public:
    float time = 0;  // seconds left
    bool stop = true;
    Event<> OnTimeUp;

protected:
    void OnFixedStep(const StageTime& step) override;

private:
    void Draw() const;
};

}  // namespace hc
