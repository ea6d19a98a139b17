#include "client/hallui/widgets/SlotMachine.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Debug.h"
#include "client/common/Chance.h"
#include "client/hallui/HallParts.h"
#include "stage/play/Animator.h"
#include "stage/play/Tweens.h"
#include "stage/touch/BoxCollider.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

namespace {

float HeightOf(const Component& item) {
    return item.transform().localPosition().y;
}

}  // namespace

// ---- setting up

void SlotMachine::OnCreated() {
    AddClick(PartOf(object(), "Handle"), [this](SceneObject& handle) {
        OnHandleClick();
        if (onHandleClick) onHandleClick(&handle);
    });
}

void SlotMachine::OnStarted() {
    MakeItems();
    if (tweeners.empty()) return;
    MakeTweens();
    FillReel();
    initialized = true;
    if (autoBegin) Begin();
}

void SlotMachine::MakeItems() {
    for (int32_t index = 0; index < itemCount; ++index) {
        SceneObject& item = CopyBelow(itemPrefab.get(), PartOf(object(), "ScrollArea"));
        item.SetActive(false);
        tweeners.emplace_back(item.AddComponent<TweenPosition>());
        invisibleQ.push_back(tweeners.back());
        if (index == preselectedItemIndex) preselectedItem = item;
        if (onCreateItem) onCreateItem(&item, index);
    }
}

void SlotMachine::MakeTweens() {
    scrollAreaHeight = static_cast<int>(PartOf<Panel>(object(), "ScrollArea").viewSize().y);
    itemHeight = std::max(PartOf<Widget>(tweeners.front()->object(), ".").height(), 1);
    const int visibleItemCount = (scrollAreaHeight + itemHeight - 1) / itemHeight + 1;
    if (itemCount < visibleItemCount) {
        Debug::LogErrorFormat("Visible item count: {0} item count: {1} , enlarge item or shrink scroll area.",
                              visibleItemCount, itemCount);
    }
    m_reach = static_cast<float>(itemHeight * visibleItemCount / 2);
    for (const auto& tween : tweeners) {
        tween->set_enabled(false);
        tween->from = {0, m_reach, 0};
        tween->to = {0, -m_reach, 0};
        tween->duration = itemDuration;
        m_arrivals.push_back(tween->onFinished.Add([this, tween] { Park(*tween); }));
    }
}

// One stands on the centre line, and the column reaches beyond both edges.
void SlotMachine::FillReel() {
    const int edge = scrollAreaHeight / 2, half = itemHeight / 2;
    for (int y = (edge - half) % itemHeight - edge - half; Append(static_cast<float>(y)); y += itemHeight) {
        if (y + half >= edge) break;
    }
}

// ---- the reel

TweenPosition* SlotMachine::Append(float y) {
    if (invisibleQ.empty()) return nullptr;
    TweenPosition& item = *visibleQ.emplace_back(invisibleQ.front());
    invisibleQ.pop_front();
    item.object().SetActive(true);
    if (m_isSpinning) item.PlayForward();
    PlaceAt(item, y);
    return &item;
}

void SlotMachine::PlaceAt(TweenPosition& item, float y) const {
    item.set_progress((m_reach - y) / (2 * m_reach));
    item.transform().set_localPosition({0, y, 0});
}

// While the reel runs back, it is the top that leaves.
void SlotMachine::Park(const TweenPosition& finished) {
    if (visibleQ.empty() || !finished.isForward()) return;
    if (visibleQ.front().get() != &finished) Debug::LogError("It's impossible.");
    TweenPosition& item = *invisibleQ.emplace_back(visibleQ.front());
    visibleQ.pop_front();
    item.set_enabled(false);
    item.object().SetActive(false);
}

void SlotMachine::OnUpdate(const StageTime& time) {
    for (const auto& tween : tweeners) tween->duration = itemDuration;
}

void SlotMachine::OnLateUpdate(const StageTime& time) {
    // When all have moved, so that the newcomer joins without a gap.
    const auto fullyIn = static_cast<float>(scrollAreaHeight / 2 - itemHeight / 2);
    if (!visibleQ.empty() && HeightOf(*visibleQ.back()) <= fullyIn) {
        Append(HeightOf(*visibleQ.back()) + static_cast<float>(itemHeight));
    }
    if (inAligning && selectedItem && selectedItem->activeSelf()) Align();
}

// ---- a spin

void SlotMachine::Begin() {
    autoBegin = !initialized;
    if (!initialized) return;
    m_isSpinning = true;
    inAligning = false;
    for (const auto& item : visibleQ) item->PlayForward();
    if (auto* const pace = object().GetComponent<Animator>()) {
        pace->speed = Chance::Instance().Range(minSpeed, maxSpeed);
        pace->set_enabled(true);
        pace->Play(std::string(pace->stateName()));
    }
    selectedItem = nullptr;
    if (!PartOf<Tween>(object(), "Handle").enabled()) OnHandleClick();
    SetHandleEnabled(false);
}

void SlotMachine::OnHandleClick() {
    Tween& lever = PartOf<Tween>(object(), "Handle");
    lever.PlayForward();
    lever.ResetToBeginning();
}

void SlotMachine::SetHandleEnabled(bool isEnabled) const {
    PartOf<BoxCollider>(object(), "Handle").set_enabled(isEnabled);
}

void SlotMachine::End() {
    if (auto* const pace = object().GetComponent<Animator>()) pace->set_enabled(false);
    if (visibleQ.empty()) return;
    const auto distance = [](const auto& item) { return std::abs(HeightOf(*item)); };
    selectedItem =
        preselectedItem ? preselectedItem.get() : &(*std::ranges::min_element(visibleQ, {}, distance))->object();

    const float y = selectedItem->transform.localPosition().y;
    if (selectedItem->activeSelf() && y < 0 && y > -static_cast<float>(itemHeight) / 2) {
        for (const auto& item : visibleQ) item->PlayReverse();
    }
    inAligning = true;
}

// It ends as the winner has just crossed the centre line.
void SlotMachine::Align() {
    const float y = selectedItem->transform.localPosition().y;
    const float beyond = visibleQ.front()->isForward() ? -y : y;
    if (beyond < 0 || beyond >= static_cast<float>(itemHeight) / 2) return;
    inAligning = m_isSpinning = false;
    for (const auto& item : visibleQ) {
        item->set_enabled(false);
        PlaceAt(*item, HeightOf(*item) - y);
    }
    SetHandleEnabled(true);
    if (onEnd) onEnd(selectedItem.get());
}

void SlotMachine::OnCreateItem(SceneObject* item, int32_t index) {
    if (item) PartOf<Label>(*item, "Name").set_text(Format("Item{0}", index));
}

void SlotMachine::OnEnd(SceneObject* item) {
    if (item) Debug::LogFormat("Selected item: {0}", PartOf<Label>(*item, "Name").text());
}

}  // namespace hc
