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

std::shared_ptr<const Clip> ClipOf(const Person& person, const char* clip) {
    return Assets::Instance().file<Clip>(Format("Object/Player/{0}/animation/{1}", person.clips, clip));
}

ClipState& Play(SceneObject& player, const Person& person, const char* clip, float time = 0) {
    ClipPlayer& clips = *player.GetComponent<ClipPlayer>();
    clips.AddClip(ClipOf(person, clip));
    clips.Play(clip);
    ClipState& state = *clips.Find(clip);
    state.time = time;
    return state;
}

void GiveBall(SceneObject& player) {
    SceneObject& ball = *Instantiate("Prefab/DynObject/basketBall", player.FindDeep("ball"));
    ball.transform.set_localPosition({});
}

// Runs at the basket, dunks, and begins again. It starts in the air, for those who only see a picture.
class DunkDrill : public Component {
public:
    Ref<SceneObject> basket;

protected:
    void OnStarted() override {
        ClipPlayer& clips = *object().GetComponent<ClipPlayer>();
        // Where he must leave the floor for the ball to meet the ring.
        ClipState& dunk = *clips.Find("dunkR");
        clips.Play(dunk.name);
        dunk.time = kBallAtRing;
        clips.Sample();
        const Vector3 ball = object().FindDeep("ball")->transform.position();
        const Vector3 ring = basket->FindDeep("ballRoot")->transform.position();
        m_start = transform().position() + Vector3{ring.x - ball.x, 0, ring.z - ball.z};
        Jump();
    }

    void OnUpdate(const StageTime& time) override {
        m_time += time.seconds();
        if (m_isJumping) {
            if (m_time >= kBallAtRing && !m_hasScored) {
                m_hasScored = true;
                basket->GetComponent<ClipPlayer>()->PlayFromStart("grabDunk");
            }
            if (m_time < kDunkSeconds) return;
            m_isJumping = false;
            m_time = 0;
            object().GetComponent<ClipPlayer>()->Play("rushWithBallR");
        }
        transform().set_localPosition(m_start - Vector3::forward * (kSpeed * (kRunSeconds - m_time)));
        if (m_time >= kRunSeconds) Jump();
    }

private:
    static constexpr float kBallAtRing = 29.0f / 30, kDunkSeconds = 1.95f, kRunSeconds = 1.2f, kSpeed = 6;

    void Jump() {
        transform().set_localPosition(m_start);
        object().GetComponent<ClipPlayer>()->PlayFromStart("dunkR");
        m_time = 0;
        m_isJumping = true;
        m_hasScored = false;
    }

    Vector3 m_start;
    float m_time = 0;
    bool m_isJumping = false;
    bool m_hasScored = false;
};

}  // namespace

void FillPlayers(SceneObject& page) {
    SceneObject& line = *page.FindDeep("Line");
    Play(AddPlayer(line, kSlim, {1.65f, 0, 0}, 12), kSlim, "stand");
    SceneObject& centre = AddPlayer(line, kBroad, {0.55f, 0, 0}, 4);
    Play(centre, kBroad, "standWithBallLR");
    GiveBall(centre);
    SceneObject& guard = AddPlayer(line, kWoman, {-0.55f, 0, 0}, -4);
    Change(guard, kWoman);
    Play(guard, kWoman, "standWithBallR");
    GiveBall(guard);
    SceneObject& fourth = AddPlayer(line, kBroad, {-1.7f, 0, 0}, -12);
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
    SceneObject& dunker = add(kSlim, {0.25f, 0, 0}, 0, false, "rushWithBallR", 0);
    Play(dunker, kSlim, "dunkR");
    GiveBall(dunker);
    dunker.AddComponent<DunkDrill>().basket = page.FindDeep("basketStand");
    add(kBroad, {-0.9f, 0, 11.2f}, 160, true, "block", 0.83f).GetComponent<ClipPlayer>()->Find("block")->wrap =
        ClipWrap::Loop;
    SceneObject& caller = add(kWoman, {-3.4f, 0, 8.2f}, 40, false, "run_PG", 0);
    // She runs on the spot, and calls for the ball with her upper body only.
    caller.GetComponent<ClipPlayer>()->AddClip(ClipOf(kWoman, "requireBallStand"));
    ClipState& call = *caller.GetComponent<ClipPlayer>()->Find("requireBallStand");
    call.layer = 1;
    call.wrap = ClipWrap::Loop;
    call.AddMixingObject(*caller.FindDeep("Bip001 Spine1"));
    caller.GetComponent<ClipPlayer>()->Play(call.name);
    add(kWoman, {3.3f, 0, 9.2f}, -60, true, "defenseStand", 0);
    SceneObject& shooter = add(kBroad, {2.4f, 0, 6.9f}, -22, false, "shootMiddle", 0.2f);
    shooter.GetComponent<ClipPlayer>()->Find("shootMiddle")->wrap = ClipWrap::Loop;
    GiveBall(shooter);
    add(kSlim, {-2.2f, 0, 7.0f}, 200, true, "defenseLeft", 0);
}

}  // namespace hc
