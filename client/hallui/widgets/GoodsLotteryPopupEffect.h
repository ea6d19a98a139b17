// The effects on the popup that shows a lottery's prizes: two sounds, and then lights that fly from slot to slot. A tap
// skips the rest. If the popup is closed, the sounds still play, but the flights end.
#pragma once

#include <functional>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class GoodsLotteryPopupEffect : public Component {
public:
    // The slots of the prizes. A slot without a child is ignored. A child named "s" marks a special prize. If there are
    // several prizes, the first slot is empty, and the first light starts there.
    std::vector<Ref<SceneObject>> nodes;
    // The objects that are copied for each light. The yellow one is for special prizes. Each has a TweenPosition, a
    // glow "Guangtuan" and smoke "End_yanwu". If there is only one prize, its light starts at the position of
    // `yellowEffect`.
    Ref<SceneObject> blueEffect, yellowEffect;
    float playTime = 3;    // seconds before the first light starts to fly
    float flyTime = 0.1f;  // seconds that each light flies
    // Called each time a light has landed on a prize. The argument is the number of prizes reached so far. If the
    // player skips the rest, there is only one more call, with the number of all prizes.
    std::function<void(int32_t)> OnFlyOver;

    void OnClickCallBack() { curIndexNode = validNodeCount; }

protected:
    void OnCreated() override;

private:
    static Routine Fly(Ref<GoodsLotteryPopupEffect> popup);
    SceneObject& Launch();
    void Report() const;

    int32_t validNodeCount = 0;
    int32_t curIndexNode = 0;
};

}  // namespace hc
