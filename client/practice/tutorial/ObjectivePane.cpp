/*
 * Builds one grid row per objective, keyed by id, and moves a row through three looks: to come,
 * current and done. Attach must run before Add, which looks up the grid inside the pane. Add fills
 * the map that Show, Start and End read afterwards. Looks change through Mark and animator
 * triggers, and nothing here records which objective is current, so the caller keeps that order.
 */
#include "client/practice/tutorial/ObjectivePane.h"

#include "client/common/Texts.h"
#include "client/practice/widgets/Hints.h"
#include "client/ui/Screens.h"
#include "stage/objects/SceneObject.h"
#include "stage/play/Animator.h"
#include "stage/play/ClipPlayer.h"
#include "stage/widgets/Grid.h"
#include "stage/widgets/Label.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

constexpr Colour kToCome = {200 / 255.0f, 200 / 255.0f, 200 / 255.0f, 1};
constexpr Colour kCurrent = {1, 222 / 255.0f, 0, 1};
constexpr Colour kDone = {197 / 255.0f, 182 / 255.0f, 125 / 255.0f, 1};
constexpr Colour kHeading = {1, 0.92156863f, 0.015686275f, 1};

void Mark(const SceneObject& item, const Colour& colour, bool isCurrent) {
    PartOf<Label>(item, "Icon/CurrentName").set_colour(colour);
    PartOf(item, "Icon/Next").SetActive(isCurrent);
}

}  // namespace

void ObjectivePane::Attach(SceneObject& pane) {
    paneObjective = pane;
    pane.SetActive(false);
}

void ObjectivePane::Add(int32_t id, const std::string& textKey) {
    Grid& grid = PartOf<Grid>(*paneObjective, "Anchor/Background/Grid");
    // A repeated id is dropped before an item is made; otherwise the grid would hold a second row
    // that no map entry leads to.
    SceneObject* const item =
        objectives.Contains(id) ? nullptr : Hints::Make("Prefab/GUI/MatchGuideObjectiveItem", &grid.object());
    if (!item) return;
    item->GetComponentBelow<Label>(Inactive::Include)->set_text(CommonFunction::GetConstString(textKey));
    Mark(*item, kToCome, false);
    objectives.InsertIfAbsent(id, item);
    grid.LayOutLater();
}

void ObjectivePane::Show() const {
    // With no objectives, the pane stays hidden instead of appearing blank.
    if (!objectives.empty()) paneObjective->SetActive(true);
}

void ObjectivePane::Start(int32_t id) const {
    const Ref<SceneObject>* const item = objectives.Find(id);
    if (!item) return;
    PartOf<Label>(*paneObjective, "Anchor/Background/CurrentName").set_colour(kHeading);
    PartOf<Sprite>(**item, "Icon").set_spriteName("_syd_bz_di3");
    Mark(**item, kCurrent, true);
}

float ObjectivePane::End(int32_t id) const {
    const Ref<SceneObject>* const item = objectives.Find(id);
    if (!item) return 0;
    Animator& animator = PartOf<Animator>(**item, ".");
    animator.SetTrigger("Close");
    PartOf<Animator>(*paneObjective, ".").SetTrigger("Hide");
    Mark(**item, kDone, false);
    // The caller waits this long before it starts the next objective. It is 0 if the animator has
    // no state.
    return animator.state() ? animator.state()->clip->length : 0;
}

void ObjectivePane::Close() const {
    PartOf<Animator>(*paneObjective, ".").SetTrigger("Close");
}

}  // namespace hc
