// The game's players with their clips: what they wear, how they move.
#include "stage/figures/Dress.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"
#include "stage/render/Assets.h"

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

void Play(SceneObject& player, const Person& person, const char* clip, float time = 0) {
    ClipPlayer& clips = *player.GetComponent<ClipPlayer>();
    clips.AddClip(Assets::Instance().file<Clip>(Format("Object/Player/{0}/animation/{1}", person.clips, clip)));
    clips.Play(clip);
    clips.Find(clip)->time = time;
}

}  // namespace

void FillPlayers(SceneObject& page) {
    Play(AddPlayer(page, kSlim, {1.1f, 0, 0}, 10), kSlim, "stand");
    Play(AddPlayer(page, kBroad, {0, 0, 0}, 0), kBroad, "standWithBallLR");
    Play(AddPlayer(page, kWoman, {-1.1f, 0, 0}, -130), kWoman, "defense");
}

}  // namespace hc
