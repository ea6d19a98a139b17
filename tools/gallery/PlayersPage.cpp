// The game's players with their clips: what they wear, how they move, and a moment of a match.
#include "base/Format.h"
#include "stage/figures/Dress.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Assets.h"
#include "stage/render/MeshRenderer.h"

namespace hc {

namespace {

struct Person {
    const char* name;
    const char* clips;  // the folder of its body's moves
    bool hasBraid = false;
};
constexpr Person kSlim = {"slim", "tongyong-nv"};
constexpr Person kBroad = {"broad", "tongyong-nan"};
constexpr Person kWoman = {"woman", "tongyong-nv", true};

SceneObject& AddPlayer(SceneObject& page, const Person& person, const Vector3& place, float turn) {
    SceneObject& player = *Instantiate(Format("Object/Player/body/body_{0}", person.name), &page);
    Wear(*Instantiate(Format("Object/Player/head/head_{0}/head_{0}", person.name)), player);
    if (person.hasBraid) {
        SceneObject& braid = *Instantiate("Object/Fashion/braid", player.FindDeep("Bip001 Head"));
        for (SpringBoneCollider* collider : player.GetComponentsBelow<SpringBoneCollider>()) {
            braid.GetComponent<SpringBone>()->colliders.emplace_back(collider);
        }
    }
    player.transform.set_local(place, Quaternion::Euler(0, turn, 0), Vector3::one);
    return player;
}

// The other set: a shirt with sleeves and long trousers.
void Change(SceneObject& player, const Person& person) {
    constexpr std::pair<const char*, const char*> kClothes[] = {
        {"Upper", "Shirt"}, {"Lower", "Trousers"}, {"Shoes", "Shoes"}};
    for (const auto& [part, mesh] : kClothes) {
        for (SceneObject* worn : player.children()) {
            if (!worn->name.ends_with(Format("_{0}", part))) continue;
            MeshRenderer& renderer = *worn->GetComponent<MeshRenderer>();
            renderer.mesh = Assets::Instance().mesh(Format("Object/Player/body/body_{0}/{1}", person.name, mesh));
            renderer.material = Assets::Instance().material(Format("Object/Fashion/Materials/away_{0}", mesh));
            renderer.BindBones(player);
        }
    }
}

ClipState& Play(SceneObject& player, const Person& person, const char* clip, float time = 0) {
    ClipPlayer& clips = *player.GetComponent<ClipPlayer>();
    clips.AddClip(Assets::Instance().file<Clip>(Format("Object/Player/{0}/animation/{1}", person.clips, clip)));
    clips.Play(clip);
    ClipState& state = *clips.Find(clip);
    state.time = time;
    return state;
}

void GiveBall(SceneObject& player) {
    SceneObject& ball = *Instantiate("Prefab/DynObject/basketBall", player.FindDeep("ball"));
    ball.transform.set_localPosition({});
}

}  // namespace

void FillPlayers(SceneObject& page) {
    Play(AddPlayer(page, kSlim, {2.0f, 0, 0}, 14), kSlim, "stand");
    SceneObject& centre = AddPlayer(page, kBroad, {0.7f, 0, 0}, 4);
    Play(centre, kBroad, "standWithBallLR");
    GiveBall(centre);
    SceneObject& guard = AddPlayer(page, kWoman, {-0.6f, 0, 0}, -4);
    Change(guard, kWoman);
    Play(guard, kWoman, "standWithBallR");
    GiveBall(guard);
    SceneObject& fourth = AddPlayer(page, kBroad, {-2.0f, 0, 0}, -14);
    Change(fourth, kBroad);
    Play(fourth, kBroad, "requireBallStand", 0.5f).speed = 0;
}

void FillHarbour(SceneObject& page) {
    const auto add = [&page](const Person& person, const Vector3& place, float turn, bool isAway, const char* clip,
                             float time) -> SceneObject& {
        SceneObject& player = AddPlayer(page, person, place, turn);
        if (isAway) Change(player, person);
        Play(player, person, clip, time);
        return player;
    };
    GiveBall(add(kSlim, {0.5f, 0, 10.8f}, -8, false, "dunkR", 0.2f));
    add(kBroad, {-0.7f, 0, 11.6f}, 150, true, "block", 0.1f);
    add(kWoman, {-3.4f, 0, 8.4f}, 40, false, "run_PG", 0);
    add(kWoman, {3.3f, 0, 9.2f}, -60, true, "defense", 0);
    add(kBroad, {2.3f, 0, 7.2f}, 10, false, "requireBallStand", 0.3f);
    add(kSlim, {-2.2f, 0, 7.2f}, 200, true, "defenseLeft", 0);
}

}  // namespace hc
