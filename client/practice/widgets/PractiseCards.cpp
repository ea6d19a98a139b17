/*
 * Fills two kinds of cards from a practice's table row and passes clicks on to handlers. Setting a
 * row stores it in the base class, which calls the card's ShowRow() for the texts and awards.
 * Completion isn't kept in a field: both cards read it back from whether a scene object is active.
 * The handlers are looked up at the moment of a click, so they may be set after the card is
 * created.
 */
#include "client/practice/widgets/PractiseCards.h"

#include "base/Text.h"
#include "client/common/GlobalConst.h"
#include "client/common/Texts.h"
#include "client/halltables/PractiseConfig.h"
#include "client/script/LuaComponent.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/Screens.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/SceneObject.h"
#include "stage/touch/EventListener.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;

constexpr const char* kItemAwards = "Widget/BonusGrid";
constexpr const char* kResultAwards = "Window/Bonus/Grid";
constexpr int kResultAwardDepth = 10;

// Returns the first part of a sprite's name. PractiseItem adds "_edged" or "_gray" to it, so gold
// becomes "gold_edged".
std::string IconOf(uint32_t goods) {
    const GlobalConst& ids = GlobalConst::Instance();
    return goods == ids.DIAMOND_ID ? "diamond" : goods == ids.GOLD_ID ? "gold" : goods == ids.TEAM_EXP_ID ? "exp" : "";
}

void SetDepth(const SceneObject& cell, int depth) {
    if (auto* const icon = cell.GetComponentBelow<Sprite>(Inactive::Include)) icon->set_depth(depth);
    if (auto* const amount = cell.GetComponentBelow<Label>(Inactive::Include)) amount->set_depth(depth);
}

}  // namespace

uint32_t PractiseCard::practise_id() const {
    return _practise ? _practise->ID : 0;
}

void PractiseCard::set_practise_id(uint32_t id) {
    set_practise(ConfigManager::GetConfig<PractiseConfig>()->GetConfig(id));
}

void PractiseCard::set_practise(const PractiseData* row) {
    _practise = row;
    // A null row is stored, but the card goes on showing the texts of the row before.
    if (row) ShowRow(*row);
}

// ---- the cell in the list of drills

void PractiseItem::OnCreated() {
    // A tap on the cell itself and one on its OK button do the same.
    for (const char* part : {"Widget", "Widget/OK"}) {
        m_clicks.push_back(EventListener::Get(PartOf(object(), part)).onClick.Add([this](SceneObject&) {
            if (onEnter) onEnter(this);
        }));
    }
}

void PractiseItem::ShowRow(const PractiseData& row) {
    PartOf<Label>(object(), "Widget/Title").set_text(GetConstString(row.title));
    PartOf<Label>(object(), "Widget/Intro").set_text(GetConstString(row.intro));
    SetAwards(row.awards);
}

void PractiseItem::SetAwards(const Amounts& awards) {
    Grid& grid = PartOf<Grid>(object(), kItemAwards);
    CommonFunction::ClearGridChild(&grid.object());
    for (const auto& [goods, amount] : awards) {
        const SceneObject* const cell = UIManager::Current()->CreateUI("NumericBonusItem", &grid.object());
        if (!cell) continue;
        // The suffix fits the state at this moment; set_completed() exchanges it later on the
        // existing cells.
        cell->GetComponentBelow<Sprite>(Inactive::Include)
            ->set_spriteName(IconOf(goods) + (completed() ? "_gray" : "_edged"));
        cell->GetComponentBelow<Label>(Inactive::Include)->set_text(Format("+{0}", amount));
        // One below the mark's depth, so that the mark of a completed drill is drawn over the
        // awards.
        SetDepth(*cell, PartOf<Widget>(object(), "Widget/Mark").depth() - 1);
    }
    grid.LayOut();
}

bool PractiseItem::completed() const {
    return PartOf(object(), "Widget/Mark").activeSelf();
}

// Switches the mark and renames the icons of cells that exist already, e.g. "gold_edged" to
// "gold_gray" and back. Repeating a call with the same value changes nothing.
void PractiseItem::set_completed(bool isCompleted) {
    PartOf(object(), "Widget/Mark").SetActive(isCompleted);
    for (const SceneObject* cell : PartOf(object(), kItemAwards).children()) {
        Sprite& icon = *cell->GetComponentBelow<Sprite>(Inactive::Include);
        icon.set_spriteName(isCompleted ? ReplaceAll(icon.spriteName(), "edged", "gray")
                                        : ReplaceAll(icon.spriteName(), "gray", "edged"));
    }
}

// ---- the window with the result

void PractiseResult::OnCreated() {
    // Stays hidden until set_states() receives at least one state.
    PartOf(object(), "Window/Signals").SetActive(false);
    // Takes a pointer to the member, not a copy of the handler, which may still be empty here.
    const auto answer = [this](const char* part, OnClick PractiseResult::*handler) {
        m_clicks.push_back(EventListener::Get(PartOf(object(), part)).onClick.Add([this, handler](SceneObject& button) {
            if (this->*handler) (this->*handler)(&button);
        }));
    };
    answer("Window/OK", &PractiseResult::onOK);
    answer("Window/Restart", &PractiseResult::onRestart);
    answer("Window/PopupFrame/TitleBar/Close", &PractiseResult::onClose);
}

void PractiseResult::ShowRow(const PractiseData& row) {
    PartOf<Label>(object(), "Window/Title").set_text(GetConstString(row.title));
    // Fills only an empty grid, so awards that were set before the row are kept.
    if (PartOf(object(), kResultAwards).childCount() == 0) SetAwards(row.awards);
}

void PractiseResult::SetAwards(const Amounts& awards) {
    Grid& grid = PartOf<Grid>(object(), kResultAwards);
    CommonFunction::ClearGridChild(&grid.object());
    // An exception or a cell that can't be created ends the loop, but the grid is still laid out
    // with the cells made so far.
    CatchAndLog([&] {
        for (const auto& [goods, amount] : awards) {
            const SceneObject* const cell =
                UIManager::Current()->CreateUI("Prefab/GUI/GoodsIconConsume", &grid.object());
            if (!cell) return;
            PartOf<LuaComponent>(*cell, ".").CallMethod("SetData", goods, amount, false);
            SetDepth(*cell, kResultAwardDepth);
        }
    });
    grid.LayOut();
}

bool PractiseResult::completed() const {
    return !PartOf(object(), "Window/Bonus/NoBonus").activeSelf();
}

void PractiseResult::set_completed(bool isCompleted) {
    SceneObject& awards = PartOf(object(), kResultAwards);
    awards.SetActive(isCompleted);
    PartOf(object(), "Window/Bonus/NoBonus").SetActive(!isCompleted);
    // Covers a result whose grid is still empty; without a row there is nothing to fill it with.
    if (isCompleted && awards.childCount() == 0 && practise()) SetAwards(practise()->awards);
    PartOf<Sprite>(object(), "Window/Result")
        .set_spriteName(isCompleted ? "com_other_top" : "com_gradient_transparent01");
    PartOf<Label>(object(), "Window/Result/Label")
        .set_text(GetConstString(isCompleted ? "MATCH_PRACTISE_SUCCESS" : "MATCH_PRACTISE_UNSUCCESS"));
    PartOf<Label>(object(), "Window/Restart/Label")
        .set_text(GetConstString(isCompleted ? "MATCH_PRACTISE_FREE" : "MATCH_PRACTISE_RECHALLENGE"));
}

void PractiseResult::set_states(const std::vector<ObjectiveState>& states) {
    _states = states;
    if (states.empty()) return;
    SceneObject& pane = PartOf(object(), "Window/Signals");
    pane.SetActive(true);
    // Inactive icons are included, because an earlier call with fewer states may have hidden them.
    const std::vector<Sprite*> icons = pane.GetComponentsBelow<Sprite>(Inactive::Include);
    for (size_t i = 0; i < icons.size(); ++i) {
        // With 5 icons and 3 states, the last 2 icons are hidden. States beyond the number of
        // icons aren't shown.
        icons[i]->object().SetActive(i < states.size());
        if (i < states.size())
            icons[i]->set_spriteName(states[i] == ObjectiveState::Completed ? "practice_y" : "practice_n");
    }
}

void PractiseResult::set_num_complete(uint32_t count) {
    _num_complete = count;
    PartOf<Label>(object(), "Window/Signals/Label")
        .set_text(Format(GetConstString("MATCH_PRACTISE_COMPLETION_NUM"), count, _states.size()));
}

}  // namespace hc
