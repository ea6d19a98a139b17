/*
 * Shows a skill through a camera object of its own and then gives the picture back. Play finds or
 * creates the camera, and Begin switches the match's camera off and starts listening to the ball
 * and the players. A rebound, an interception or a block calls OnFinish, which deactivates the
 * object. The cleanup is in OnDisabled, so it doesn't depend on what ended the shot.
 */
#include "client/views/cameras/UCamCtrl_SkillAction.h"

#include <map>

#include "client/resources/ResourceLoadManager.h"
#include "client/session/Client.h"
#include "client/views/ViewSpace.h"
#include "client/views/cameras/UCamCtrl_MatchNew.h"
#include "matchcore/engine/GameMatch.h"
#include "matchcore/engine/GameScene.h"
#include "matchcore/engine/PlayerManager.h"
#include "matchcore/engine/UBasketball.h"
#include "matchcore/players/Player.h"
#include "matchcore/players/PlayerActionEventHandler.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/Animator.h"

namespace hc {

namespace {

struct SkillCameras : Singleton<SkillCameras> {
    std::map<std::string, Ref<UCamCtrl_SkillAction>> objects;
};

}  // namespace

void UCamCtrl_SkillAction::Play(Player& player, const std::string& animName, UCamCtrl_MatchNew& mainCamera) {
    // A reference into the map, so that the assignment below fills the entry. If the resource
    // isn't a template, the entry stays empty and the next call tries again.
    Ref<UCamCtrl_SkillAction>& camera = SkillCameras::Instance().objects[animName];
    // Begin would otherwise add its listeners a second time while the first shot is still running.
    if (camera && camera->object().activeSelf()) return;
    if (!camera) {
        const Asset original = ResourceLoadManager::Instance().GetResources("Prefab/Camera/" + animName);
        if (!original.Is(AssetKind::Template)) return;
        camera = Instantiate(*original.As<SceneObject>()).GetComponent<UCamCtrl_SkillAction>();
    }
    camera->Begin(player, mainCamera);
}

// Passes the player's position to the camera's animator, which chooses the clip for that position.
void UCamCtrl_SkillAction::Begin(Player& player, UCamCtrl_MatchNew& mainCamera) {
    object().SetActive(true);
    _mainCam = mainCamera;
    mainCamera.object().SetActive(false);

    if (auto* const animator = object().GetComponent<Animator>()) {
        const Vector3 place = ToStage(player.position());
        animator->SetFloat("PlayerX", place.x);
        animator->SetFloat("PlayerY", place.y);
        animator->SetFloat("PlayerZ", place.z);
    }
    if (UBasketball* const ball = player.match->mCurScene->mBall()) {
        m_onRebound = ball->onRebound.Add([this](UBasketball*) { OnFinish(); });
    }
    // Any player may intercept or block, so this listens to all of them. OnDisabled must remove
    // the same listeners.
    for (Player* other : *player.match->playerMgr) other->eventHandler->AddListener(this, 0);
}

void UCamCtrl_SkillAction::PlaySpeed(float speed) {
    Client* const client = Client::Current();
    if (!client) return;
    // Keeps only the speed from before the first call. If a clip sets 0.3 and later 0.6 in a match
    // running at 1, the backup stays 1.
    if (!timeScaleBackup) timeScaleBackup = client->timeScale;
    client->timeScale = speed;
}

void UCamCtrl_SkillAction::OnEvent(AnimEvent animEvent, Player* sender, const AnimEventContext& context) {
    if (animEvent == AnimEvent::eIntercepted || animEvent == AnimEvent::eBlock) OnFinish();
}

void UCamCtrl_SkillAction::OnFinish() {
    object().SetActive(false);
}

// Restores the match's camera and speed. This also happens if this camera is destroyed together with its scene.
void UCamCtrl_SkillAction::OnDisabled() {
    m_onRebound = {};
    if (timeScaleBackup && Client::Current()) Client::Current()->timeScale = *timeScaleBackup;
    timeScaleBackup.reset();

    // Empties `_mainCam` while reading it, so that being disabled again without a new Begin
    // doesn't touch the match's camera.
    UCamCtrl_MatchNew* const main = std::exchange(_mainCam, {}).get();
    if (!main) return;
    main->object().SetActive(true);
    // MatchView clears `m_curMatch` at the end of the match, and then there is no player list to
    // go through.
    if (!main->m_curMatch) return;
    for (Player* player : *main->m_curMatch->playerMgr) player->eventHandler->RemoveListener(this);
}

}  // namespace hc
