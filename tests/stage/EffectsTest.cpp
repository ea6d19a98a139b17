// Tests particles, flights along a path, trigger boxes and packed textures.
#include "StageTest.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/PackTextures.h"
#include "stage/effects/DescribeEffects.h"
#include "stage/effects/ParticleSystem.h"
#include "stage/effects/Path.h"
#include "stage/effects/TriggerBox.h"
#include "stage/objects/Describe.h"
#include "stage/render/Camera.h"

namespace hc {
namespace {

class EffectsTest : public StageTest {
protected:
    // Runs before each test, so that the effect components are described before a test adds one.
    EffectsTest() { DescribeEffects(); }

    void Run(double seconds) {
        // The small margin keeps a rounding error in the summed time from adding a frame: Run(0.3)
        // is meant to be six frames of 0.05.
        for (double time = 0; time < seconds - 1e-6; time += 0.05) world.Frame(0.05);
    }

    World& world = World::Instance();
};

TEST_F(EffectsTest, StoppedParticlesDieOut) {
    SceneObject& effect = SceneObject::Create("Effect");
    ParticleSystem& smoke = effect.AddComponent<ParticleSystem>();
    smoke.loops = true;
    // With 20 new particles per second that live for one second each, the count settles at about
    // 20.
    smoke.rate = 20;
    smoke.lifetime = {1, 1};
    ParticleSystem& sparks = SceneObject::Create("Sparks", &effect).AddComponent<ParticleSystem>();
    // Without this, the sparks would begin together with the smoke. They have to wait for Play()
    // on their parent.
    sparks.playsWhenEnabled = false;
    sparks.burst = 7;
    sparks.duration = 0.5f;
    sparks.lifetime = {0.6f, 0.6f};

    Run(3);
    EXPECT_NEAR(static_cast<double>(smoke.livingCount()), 20, 1) << "As many as come in one life.";
    smoke.Play();  // also plays the particles of its children
    Run(0.3);
    EXPECT_NEAR(static_cast<double>(smoke.livingCount()), 20, 1) << "It was playing already.";
    // After 0.3 seconds the whole burst is alive, as each spark lives for 0.6.
    EXPECT_EQ(sparks.livingCount(), 7u);
    Run(0.4);
    // By now 0.7 seconds have passed since Play(), more than both the duration of 0.5 and the life
    // of 0.6.
    EXPECT_FALSE(sparks.isPlaying()) << "It doesn't loop.";

    smoke.Stop();
    Run(0.5);
    // Stop() ends only the supply. The system counts as playing until its last particle has died,
    // here about one second after the stop: half of them are left after 0.5 seconds, none after
    // 1.1.
    EXPECT_TRUE(smoke.isPlaying());
    EXPECT_NEAR(static_cast<double>(smoke.livingCount()), 10, 1);
    Run(0.6);
    EXPECT_FALSE(smoke.isPlaying());
}

// The list shows a single line for all 200 particles, with two triangles for each.
TEST_F(EffectsTest, ParticlesUseOneDrawCallAndPauseWithTime) {
    SceneObject::Create("Eye").AddComponent<Camera>();
    ParticleSystem& rain = SceneObject::Create("Rain").AddComponent<ParticleSystem>();
    rain.transform().set_localPosition({0, 0, 10});
    rain.material = std::make_shared<Material>();
    rain.material->renderQueue = Material::kBlendedQueue;
    rain.material->isBlended = true;
    rain.burst = 200;
    rain.lifetime = {5, 5};
    rain.loops = true;
    Run(0.1);
    EXPECT_EQ(world.drawList().ToText(),
              "Eye\n    Rain: order 0, queue 3000, depth 0/0, Unlit/Texture, 400 triangles\n");
    world.timeScale = 0;
    // The frames still run, but a time scale of 0 turns each of them into a step of no length.
    Run(3);
    EXPECT_EQ(rain.livingCount(), 200u) << "No time has passed.";
}

class Arrival : public Component {
public:
    void OnArrived() { StageTest::Write("arrived"); }
};

TEST_F(EffectsTest, ObjectFollowsPathThroughItsNodes) {
    // The initializer of a static local runs once per process, so the component isn't described
    // again if the test is repeated.
    static const bool once = [] {
        DescribeComponent<Arrival>("Arrival").Function<&Arrival::OnArrived>("OnArrived");
        return true;
    }();
    static_cast<void>(once);
    SceneObject& way = SceneObject::Create("Way");
    way.transform.set_local({10, 0, 0}, Quaternion::Euler(0, 90, 0), Vector3::one);
    way.AddComponent<Path>().nodes = {{0, 0, 0}, {0, 4, 0}, {8, 4, 0}};
    // The check of the final direction counts on a last node at 18, 4, 0: the local 8, 4, 0 moved
    // by the object's 10, 0, 0, but not turned by its 90 degrees. From there the ball at 18, 4, 5
    // lies along z. Were the turn applied, the node would be 10, 4, -8 and the direction about 32
    // degrees off.
    const std::vector<Vector3> nodes = Path::Find("Way")->worldNodes();

    SceneObject& eye = SceneObject::Create("Eye");
    SceneObject& ball = SceneObject::Create("Ball");
    ball.transform.set_localPosition({18, 4, 5});
    eye.AddComponent<Arrival>();
    // The flight starts where the eye is, so three nodes make three parts, and 3 seconds give one
    // second to each.
    TweenPath& flight = TweenPath::Begin(eye, 3, nodes);
    flight.lookAt = ball;
    flight.finishCalls = {};
    flight.finishCalls.push_back({"OnArrived", eye});
    // Each part of the path takes a second. The first part leads from the start to the first node.
    for (const Vector3& node : nodes) {
        Run(1);
        EXPECT_NEAR(Distance(eye.transform.position(), node), 0, 0.05f);
    }
    // Two more frames, so that the finish call has surely been made even if rounding puts the end
    // just after the third second.
    Run(0.1);
    EXPECT_EQ(TakeLog(), "arrived\n");
    EXPECT_NEAR(Angle(eye.transform.forward(), Vector3::forward), 0, 2) << "The ball lies straight ahead of its end.";
}

TEST_F(EffectsTest, TriggerBoxReportsEnteringObjectOnce) {
    const auto add = [](const char* name, const Vector3& place, float turn) -> SceneObject& {
        SceneObject& object = SceneObject::Create(name);
        object.transform.set_local(place, Quaternion::Euler(0, turn, 0), Vector3::one);
        object.AddComponent<BoxCollider>().size = {2, 2, 2};
        return object;
    };
    SceneObject& mark = add("Mark", {}, 0);
    // Both boxes reach 1 from their middle, so at a distance of 2.3 a gap of 0.3 is left between
    // them. Turned by 45 degrees, the player's corner comes to 2.3 - 1.41 = 0.89, inside the other
    // box.
    SceneObject& player = add("Player", {2.3f, 0, 0}, 0);
    const Subscription entered = mark.AddComponent<TriggerBox>().onEntered.Add(
        [](BoxCollider& other) { Write(other.object().name + " entered"); });
    Run(0.2);
    EXPECT_EQ(TakeLog(), "");
    // When the player is turned, his box's corner reaches further: 1.41 instead of 1.
    player.transform.set_localEulerAngles({0, 45, 0});
    Run(0.2);
    EXPECT_EQ(TakeLog(), "Player entered\n");
    // The player leaves the box diagonally. The two boxes no longer overlap, although their extents along x and z do.
    player.transform.set_localPosition({2.3f, 0, 2.3f});
    // These frames let the trigger notice that the player has left. Without them, or if the boxes
    // were compared only by their extents, the return to the middle would be no new entry, and the
    // log would stay empty.
    Run(0.2);
    player.transform.set_localPosition({0, 0.5f, 0});
    Run(0.2);
    EXPECT_EQ(TakeLog(), "Player entered\n");
}

// Four textures of 256 by 256 must share one of the same size, so each has to shrink to about half
// its width and height.
TEST_F(EffectsTest, TexturesArePackedIntoOne) {
    std::vector<std::shared_ptr<const Texture>> parts;
    for (uint8_t shade = 1; shade <= 4; ++shade) {
        const auto part = std::make_shared<Texture>("Part", 256, 256);
        // Fills all four channels with one value, 50, 100, 150 or 200, so a single byte tells
        // which part a pixel came from.
        part->EditPixels().assign(256 * 256 * 4, static_cast<uint8_t>(shade * 50));
        parts.push_back(part);
    }
    // A missing texture gets a place as well, and is expected to read as white (255) there.
    parts.push_back(nullptr);
    const PackedTextures packed = PackTextures("All", parts, 256);
    // Packs the same parts at places that are already known, which must give the same pixels as
    // the first packing.
    const std::shared_ptr<Texture> again = PackTexturesAt("Again", parts, packed.places, packed.texture->width);
    ASSERT_EQ(packed.texture->width, 256);
    for (size_t i = 0; i < parts.size(); ++i) {
        const Vector4& place = packed.places[i];
        // Each texture has kept its corners, so no other one overlaps them.
        for (const Vector2 at : {Vector2{0.01f, 0.01f}, Vector2{0.99f, 0.99f}}) {
            // A place holds the offset in x and y and the scale in z and w, as fractions of the
            // packed texture. With an offset of 0.5 and a scale of 0.5, the point 0.99 falls on
            // 0.995 * 256, so on pixel 254.
            const auto x = static_cast<size_t>((place.x + place.z * at.x) * 256);
            const auto y = static_cast<size_t>((place.y + place.w * at.y) * 256);
            EXPECT_EQ(packed.texture->pixels()[(y * 256 + x) * 4], i < 4 ? (i + 1) * 50 : 255);
        }
        EXPECT_GT(place.z, i < 4 ? 0.4f : 0) << "Hardly smaller than it must be.";
    }
    EXPECT_EQ(again->pixels(), packed.texture->pixels());
}

}  // namespace
}  // namespace hc
