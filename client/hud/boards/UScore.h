// A two-digit score. A new number moves in and replaces the old one.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class Label;
class Tween;

class UScore : public Component {
public:
    void SetScore(int32_t score);
    // Replaces the old number. Called by a tween in the XML template when the new number has moved in.
    void OnFinish();

    std::vector<Ref<Label>> arrLab;  // the current number, and the new one that moves in
    std::vector<Ref<Tween>> arrAni;  // the tweens that play when the score changes

protected:
    void OnCreated() override { OnFinish(); }

private:
    int32_t m_curScore = 0;
};

}  // namespace hc
