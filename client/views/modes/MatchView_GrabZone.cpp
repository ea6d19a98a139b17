/*
 * Paints the zones with a single prefab that has one numbered child for each zone. When loading
 * completes, the renderers of these children are collected and switched off. After that, each
 * change of ownership picks one of two shared materials and switches the zone's renderer on or
 * off.
 */
#include "client/views/modes/MatchView_GrabZone.h"

#include "client/common/Hierarchy.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/views/RenderQueue.h"
#include "matchcore/engine/Team.h"
#include "matchcore/engine/modes/GameMatch_GrabZone.h"
#include "matchcore/players/Player.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

constexpr const char* kZones = "Prefab/Indicator/Zone";

std::shared_ptr<Material> LoadZoneMaterial(std::string_view path) {
    auto paint = ResourceLoadManager::Instance()
                     .GetResources(path, AssetKind::Material, true, ResourceTag::etGameMatch)
                     .As<Material>();
    if (paint) paint->renderQueue = RenderQueue::ZoneOwner;
    return paint;
}

}  // namespace

MatchView_GrabZone::MatchView_GrabZone(GameMatch_GrabZone& match) : MatchView_MiniGame(match), m_fight(match) {}

void MatchView_GrabZone::RegisterListeners() {
    MatchView::RegisterListeners();
    m_ownerChanges =
        m_fight.m_onTakeOwnership.Add([this](int32_t zone, int32_t owner) { OnTakeOwnership(zone, owner); });
}

void MatchView_GrabZone::UnregisterListeners() {
    MatchView::UnregisterListeners();
    m_ownerChanges = {};
}

void MatchView_GrabZone::InitPreloadList(PreloadList& list) {
    MatchView::InitPreloadList(list);
    list.InsertUnique(kZones, 1);
}

void MatchView_GrabZone::OnLoadingCompleteImpl() {
    MatchView::OnLoadingCompleteImpl();
    // An indicator that is already there is kept, so a repeated call takes no second one from the
    // pool.
    if (!zoneIndicator) zoneIndicator = TakeFromPool(kZones, nullptr);
    if (!zoneIndicator) return;
    zoneIndicator->SetActive(true);
    matSelf = LoadZoneMaterial("Prefab/Indicator/Zone_Self");
    matRival = LoadZoneMaterial("Prefab/Indicator/Zone_Rival");

    // Zone numbers start at 1 and are also the names of the children, such as "1". A zone without
    // a renderer gets no entry here.
    for (int32_t zone = 1; zone <= GameMatch_GrabZone::ZONE_COUNT; ++zone) {
        auto* const renderer = GameUtils::GetComponentInChild<Renderer>(zoneIndicator.get(), std::to_string(zone));
        if (!renderer) continue;
        zoneRenderer[zone] = renderer;
        // Nobody owns a zone yet, and a pooled object may still show the owners of an earlier
        // match.
        renderer->set_enabled(false);
    }
}

void MatchView_GrabZone::OnTakeOwnership(int32_t zone, int32_t owner) {
    constexpr int32_t kNobody = 0, kHome = 1;
    // For a zone without an entry, the map adds an empty reference, which the check below skips.
    Renderer* const renderer = zoneRenderer[zone].get();
    const Player* const me = mainRole();
    if (!renderer || !me) return;
    // An owner other than 0 or 1 counts as the away side. With owner 2 and a local player of the
    // away side, false == false selects matSelf. For owner 0 the choice has no effect, as the
    // renderer is disabled.
    renderer->material = (owner == kHome) == (me->m_team->m_side == TeamSide::eHome) ? matSelf : matRival;
    renderer->set_enabled(owner != kNobody);
}

void MatchView_GrabZone::OnDestroy() {
    MatchView::OnDestroy();
    ReturnToPool(zoneIndicator, kZones);
}

}  // namespace hc
