// The pages that show the players side by side, and a moment of a match.
#include "Players.h"
#include "base/Format.h"
#include "client/views/players/PlayerModel.h"
#include "stage/objects/Instantiate.h"
#include "stage/play/ClipPlayer.h"

namespace hc {

namespace {

constexpr int kRoles = 12;

Role RoleAt(int index) {
    return static_cast<Role>(static_cast<int>(Role::Needle) + index % kRoles);
}

// Makes a player run to the basket and dunk, again and again. He starts with the dunk, so that a screenshot of the page
// shows it.
class DunkDrill : public Component {
public:
    Ref<SceneObject> basket;

protected:
    void OnStarted() override {
        ClipPlayer& clips = *object().GetComponent<ClipPlayer>();
        // Finds the point from which the player must jump so that the ball meets the ring.
        clips.Play(kDunk);
        clips.Find(kDunk)->time = kBallAtRing;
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
            object().GetComponent<ClipPlayer>()->Play(kRun);
        }
        transform().set_localPosition(m_start - Vector3::forward * (kSpeed * (kRunSeconds - m_time)));
        if (m_time >= kRunSeconds) Jump();
    }

private:
    static constexpr const char* kDunk = "dunkR";
    static constexpr const char* kRun = "rushWithBallR";
    static constexpr float kBallAtRing = 29.0f / 30, kDunkSeconds = 1.95f, kRunSeconds = 1.2f, kSpeed = 6;

    void Jump() {
        transform().set_localPosition(m_start);
        object().GetComponent<ClipPlayer>()->PlayFromStart(kDunk);
        m_time = 0;
        m_isJumping = true;
        m_hasScored = false;
    }

    Vector3 m_start;
    float m_time = 0;
    bool m_isJumping = false;
    bool m_hasScored = false;
};

// Throws the ball into the basket again and again.
class ShotDrill : public Component {
public:
    Ref<SceneObject> basket, ball;

    void Throw(float time) {
        object().GetComponent<ClipPlayer>()->PlayFromStart("shootMiddle");
        object().GetComponent<ClipPlayer>()->Find("shootMiddle")->time = m_time = time;
        ball->SetParent(object().FindDeep("ball"));
        ball->transform.set_localPosition({});
        m_hasScored = false;
    }

protected:
    void OnLateUpdate(const StageTime& time) override {
        m_time += time.seconds();
        if (m_time < kRelease) return;
        if (ball->parent() != object().parent()) {
            ball->SetParent(object().parent(), Keep::World);
            m_from = ball->transform.localPosition();
        }
        const Vector3 ring = basket->FindDeep("ballRoot")->transform.position();
        const float way = (m_time - kRelease) / kFlight;
        if (way < 1) {
            ball->transform.set_localPosition(Lerp(m_from, ring, way) + Vector3::up * (kArc * 4 * way * (1 - way)));
        } else {
            // The ball falls through the net, which slows it.
            const float fall = m_time - kRelease - kFlight;
            ball->transform.set_localPosition(ring - Vector3::up * std::min(ring.y - 0.12f, fall + 4.9f * fall * fall));
            if (!m_hasScored) basket->GetComponent<ClipPlayer>()->PlayFromStart("shootGoal");
            m_hasScored = true;
        }
        if (m_time > kRound) Throw(0);
    }

private:
    static constexpr float kRelease = 0.8f, kFlight = 1.1f, kArc = 1.3f, kRound = 3.15f;

    Vector3 m_from;
    float m_time = 0;
    bool m_hasScored = false;
};

// Undoes the movement of a clip's root, so that a player keeps his place on the page.
class OnTheSpot : public Component {
protected:
    void OnLateUpdate(const StageTime& time) override { object().Find("root")->transform.set_localPosition({}); }
};

// Repeats a clip. The hall's poses are made for a player with a ball.
void Show(const ShownPlayer& player, const std::string& clip) {
    player.Play(clip.c_str()).wrap = ClipWrap::Loop;
    if (clip.starts_with("hall")) player.GiveBall();
}

// Runs on the spot, and calls for the ball with the upper body only.
void RunAndCall(const ShownPlayer& player) {
    player.Play("run_PG");
    ClipPlayer& clips = *player.object.GetComponent<ClipPlayer>();
    ClipState& call = clips.AddClip(player.FindClip("requireBallStand"));
    call.layer = 1;
    call.wrap = ClipWrap::Loop;
    call.AddToMask(*player.object.FindDeep("Bip001 Spine1"));
    clips.Play(call.name);
    call.time = call.clip->length / 2;
}

}  // namespace

void FillPlayers(SceneObject& page) {
    static constexpr const char* kPoses[kRoles] = {"posTeam2", "atEase",   "hallToss", "posTeam1",
                                                   "atEase",   "hallEasy", "posTeam1", "posTeam2",
                                                   "portrait", "atEase",   "posTeam1", "hallFlex"};
    for (int i = 0; i < kRoles; ++i) {
        const Vector3 place = {(5.5f - static_cast<float>(i)) * 0.74f, 0, i % 2 ? 0.5f : 0};
        Show(AddPlayer(*page.FindDeep("Line"), RoleAt(i), place, {0, 0, 12}), kPoses[i]);
    }
}

// The near row shows the players as our team, the far row as the opponents.
void FillTeams(SceneObject& page) {
    for (int i = 0; i < 2 * kRoles; ++i) {
        const bool isRival = i >= kRoles;
        const Vector3 place = {(static_cast<float>(i % kRoles) - 5.5f) * (isRival ? 1.4f : 1.05f), 0,
                               isRival ? 11.0f : 5.0f};
        const ShownPlayer player = AddPlayer(page, RoleAt(i), place, {place.x, 0, 8});
        player.Play(isRival ? "defenseStand" : "stand");
        player.model.EnableGrey(isRival);
    }
}

void FillAudience(SceneObject& page) {
    constexpr int kSpectators = 6;
    int next = 0;
    for (SceneObject* point : page.FindDeep("Points")->children()) {
        Instantiate(Format("Prefab/DynObject/Audience/{0}", next++ * 5 % kSpectators + 1), point);
    }
}

void FillGame(SceneObject& page) {
    const Vector3 basket = {0, 0, 12.8f};
    const Vector3 shooterPlace = {2.2f, 0, 7.5f}, runnerPlace = {-2.9f, 0, 9};

    const ShownPlayer dunker = AddPlayer(page, Role::Comet, {0.25f, 0, 0}, {0.25f, 0, 1});
    dunker.Play("rushWithBallR");
    dunker.Play("dunkR");
    dunker.GiveBall();
    dunker.object.AddComponent<DunkDrill>().basket = page.FindDeep("basketStand");
    AddPlayer(page, Role::Badger, {-0.9f, 0, 11.2f}, {-0.5f, 0, 10}).Play("block", 0.83f).wrap = ClipWrap::Loop;

    const ShownPlayer shooter = AddPlayer(page, Role::Anvil, shooterPlace, basket);
    shooter.Play("shootMiddle");
    ShotDrill& shot = shooter.object.AddComponent<ShotDrill>();
    shot.basket = page.FindDeep("basketStand");
    shot.ball = shooter.GiveBall();
    shot.Throw(0.2f);
    AddPlayer(page, Role::Beacon, {2.9f, 0, 9.3f}, shooterPlace).Play("defenseStand");

    FillAudience(page);
    RunAndCall(AddPlayer(page, Role::Sparrow, runnerPlace, basket));
    AddPlayer(page, Role::Riddle, {-2, 0, 7.9f}, runnerPlace).Play("defenseLeft");
}

// Each child of "Field" is named after a clip, and gets a player who repeats that clip.
void FillMoves(SceneObject& page) {
    constexpr int kInRow = 8;
    int next = 0;
    for (SceneObject* move : page.FindDeep("Field")->children()) {
        const int row = next / kInRow;
        move->transform.set_localPosition(
            {(3.5f - static_cast<float>(next % kInRow)) * 1.9f, static_cast<float>(row) * -2.6f, 0});
        const ShownPlayer player = AddPlayer(*move, RoleAt(next++), {}, {-0.8f, 0, 1});
        Show(player, move->name);
        player.object.AddComponent<OnTheSpot>();
    }
}

}  // namespace hc
