// Tests the game's own figures: what they show must be what the match computes.
#include <gtest/gtest.h>

#include "base/Files.h"
#include "headless/DataFolder.h"
#include "matchcore/config/AnimationSampleManager.h"
#include "stage/draw/Skinning.h"
#include "stage/figures/DescribeFigures.h"
#include "stage/figures/MeshFile.h"
#include "stage/figures/MeshTools.h"
#include "stage/figures/SpringBone.h"
#include "stage/objects/Instantiate.h"
#include "stage/objects/Templates.h"
#include "stage/objects/World.h"
#include "stage/play/ClipPlayer.h"
#include "stage/play/DescribePlay.h"
#include "stage/render/Assets.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/MeshRenderer.h"

namespace hc {
namespace {

namespace fs = std::filesystem;

// Loads real figures, clips and meshes from the data folder and checks them against the match's
// samples, the original meshes or simple geometry. The tests pose a figure by setting a clip's
// time and calling Sample, or run the world in fixed steps where motion depends on what came
// before. Positions are mostly compared relative to a bone or the head, so that the figure's own
// movement drops out. Values of the match are first converted to the stage's vectors with float
// parts.
Vector3 ToStage(const IM::Vector3& v) {
    return {static_cast<float>(v.x), static_cast<float>(v.y), static_cast<float>(v.z)};
}

class FigureTest : public testing::Test {
protected:
    // The member data is declared further down, but it is initialised before this body runs, so
    // the folders can use it.
    FigureTest() {
        DescribeRendering();
        DescribePlay();
        DescribeFigures();
        Templates::Instance().AddFolder(data / "art");
        Assets::Instance().AddFolder(data / "art");
    }
    ~FigureTest() override {
        // The world goes first, so its objects end while the templates and assets still exist.
        World::Destroy();
        Templates::Destroy();
        Assets::Destroy();
    }

    const fs::path data = DataFolder::DefaultFolder();
};

// Pairs a body type of the match with the figure and the folder of clips that show it.
struct Kind {
    core::BodyType type;
    const char* body;
    const char* clips;
};

// A match computes with samples of the clips. At every sample of every clip, the figure's root, hand and ball must be
// where the sample has them.
TEST_F(FigureTest, AnimationPositionsEqualThoseOfMatchEngine) {
    constexpr float kLimit = 0.03f;
    AnimationSampleManager samples;
    for (const Kind& kind : {Kind{core::BodyType::BT_NORMAL, "slim", "tongyong-nv"},
                             Kind{core::BodyType::BT_FAT, "broad", "tongyong-nan"}}) {
        // The tables count from 0, but the file names use the value of the enum, hence the 1 that
        // is taken away here and added again for the name.
        const auto index = static_cast<size_t>(kind.type) - 1;
        samples.ReadConfigB(index, ReadFile(data / Format("AnimationSampleB{0}.bytes", index + 1)).value());
        SceneObject& figure = *Instantiate(Format("Object/Player/body/body_{0}", kind.body));
        ClipPlayer& player = *figure.GetComponent<ClipPlayer>();
        const Transform& root = figure.Find("root")->transform;
        const Transform& hand = figure.FindDeep("Bip001 R Hand")->transform;
        const Transform& ball = figure.Find("root/ball")->transform;

        // Starts anew for each body, so the check at the end fails if either folder holds too few
        // clips, instead of passing with nothing compared.
        size_t compared = 0;
        for (const auto& file : fs::directory_iterator(data / "art/Object/Player" / kind.clips / "animation")) {
            const std::string name = file.path().stem();
            // Looks up the sample by the clip's file name, so a clip without samples stops the
            // test.
            const AnimData* const known = samples.GetAnimData(kind.type, Name(name));
            ASSERT_NE(known, nullptr) << name;
            ClipState& state = player.AddClip(Clip::Read(name, ReadFile(file.path()).value()));
            player.Play(name);
            for (const SampleData& sample : known->sampleDatas) {
                // The time is set by hand and Sample applies the pose at once. No frame runs, so
                // the pose is exactly that of the sample's time.
                state.time = static_cast<float>(sample.time);
                player.Sample();
                // Despite its name, this expects the two positions to agree within kLimit.
                const auto differs = [&](SampleNode node, const Vector3& seen, const Vector3& computed) {
                    EXPECT_LT(Distance(seen, computed), kLimit) << name << " " << state.time << " " << EnumText(node);
                };
                const SampleNodeData& way = sample.node(SampleNode::Root);
                differs(SampleNode::Root, root.position(), ToStage(way.position));
                // The figure's root bone is turned by -90 degrees about x. A sample has only its angle about y.
                const Quaternion turned = Quaternion::Euler(-90, static_cast<float>(way.horiAngle), 0);
                EXPECT_LT(Angle(root.rotation(), turned), 0.5f) << name;
                // The samples give hand and ball relative to the root, so the seen positions are
                // converted to the root's space. An error of the root thus shows only in the
                // checks above.
                differs(SampleNode::RHand, root.ToLocal(hand.position()),
                        ToStage(sample.node(SampleNode::RHand).position));
                differs(SampleNode::Ball, root.ToLocal(ball.position()),
                        ToStage(sample.node(SampleNode::Ball).position));
                ++compared;
            }
            // Ends the life of this clip's state, so the reference must not be used after this
            // line.
            player.RemoveClip(name);
        }
        EXPECT_GT(compared, 2000u);
    }
}

TEST_F(FigureTest, PartsHangOnTheFiguresBones) {
    SceneObject& figure = *Instantiate("Object/Player/body/body_slim");
    const size_t parts = figure.childCount();
    // The list that Wear returns must be empty, and the head's three parts become children of the
    // figure.
    EXPECT_EQ(Wear(*Instantiate("Object/Player/head/head_needle/head_needle"), figure), std::vector<std::string>());
    EXPECT_EQ(figure.childCount(), parts + 3);
    const MeshRenderer& hair = *figure.Find("M_Hair")->GetComponent<MeshRenderer>();
    // The hair must follow the figure's own head bone, not one that came with the head's template.
    EXPECT_EQ(hair.bones.at(0), Ref<SceneObject>(figure.FindDeep("Bip001 Head")));

    // In the joined mesh, each bone exists once, and every vertex still follows its own bone.
    std::vector<std::shared_ptr<const Mesh>> meshes;
    for (MeshRenderer* renderer : figure.GetComponentsBelow<MeshRenderer>()) meshes.push_back(renderer->mesh);
    const auto whole = JoinMeshes(meshes);
    EXPECT_LE(whole->bones.size(), 27u);
    // Runs on across all meshes, because the joined mesh holds their vertices one after the other
    // in the same order.
    size_t next = 0;
    for (const auto& mesh : meshes) {
        for (const Vertex& vertex : mesh->vertices) {
            const Vertex& joined = whole->vertices[next++];
            // Joining renumbers the bones, so indices of the two meshes can't be compared, but
            // names can. Only the first bone of each vertex is checked.
            ASSERT_EQ(whole->bones[joined.bones[0]].name, mesh->bones[vertex.bones[0]].name);
        }
    }
    const auto simple = SimplifyMesh(*whole, 0.01f);
    EXPECT_LT(simple->indices.size(), whole->indices.size() / 2);
    EXPECT_NEAR(simple->bounds().radius, whole->bounds().radius, 0.05f);

    const std::string bytes = WriteMeshFile(*whole);
    EXPECT_EQ(ReadMeshFile(bytes)->indices, whole->indices);
    // A file that lacks just its last byte must be refused, not read as a shorter mesh.
    EXPECT_THROW(ReadMeshFile(bytes.substr(0, bytes.size() - 1)), FormatError);
}

// Returns the square of the distance from a point to a triangle.
float SquareToTriangle(const Vector3& point, const Vector3& a, const Vector3& b, const Vector3& c) {
    // If the point is on the inner side of all three edges, the nearest point is inside the triangle, else on an edge.
    const Vector3 normal = Cross(b - a, c - a);
    float least = 1e9f;
    bool isInside = true;
    for (const auto& [from, to] : {std::pair(a, b), {b, c}, {c, a}}) {
        const Vector3 edge = to - from, way = point - from;
        // The cross product of normal and edge points into the triangle. For the corners 0 0 0, 1
        // 0 0 and 0 1 0, the normal is 0 0 1 and the first edge gives 0 1 0, towards the third
        // corner. With the opposite winding the normal turns too, so the test still holds.
        isInside = isInside && Dot(Cross(normal, edge), way) >= 0;
        // The clamp keeps the nearest point between the edge's ends, so a point beyond a corner is
        // measured to that corner.
        const float part = Clamp01(Dot(way, edge) / std::max(Dot(edge, edge), 1e-12f));
        const Vector3 off = way - edge * part;
        least = std::min(least, Dot(off, off));
    }
    // This is the height times the normal's length, which the division below takes out again. With
    // a normal of 0 0 4 and a point 3 above the plane, it is 12, and 144 / 16 = 9 is the square of
    // 3.
    const float height = Dot(point - a, normal);
    return isInside ? height * height / std::max(Dot(normal, normal), 1e-20f) : least;
}

// The simpler versions are made of a figure that stands straight. But their surface must be close to the original's in
// every pose. Otherwise a running player would suddenly look different when he comes nearer.
TEST_F(FigureTest, SimplerVersionsBendLikeTheOriginal) {
    SceneObject& figure = *Instantiate("Object/Player/body/body_slim");
    std::vector<std::shared_ptr<const Mesh>> meshes;
    for (MeshRenderer* renderer : figure.GetComponentsBelow<MeshRenderer>()) meshes.push_back(renderer->mesh);
    const auto whole = JoinMeshes(meshes);
    AddSimplerVersions(*whole, {0.007f, 0.013f});
    ClipPlayer& player = *figure.GetComponent<ClipPlayer>();
    ClipState& state = player.AddClip(
        Clip::Read("driveL", ReadFile(data / "art/Object/Player/tongyong-nv/animation/driveL.motion").value()));
    player.Play("driveL");
    state.time = 0.4f;
    player.Sample();
    // One matrix per bone, in the order of the joined mesh, since vertices refer to bones by
    // index. The simpler meshes are skinned with the same list, so they must keep this order.
    std::vector<Matrix4> bones;
    for (const Mesh::Bone& bone : whole->bones)
        bones.push_back(figure.FindDeep(bone.name)->transform.localToWorld() * bone.fromMesh);

    EXPECT_LT(whole->simpler->simpler->indices.size(), whole->indices.size() / 2);
    std::vector<SkinnedVertex> original;
    SkinVertices(*whole, bones, original);
    // Follows the chain from each version to the next simpler one, until there is none.
    for (const Mesh* mesh = whole->simpler.get(); mesh; mesh = mesh->simpler.get()) {
        std::vector<SkinnedVertex> simpler;
        SkinVertices(*mesh, bones, simpler);
        const auto corner = [&](size_t i) { return simpler[mesh->indices[i]].position; };
        size_t distant = 0;
        float greatest = 0;
        // Measures every original vertex against all triangles of the simpler mesh. Distances to
        // its vertices alone would be too large, because a simplified surface has few of them.
        for (const SkinnedVertex& vertex : original) {
            float least = 1e9f;
            for (size_t k = 0; k < mesh->indices.size(); k += 3)
                least = std::min(least, SquareToTriangle(vertex.position, corner(k), corner(k + 1), corner(k + 2)));
            const float distance = std::sqrt(least);
            // Adds 1 for each vertex that is farther away than the error the mesh states. One in
            // twenty may be, for example 100 of 2000, but none may reach the limit below.
            distant += distance > mesh->error;
            greatest = std::max(greatest, distance);
        }
        EXPECT_LE(distant, original.size() / 20);
        EXPECT_LT(greatest, 0.05f);  // 0.057 or more without the triangles that joints need to bend
    }
}

TEST_F(FigureTest, ABraidSwingsBehindAndStaysOutOfTheHead) {
    SceneObject& head = SceneObject::Create("Head");
    SpringBoneCollider& skull = head.AddComponent<SpringBoneCollider>();
    skull.radius = 0.14f;
    skull.offset = {0, 0.15f, 0};
    SceneObject& braid = *Instantiate("Object/Fashion/braid", &head);
    braid.GetComponent<SpringBone>()->colliders = {&skull};
    const Transform& end = braid.FindDeep("End")->transform;
    World& world = World::Instance();
    // Lets the braid settle for two seconds, so that its resting place can serve as the reference.
    for (int i = 0; i < 120; ++i) world.Frame(1 / 60.0);
    const Vector3 hanging = head.transform.ToLocal(end.position());

    // Works out the skull's centre at each call, because the head moves. The small tolerance
    // allows for rounding on the surface.
    const auto isOutside = [&] {
        return Distance(end.position(), head.transform.ToWorld(skull.offset)) >= skull.radius - 1e-3f;
    };
    // The head moves forward and stops. The end of the braid stays behind, swings through and comes to rest.
    float behind = 0;
    for (int i = 0; i < 30; ++i) {
        // Moves the head before the frame, so the braid reacts to the new place. The steps of 0.1
        // take it to 2.9 in half a second.
        head.transform.set_localPosition({0, 0, static_cast<float>(i) * 0.1f});
        world.Frame(1 / 60.0);
        // The head moves towards positive z, so a braid that lags has a negative difference. The
        // lowest value seen is kept.
        behind = std::min(behind, head.transform.ToLocal(end.position()).z - hanging.z);
        EXPECT_TRUE(isOutside());
    }
    EXPECT_LT(behind, -0.05f);
    for (int i = 0; i < 240; ++i) {
        world.Frame(1 / 60.0);
        EXPECT_TRUE(isOutside());
    }
    // After four more seconds, the end must be back where it hung before, relative to the head.
    EXPECT_NEAR(Distance(head.transform.ToLocal(end.position()), hanging), 0, 0.005f);
}

}  // namespace
}  // namespace hc
