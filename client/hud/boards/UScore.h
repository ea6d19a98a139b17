// A score of two digits. A new one lands in place of the old one.
#pragma once

#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class Label;
class Tween;

class UScore : public Component {
public:
    void SetScore(int32_t score);
    // The template calls it when the new one has landed.
    void OnFinish();

    std::vector<Ref<Label>> arrLab;  // the resting number, and the one that comes
    std::vector<Ref<Tween>> arrAni;  // how it comes, and how it settles

protected:
    void OnCreated() override { OnFinish(); }

private:
    int32_t m_curScore = 0;
};

}  // namespace hc
