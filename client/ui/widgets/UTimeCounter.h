// A countdown made of digit sprites. It shows minutes and seconds. In the last ten seconds it is red, and shows
// seconds and hundredths.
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
