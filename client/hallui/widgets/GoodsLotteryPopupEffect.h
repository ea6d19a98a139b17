// The show on the popup of a lottery's prizes: two sounds, and then a light that flies from slot to slot. A tap skips the
// rest. The sounds play on when the popup is closed; the flights end with it.
#pragma once

#include <functional>
#include <vector>

#include "stage/objects/Component.h"

namespace hc {

class GoodsLotteryPopupEffect : public Component {
public:
    // A slot counts when it has a child; one named "s" is special. With several, the first slot is empty: the start.
    std::vector<Ref<SceneObject>> nodes;
    // Each with a TweenPosition, a glow "Guangtuan" and a smoke "End_yanwu". A single flight starts at the yellow one.
    Ref<SceneObject> blueEffect, yellowEffect;
    float playTime = 3;  // seconds until the first flight
    float flyTime = 0.1f;
    // After each landing, with the count of them; after a skip, once with the count of all.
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
