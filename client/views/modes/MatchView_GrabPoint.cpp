/*
 * Shows the race by reacting to the mode's events: a new point replaces the marker on the floor,
 * and a taken or reset point repaints one row of lamps. The view keeps no counts of its own but
 * reads them from the mode at each event. The lamps hang under the HUD, so without a HUD both
 * references stay empty and UpdateSignal ignores them.
 */
#include "client/views/modes/MatchView_GrabPoint.h"

#include "client/resources/ResourceLoadManager.h"
#include "client/ui/Screens.h"
#include "client/views/ViewSpace.h"
#include "matchcore/engine/MatchState.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/widgets/Sprite.h"

namespace hc {

namespace {

SceneObject* Load(std::string_view path) {
    return ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etGameMatch);
}

}  // namespace

void MatchView_GrabPoint::RegisterListeners() {
    MatchView::RegisterListeners();
    m_race.AddListener(static_cast<IGrabPointListener*>(this), 0);
}

void MatchView_GrabPoint::UnregisterListeners() {
    m_race.RemoveListener(static_cast<IGrabPointListener*>(this));
    MatchView::UnregisterListeners();
}

void MatchView_GrabPoint::CreateCustomGUI() {
    MatchView::CreateCustomGUI();
    if (!m_uiMatch.object) return;
    const SceneObject* const lamps = Load("Prefab/GUI/PointSignal");
    homePointSignal = CommonFunction::InstantiateObject(lamps, m_uiMatch.object->Find("Top/LeftSpeed"));
    clientPointSignal = CommonFunction::InstantiateObject(lamps, m_uiMatch.object->Find("Top/RightSpeed"));
    UpdateSignal(homePointSignal.get(), 0);
    UpdateSignal(clientPointSignal.get(), 0);
}

// Destroys the lamps, or they would go into the pool with the HUD.
void MatchView_GrabPoint::OnDestroy() {
    if (homePointSignal) homePointSignal->Destroy();
    if (clientPointSignal) clientPointSignal->Destroy();
    RemovePoint();
    MatchView::OnDestroy();
}

void MatchView_GrabPoint::UpdateSignal(const SceneObject* signal, uint32_t pointNum) {
    constexpr size_t kLamps = 3;
    if (!signal || signal->childCount() == 0) return;
    const SceneObject& row = signal->child(0);
    // The prefab may have fewer than three lamps, so the loop also stops at the last child. With
    // `pointNum` 2, lamps 0 and 1 light up and lamp 2 turns grey.
    for (size_t i = 0; i < std::min(kLamps, row.childCount()); ++i) {
        if (auto* const lamp = row.child(i).GetComponent<Sprite>()) {
            lamp->set_spriteName(i < pointNum ? "gameInterface_ozd_ball-g" : "gameInterface_ozd_ball-gray");
        }
    }
}

void MatchView_GrabPoint::OnCreatePoint(const IM::Vector3& position) {
    RemovePoint();
    curPoint = SceneObject::Create("Point");
    curPoint->transform.set_position(ToStage(position));
    if (const SceneObject* const marker = Load("Prefab/Indicator/Position")) {
        SceneObject& shown = Instantiate(*marker, curPoint.get());
        // The small lift keeps the marker out of the plane of a floor at this height, where the
        // two would flicker.
        shown.transform.set_localPosition({0, 0.01f, 0});
        shown.SetActive(true);
    }
}

void MatchView_GrabPoint::RemovePoint() {
    if (curPoint) curPoint->DestroyNow();  // immediately, or this frame would still show it beside the next marker
    curPoint = {};
}

void MatchView_GrabPoint::OnEnterState(MatchState* lastState, MatchState* state) {
    MatchView::OnEnterState(lastState, state);
    if (state->m_eState == MatchStateType::eOver) RemovePoint();
}

void MatchView_GrabPoint::OnGrabPoint(GrabPointRole role) {
    // Taking and resetting share one path, because the lamps just show the count that the mode
    // holds during this call. The mode therefore has to change the count before it notifies.
    OnResetPoint(role);
    RemovePoint();
}

void MatchView_GrabPoint::OnResetPoint(GrabPointRole role) {
    const Player* const me = mainRole();
    if (!me || role == GrabPointRole::NONE_ROlE) return;
    const bool isHome = role == GrabPointRole::HOME_ROLE;
    // The row depends on the local player, but the number on the role. For a local player of the
    // away side, an away event gives false == false, so homePointSignal shows awayNum.
    const bool isMine = isHome == (me->m_team->m_side == TeamSide::eHome);
    UpdateSignal((isMine ? homePointSignal : clientPointSignal).get(), isHome ? m_race.homeNum : m_race.awayNum);
}

}  // namespace hc
