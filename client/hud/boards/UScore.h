// A score of two digits. A new one rolls in and pushes the old one out.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class Label;
class Tween;

class UScore : public Component {
public:
    void SetScore(int32_t score);
    // The template calls it when the roll is over.
    void OnFinish();

    std::vector<Ref<Label>> arrLab;  // the resting number, and the one that comes
    std::vector<Ref<Tween>> arrAni;  // the first is the roll

protected:
    void OnCreated() override { OnFinish(); }

private:
    int32_t m_curScore = 0;
};

}  // namespace hc
