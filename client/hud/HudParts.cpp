/*
 * Gives the HUD code short ways to create, animate and place scene objects. The functions keep no
 * state of their own and can be called in any order, but the base panel needs a current UIManager.
 * Most of them tolerate absent things: creation returns nullptr, while clips, parts and positions
 * are simply left alone.
 */
#include "client/hud/HudParts.h"

#include <cmath>

#include "base/Debug.h"
#include "client/account/MainPlayer.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/pools/ObjectPoolManager.h"
#include "client/ui/UIManager.h"
#include "client/views/players/PlayerModel.h"
#include "client/views/players/PlayerView.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Camera.h"

namespace hc {

SceneObject& BasePanel() {
    return UIManager::Current()->BasePanel();
}

SceneObject* ShowFromPool(const std::string& path, SceneObject* parent) {
    SceneObject* const object = ViewBase::TryGetObject(path);
    if (!object) return nullptr;
    // A pooled object may still have the parent, position and scale of its last use, so these are
    // reset before it is shown.
    ObjectPoolManager::Instance().ResetParent(object, parent ? parent : &BasePanel(), Vector3::zero, Vector3::one);
    object->SetActive(true);
    return object;
}

SceneObject* MakeForMatch(std::string_view path, SceneObject* parent) {
    const SceneObject* const original =
        ResourceLoadManager::Instance().LoadPrefab(path, true, ResourceTag::etGameMatch);
    return original ? &Instantiate(*original, parent) : nullptr;
}

SceneObject& PartOrEmpty(SceneObject* part, std::string_view path, SceneObject* parent) {
    if (part) return *part;
    Debug::LogErrorFormat("The HUD does without {0}.", path);
    return SceneObject::Create("Missing", parent ? parent : &BasePanel());
}

void PlayClip(const SceneObject& object, std::string_view clip) {
    // Inactive descendants are searched too, so a clip can be started on a part that is still
    // hidden.
    if (auto* const player = object.GetComponentBelow<ClipPlayer>(Inactive::Include)) player->PlayFromStart(clip);
}

void PlayOnlyClip(const SceneObject& object) {
    const auto* const player = object.GetComponentBelow<ClipPlayer>(Inactive::Include);
    const auto clips = player ? player->clips() : std::vector<std::shared_ptr<const Clip>>();
    // The list is non-empty only if there is a player, so `player` can be used here. Its firstClip
    // has priority over the first clip in the list.
    if (!clips.empty()) PlayClip(object, player->firstClip.empty() ? clips.front()->name : player->firstClip);
}

void ShowPart(const SceneObject& object, std::string_view path, bool show) {
    if (SceneObject* const part = object.Find(path)) part->SetActive(show);
}

void PlaceOverCourt(SceneObject& widget, const Vector3& worldPoint, float z) {
    const std::optional<Vector3> place =
        widget.parent() ? PointToUi(worldPoint, widget.parent()->transform) : std::nullopt;
    // If there is no parent or no screen position, the widget stays where it was. Only x and y are
    // rounded, always downwards: 12.7 becomes 12, and -3.2 becomes -4.
    if (place) widget.transform.set_localPosition({std::floor(place->x), std::floor(place->y), z});
}

void PlaceOverHead(SceneObject& bubble, const PlayerView& player, const Transform& hud) {
    const SceneObject* const head = player.model ? player.model->head() : nullptr;
    const std::optional<Vector3> place = head ? PointToUi(head->transform.position(), hud) : std::nullopt;
    // The offset puts the bubble 30 units to the left of the head and 100 above it. The point is
    // relative to `hud` but is set as a local position, so the bubble should be a direct child of
    // `hud`.
    if (place) bubble.transform.set_localPosition(*place + Vector3{-30, 100, 2});
}

bool IsOfLocalAccount(const Player& player) {
    // Compares accounts, not players, so every player with this account's id counts.
    return player.m_roleInfo.acc_id == MainPlayer::Instance().AccountID();
}

}  // namespace hc
