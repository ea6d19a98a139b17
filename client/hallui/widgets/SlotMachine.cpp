/*
 * Simulates a reel by a single number, m_rolled, from which HeightOf() derives the position of
 * each item. OnStarted() creates and measures the items, and Begin() starts a spin. OnUpdate()
 * then advances m_rolled in each frame. End() chooses the winner and sets m_restOfWay, and
 * OnUpdate() uses up this distance exactly before Stop() reports the result.
 */
#include "client/hallui/widgets/SlotMachine.h"

#include <algorithm>
#include <cmath>

#include "base/Debug.h"
#include "client/common/CosmeticRandom.h"
#include "client/hallui/HallParts.h"
#include "stage/play/Animator.h"
#include "stage/play/Tween.h"
#include "stage/touch/BoxCollider.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Panel.h"

namespace hc {

// ---- setting up

void SlotMachine::OnCreated() {
    // The lever moves before the handler runs, so a Begin() in the handler finds the tween enabled
    // and doesn't start it again. A click alone starts no spin.
    AddClick(PartOf(object(), "Handle"), [this](SceneObject& handle) {
        OnHandleClick();
        if (onHandleClick) onHandleClick(&handle);
    });
}

void SlotMachine::OnStarted() {
    MakeItems();
    // Without items there is nothing to measure, and `initialized` stays false, so Begin() never
    // starts a spin.
    if (m_items.empty()) return;
    Measure();
    PlaceItems();
    initialized = true;
    if (autoBegin) Begin();
}

void SlotMachine::MakeItems() {
    for (int32_t index = 0; index < itemCount; ++index) {
        SceneObject& item = CopyBelow(itemPrefab.get(), PartOf(object(), "ScrollArea"));
        m_items.emplace_back(item);
        if (index == preselectedItemIndex) preselectedItem = item;
        if (onCreateItem) onCreateItem(&item, index);
    }
}

void SlotMachine::Measure() {
    scrollAreaHeight = static_cast<int>(PartOf<Panel>(object(), "ScrollArea").viewSize().y);
    // At least 1, because the height is used as a divisor below and in HeightOf().
    itemHeight = std::max(PartOf<Widget>(*m_items.front(), ".").height(), 1);
    // Rounds up and adds one item, for the moment when one is leaving while another comes in. A
    // scroll area of 300 with items of 100 gives 3 + 1 = 4, and thus a reach of 200.
    const int visibleItemCount = (scrollAreaHeight + itemHeight - 1) / itemHeight + 1;
    if (itemCount < visibleItemCount) {
        Debug::LogErrorFormat("Visible item count: {0} item count: {1} , enlarge item or shrink scroll area.",
                              visibleItemCount, itemCount);
    }
    m_reach = static_cast<float>(itemHeight * visibleItemCount / 2);
    // Places the items so that one is on the centre line.
    const int edge = scrollAreaHeight / 2, half = itemHeight / 2;
    // With the same sizes, this is (150 - 50) % 100 - 150 - 50 = -200, so the items lie at -200,
    // -100, 0 and so on.
    m_start = static_cast<float>((edge - half) % itemHeight - edge - half);
}

// ---- the reel

float SlotMachine::HeightOf(size_t item) const {
    // Wraps the height into one round that begins at -m_reach. With five items of 100, a start of
    // -200 and a reach of 200, the first item is at 250 after 50 units: -50 is below the range,
    // and std::floor adds a whole round of 500.
    const auto height = static_cast<float>(itemHeight), round = height * static_cast<float>(m_items.size());
    const float above = m_start + height * static_cast<float>(item) - m_rolled + m_reach;
    return above - round * std::floor(above / round) - m_reach;
}

void SlotMachine::PlaceItems() {
    // From this height on, an item is completely above the scroll area. Those waiting higher up
    // are deactivated.
    const float top = static_cast<float>(scrollAreaHeight + itemHeight) / 2;
    for (size_t i = 0; i < m_items.size(); ++i) {
        m_items[i]->transform.set_localPosition({0, HeightOf(i), 0});
        m_items[i]->SetActive(HeightOf(i) <= top);
    }
}

void SlotMachine::OnUpdate(const StageTime& time) {
    if (!m_isSpinning) return;
    // An item covers twice the reach in itemDuration seconds: with a reach of 200 and a duration
    // of 1, a frame of 0.02 seconds moves the reel by 8. A duration of 0 or less means one reach
    // per frame.
    float way = itemDuration > 0 ? 2 * m_reach * time.seconds() / itemDuration : m_reach;
    const bool arrives = inAligning && way >= std::abs(m_restOfWay);
    if (inAligning) {
        // The last step is just the rest of the way, so the reel can't overshoot. Before that, the
        // step takes the sign of the rest, which is negative if the reel turns back.
        way = arrives ? m_restOfWay : std::copysign(way, m_restOfWay);
        m_restOfWay -= way;
    }
    m_rolled += way;
    // Rounding removes the errors summed up over many frames, and dropping whole rounds keeps the
    // number small. Neither moves an item visibly: with five items of 100, 1300 and 300 give the
    // same picture.
    if (arrives) m_rolled = std::fmod(std::round(m_rolled), static_cast<float>(itemHeight) * m_items.size());
    PlaceItems();
    if (arrives) Stop();
}

// ---- a spin

void SlotMachine::Begin() {
    // Before the start, this only remembers the request, and OnStarted() calls Begin() again.
    // Afterwards it clears the flag.
    autoBegin = !initialized;
    if (!initialized) return;
    m_isSpinning = true;
    inAligning = false;
    if (auto* const pace = object().GetComponent<Animator>()) {
        pace->speed = CosmeticRandom::Instance().Range(minSpeed, maxSpeed);
        pace->set_enabled(true);
        pace->Play(std::string(pace->stateName()));
    }
    selectedItem = nullptr;
    // Pulls the lever if the spin was started without a click. The handle then takes no clicks
    // until Stop().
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

// Returns the preselected item, or else the one nearest to the centre line. The reel may turn back to reach that item,
// but only by half an item's height.
size_t SlotMachine::Winner() const {
    size_t nearest = 0;
    for (size_t i = 0; i < m_items.size(); ++i) {
        // The preselected item wins wherever it is. Without one, the loop compares all items, and
        // the lower index wins a tie.
        if (preselectedItem && m_items[i] == preselectedItem) return i;
        if (std::abs(HeightOf(i)) < std::abs(HeightOf(nearest))) nearest = i;
    }
    return nearest;
}

void SlotMachine::End() {
    // Once the Animator is off, it no longer changes itemDuration, so the reel aligns at its last
    // speed.
    if (auto* const pace = object().GetComponent<Animator>()) pace->set_enabled(false);
    if (!m_isSpinning) return;
    const size_t winner = Winner();
    selectedItem = m_items[winner];
    m_restOfWay = HeightOf(winner);
    // A preselected item that is too far below the centre line has to come round again. With five
    // items of 100, one at -80 gets a way of 420, while one at -30 is reached by turning back 30.
    if (m_restOfWay <= -static_cast<float>(itemHeight) / 2) {
        m_restOfWay += static_cast<float>(itemHeight) * static_cast<float>(m_items.size());
    }
    inAligning = true;
}

void SlotMachine::Stop() {
    // The state is reset before onEnd is called, so that the handler can begin the next spin.
    inAligning = m_isSpinning = false;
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
