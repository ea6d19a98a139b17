/*
 * Runs the effects as routines on the Scheduler. OnCreated() counts the prizes and starts two
 * sounds and Fly(), which launches one light after another and reports each landing. The tap
 * handler and Fly() share curIndexNode: a tap sets it to validNodeCount, and Fly() notices this
 * after its current wait. As the popup can vanish during a wait or a callback, Fly() checks its
 * reference again after each.
 */
#include "client/hallui/widgets/GoodsLotteryPopupEffect.h"

#include <algorithm>

#include "client/common/Scheduler.h"
#include "client/hallui/HallParts.h"
#include "stage/play/Tweens.h"

namespace hc {

namespace {

constexpr double kSecondsBetweenLights = 0.2;

Routine PlayLater(const char* sound, double seconds) {
    co_await WaitSeconds(seconds);
    PlayHallSound(sound);
}

void ShowLanded(const SceneObject& light, bool hasLanded) {
    PartOf(light, "Guangtuan").SetActive(!hasLanded);
    PartOf(light, "End_yanwu").SetActive(hasLanded);
}

}  // namespace

void GoodsLotteryPopupEffect::OnCreated() {
    blueEffect->SetActive(false);
    yellowEffect->SetActive(false);
    validNodeCount = static_cast<int32_t>(
        std::ranges::count_if(nodes, [](const auto& slot) { return slot && slot->childCount() > 0; }));
    if (validNodeCount > 0) {
        Scheduler& scheduler = Scheduler::Instance();
        scheduler.StartRoutine(PlayLater("Misc/3point_01", 1));
        scheduler.StartRoutine(PlayLater("Misc/net_01", 2));
        scheduler.StartRoutine(Fly(this));
    }
    AddClick(object(), [this](SceneObject&) { OnClickCallBack(); });
}

Routine GoodsLotteryPopupEffect::Fly(Ref<GoodsLotteryPopupEffect> popup) {
    co_await WaitSeconds(popup->playTime);
    while (popup) {
        // True only after a tap, since the last landing already ends the routine further down.
        // With four prizes and a tap before the first light, this reports 4 and no light flies.
        if (popup->curIndexNode == popup->validNodeCount) co_return popup->Report();
        ++popup->curIndexNode;
        const Ref<SceneObject> light = popup->Launch();
        co_await WaitSeconds(popup->flyTime);
        if (!popup) co_return;
        if (light) ShowLanded(*light, true);
        popup->Report();
        if (!popup || popup->curIndexNode == popup->validNodeCount) co_return;
        co_await WaitSeconds(kSecondsBetweenLights);
    }
}

SceneObject& GoodsLotteryPopupEffect::Launch() {
    const bool isSingle = validNodeCount == 1;
    // Counts from 1, because Fly() has already advanced curIndexNode. With three prizes, the
    // lights go from nodes[0] to nodes[1], then on to nodes[2] and nodes[3].
    const auto place = static_cast<size_t>(curIndexNode);
    SceneObject& slot = *nodes.at(isSingle ? 0 : place);
    const bool isSpecial = slot.childCount() > 0 && slot.children().front()->name == "s";

    SceneObject& light = CopyBelow((isSpecial ? yellowEffect : blueEffect).get(), slot);
    light.transform.set_position((isSingle ? yellowEffect : nodes[place - 1])->transform.position());
    TweenPosition::Begin(light, flyTime, {});
    light.SetActive(true);
    ShowLanded(light, false);
    return light;
}

void GoodsLotteryPopupEffect::Report() const {
    // The copy keeps the function alive while it runs, even if it closes the popup and so destroys
    // OnFlyOver.
    if (const auto report = OnFlyOver) report(curIndexNode);
}

}  // namespace hc
