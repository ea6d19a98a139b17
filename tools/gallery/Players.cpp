/*
 * Builds players outside a match and plays clips on them. AddPlayer makes a minimal team member,
 * wraps it in a Player and a PlayerModel, and places the model's scene object under the parent.
 * The ShownPlayer it returns holds only references, while a ModelOwner on the parent keeps the
 * objects alive. Play goes through FindClip, which picks the clip for the player's body type.
 */
#include "Players.h"

#include "client/views/players/PlayerModel.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/engine/MatchConfig.h"
#include "matchcore/engine/Team.h"
#include "matchcore/players/Player.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

// Owns a player's model, and the match objects that it needs while it is shown.
class ModelOwner : public Component {
public:
    // The order of these members matters: the player points to the team and the model to the
    // player, so the model must be destroyed first and the team last.
    Team team{TeamSide::eNone};
    std::unique_ptr<Player> player;
    std::shared_ptr<PlayerModel> model;
};

}  // namespace

ShownPlayer AddPlayer(SceneObject& parent, Role role, const Vector3& place, const Vector3& lookAt) {
    TeamMember member;
    member.roleInfo.id = static_cast<uint32_t>(role);
    member.roleInfo.acc_id = "gallery";
    ModelOwner& owner = parent.AddComponent<ModelOwner>();
    owner.player = std::make_unique<Player>(member, &owner.team, 0);
    owner.model = std::make_shared<PlayerModel>(owner.player.get());
    owner.model->Init(*ConfigManager::GetConfig<RoleShapeConfig>()->GetConfig(member.roleInfo.id), true);

    SceneObject& figure = *owner.model->sceneObject();
    figure.SetParent(&parent);
    // Leaves out the height, so that the figure stays upright. The two points must differ in x or
    // z to give a direction.
    const Vector3 way = {lookAt.x - place.x, 0, lookAt.z - place.z};
    figure.transform.set_local(place, Quaternion::LookRotation(way), figure.transform.localScale());
    return {figure, *owner.model};
}

std::shared_ptr<const Clip> ShownPlayer::FindClip(const char* name) const {
    return PlayerModel::LoadAniamtions(model.player()->bodyType, "animation", {name}).at(0);
}

ClipState& ShownPlayer::Play(const char* clip, float time) const {
    ClipPlayer& player = *object.GetComponent<ClipPlayer>();
    ClipState& state = player.AddClip(FindClip(clip));
    player.Play(clip);
    // Callers change wrap or speed through the returned state.
    state.time = time;
    return state;
}

void ShownPlayer::Freeze(const char* clip, float time) const {
    Play(clip, time).speed = 0;
}

SceneObject& ShownPlayer::GiveBall() const {
    return *Instantiate("Prefab/DynObject/basketBall", object.FindDeep("ball"));
}

}  // namespace hc
