#include "Players.h"

#include "base/Format.h"
#include "stage/figures/Dress.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Assets.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

struct Build {
    const char* name;
    const char* clips;  // the folder of its moves
    bool hasBraid = false;
};
constexpr Build kBuilds[] = {{"slim", "tongyong-nv"}, {"broad", "tongyong-nan"}, {"woman", "tongyong-nv", true}};

const Build& BuildOf(Person person) {
    return kBuilds[static_cast<size_t>(person)];
}

// The other set: a shirt with sleeves and long trousers.
void DressForAway(SceneObject& player, const Build& build) {
    struct Item {
        const char* replaced;
        const char* mesh;
    };
    for (const Item& item : {Item{"_Upper", "Shirt"}, Item{"_Lower", "Trousers"}, Item{"_Shoes", "Shoes"}}) {
        for (SceneObject* worn : player.children()) {
            if (!worn->name.ends_with(item.replaced)) continue;
            MeshRenderer& renderer = *worn->GetComponent<MeshRenderer>();
            renderer.mesh = Assets::Instance().mesh(Format("Object/Player/body/body_{0}/{1}", build.name, item.mesh));
            renderer.material = Assets::Instance().material(Format("Object/Fashion/Materials/away_{0}", item.mesh));
            renderer.BindBones(player);
        }
    }
}

void AddBraid(SceneObject& player) {
    SceneObject& braid = *Instantiate("Object/Fashion/braid", player.FindDeep("Bip001 Head"));
    for (SpringBoneCollider* collider : player.GetComponentsBelow<SpringBoneCollider>()) {
        braid.GetComponent<SpringBone>()->colliders.emplace_back(collider);
    }
}

}  // namespace

Player AddPlayer(SceneObject& parent, Person person, Clothes clothes, const Vector3& place, const Vector3& lookAt) {
    const Build& build = BuildOf(person);
    SceneObject& player = *Instantiate(Format("Object/Player/body/body_{0}", build.name), &parent);
    Wear(*Instantiate(Format("Object/Player/head/head_{0}/head_{0}", build.name)), player);
    if (clothes == Clothes::Away) DressForAway(player, build);
    if (build.hasBraid) AddBraid(player);
    const Vector3 way = {lookAt.x - place.x, 0, lookAt.z - place.z};
    player.transform.set_local(place, Quaternion::LookRotation(way), Vector3::one);
    return {player, person};
}

std::shared_ptr<const Clip> Player::FindClip(const char* name) const {
    return Assets::Instance().file<Clip>(Format("Object/Player/{0}/animation/{1}", BuildOf(person).clips, name));
}

ClipState& Player::Play(const char* clip, float time) const {
    ClipPlayer& player = *object.GetComponent<ClipPlayer>();
    ClipState& state = player.AddClip(FindClip(clip));
    player.Play(clip);
    state.time = time;
    return state;
}

void Player::Freeze(const char* clip, float time) const {
    Play(clip, time).speed = 0;
}

SceneObject& Player::GiveBall() const {
    return *Instantiate("Prefab/DynObject/basketBall", object.FindDeep("ball"));
}

}  // namespace hc
