// Tests what cameras see, and the draw list that results from it.
#include "StageTest.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Picture.h"
#include "stage/objects/Templates.h"
#include "stage/render/Assets.h"
#include "stage/render/Camera.h"
#include "stage/render/DescribeRendering.h"
#include "stage/render/Light.h"
#include "stage/render/MeshRenderer.h"
#include "stage/render/Quality.h"
#include "tests/base/TemporaryFolder.h"

namespace hc {
namespace {

// Builds small scenes of cameras, shapes and lights, then compares projected points or the
// resulting draw calls with values worked out by hand. The fixture's helpers add objects to the
// one World, and Frame() advances it and returns its draw list as text. Other tests need no frame:
// they look up meshes, materials and textures by name through the shared Assets instance, which is
// destroyed after each fixture test. EXPECT_AT is variadic because the preprocessor splits a
// braced vector at its commas; __VA_ARGS__ joins it again.
#define EXPECT_AT(point, ...) EXPECT_NEAR(Distance(point, Vector3 __VA_ARGS__), 0, 2e-3f)

class RenderTest : public StageTest {
protected:
    // The numbers expected below depend on this screen size: views are twice as wide as high, and
    // 100 rows turn distances into pixels.
    RenderTest() {
        DescribeRendering();
        world.screenSize = {200, 100};
    }
    // Otherwise the next test could still find this test's assets by name.
    ~RenderTest() override { Assets::Destroy(); }

    Camera& AddCamera(const char* name, const char* tag = "") {
        SceneObject& object = SceneObject::Create(name);
        if (*tag) object.tag = Tag(tag);
        return object.AddComponent<Camera>();
    }
    // The mesh name serves twice, as the object's name and, behind "Shape/", as the asset's.
    // Shapes given the same material share it, so a later change to it reaches them all.
    MeshRenderer& AddShape(const char* mesh, const std::shared_ptr<Material>& material, const Vector3& place) {
        MeshRenderer& shape = SceneObject::Create(mesh).AddComponent<MeshRenderer>();
        shape.mesh = Assets::Instance().mesh(std::string("Shape/") + mesh);
        shape.material = material;
        shape.transform().set_localPosition(place);
        return shape;
    }
    std::string Frame() {
        world.Frame(0.02);
        return world.drawList().ToText();
    }

    World& world = World::Instance();
};

TEST_F(RenderTest, CameraConvertsBetweenWorldAndScreenPositions) {
    Camera& eye = AddCamera("Eye");
    eye.fieldOfView = 90;
    eye.transform().set_local({0, 0, -10}, Quaternion::identity, {5, 5, 5});  // the object's scale must not matter
    EXPECT_AT(eye.WorldToViewport({0, 0, 0}), {0.5f, 0.5f, 10});
    // At distance 10, a 90 degree lens shows 10 units up and down and, on this screen, 20 to each
    // side. So this is the upper left corner: viewport positions start at the bottom left, and z
    // is the distance in front of the camera.
    EXPECT_AT(eye.WorldToViewport({-20, 10, 0}), {0, 1, 10});
    EXPECT_LT(eye.WorldToViewport({0, 0, -11}).z, 0);

    // The right half of the screen: 100 by 100 pixels.
    eye.area = {0.5f, 0, 0.5f, 1};
    // The square area narrows the view to 10 units on each side, which puts this point in the
    // area's lower left corner. Its pixels begin at 200 * 0.5 = 100.
    EXPECT_AT(eye.WorldToScreen({-10, -10, 0}), {100, 0, 10});

    // An oblique rotation involves all axes, so a conversion back that is not the exact inverse
    // shows up in both projections.
    eye.transform().set_localEulerAngles({20, 130, 5});
    for (const bool isOrthographic : {false, true}) {
        eye.isOrthographic = isOrthographic;
        const Vector3 point = eye.ViewportToWorld({0.2f, 0.7f, 6});
        EXPECT_AT(eye.WorldToViewport(point), {0.2f, 0.7f, 6});
        EXPECT_AT(eye.ScreenToWorld(eye.WorldToScreen(point)), {point.x, point.y, point.z});
    }
}

TEST_F(RenderTest, WorldPositionIsConvertedToUiPosition) {
    SceneObject& root = SceneObject::Create("Root");
    root.transform.set_localScale(Vector3::one * (2 / 1000.0f));
    SceneObject& hud = SceneObject::Create("HUD", &root);
    hud.transform.set_localPosition({100, 0, -50});

    Camera& widgets = AddCamera("Widgets");
    widgets.isOrthographic = true;
    widgets.layers = Layer("GUI");
    EXPECT_FALSE(PointToUi({0, 2, 0}, hud.transform)) << "There is no main camera yet.";

    Camera& eye = AddCamera("Eye", "MainCamera");
    eye.fieldOfView = 90;
    eye.layers = ~LayerMask(Layer("GUI"));
    eye.transform().set_localPosition({0, 0, -4});
    const std::optional<Vector3> place = PointToUi({0, 2, 0}, hud.transform);
    ASSERT_TRUE(place);
    // The eye sees 4 units up and down at this distance, so height 2 is a quarter of the screen
    // above the middle. That is 250 of the 1000 UI units. The result is relative to the HUD, hence
    // x = 0 - 100, while z is 0 in spite of the HUD's own -50.
    EXPECT_AT(*place, {-100, 250, 0});
    EXPECT_FALSE(PointToUi({0, 0, -5}, hud.transform)) << "It is behind the eye.";
}

TEST_F(RenderTest, DrawListCullsAndBatchesObjectsAndAddsShadows) {
    AddCamera("Eye").transform().set_localPosition({0, 1, -10});
    const auto wood = std::make_shared<Material>();
    const auto steel = std::make_shared<Material>();
    const auto glass = std::make_shared<Material>();
    glass->renderQueue = Material::kBlendedQueue;
    glass->isBlended = true;
    AddShape("Cube", wood, {0, 0, 0});
    AddShape("Cube", steel, {1, 0, 0});
    AddShape("Cube", wood, {2, 0, 0});
    AddShape("Cube", wood, {0, 0, -12});  // behind the eye
    AddShape("Cube", wood, {60, 0, 0});   // outside the image
    AddShape("Sphere", glass, {0, 0, 4});
    // The two visible wooden cubes share one call although the steel cube was added between them.
    // The blended sphere comes last because of its higher queue.
    EXPECT_EQ(Frame(),
              "Eye\n"
              "    Cube: order 0, queue 2000, depth 0/0, Unlit/Texture, 12 triangles, 2 times\n"
              "    Cube: order 0, queue 2000, depth 0/0, Unlit/Texture, 12 triangles\n"
              "    Sphere: order 0, queue 3000, depth 0/0, Unlit/Texture, 768 triangles\n");

    // If there is a light, the shadows of opaque objects get draw calls, too. Shadows outside the image are culled, but
    // a cube outside the image can still cast one into it.
    Light& sun = SceneObject::Create("Sun").AddComponent<Light>();
    // The light falls at 45 degrees, so a shadow moves one unit sideways for each unit down. From
    // x 30 and height 25 it reaches height 0 at x 5, inside the image.
    sun.transform().set_localEulerAngles({45, -90, 0});
    AddShape("Cube", steel, {30, 25, 5});
    world.FindComponents<MeshRenderer>()[1]->castsShadows = false;
    const std::string shaded = Frame();
    EXPECT_NE(shaded.find("queue 2400, depth 0/0, shadow, 12 triangles, 2 times\n"), std::string::npos) << shaded;
    // The newline directly after "triangles" matters: it matches a single shadow but not a batch,
    // which ends in "2 times".
    EXPECT_NE(shaded.find("queue 2400, depth 0/0, shadow, 12 triangles\n"), std::string::npos) << shaded;

    // Without the light's shadows, only a material that defines its own shadow has one.
    sun.shadows = LightShadows::None;
    wood->SetValue(Name("_ShadowColor"), {0, 0, 0, 0.4f});
    wood->SetValue(Name("_LightDir"), {0.6f, 1, -1, 0});
    const std::string own = Frame();
    // The wooden cubes share the material changed above, so their shadows are still batched. Steel
    // has no such values and loses its shadow.
    EXPECT_NE(own.find("shadow, 12 triangles, 2 times\n"), std::string::npos) << own;
    EXPECT_EQ(own.find("shadow, 12 triangles\n"), std::string::npos) << own;
}

TEST_F(RenderTest, SmallObjectsAreDrawnWithSimplerMeshes) {
    // With 100 rows and this lens, a metre has 100 pixels at a distance of one metre. So the errors are 2 and 4 pixels.
    Camera& eye = AddCamera("Eye");
    eye.fieldOfView = 2 * std::atan(0.5f) * kRadToDeg;
    // Only the index count and the error matter here. The indices are all zero, which is valid
    // with three vertices.
    const auto makeMesh = [](size_t triangles, float error) {
        const auto mesh = std::make_shared<Mesh>();
        mesh->vertices.resize(3);
        mesh->indices.resize(triangles * 3);
        mesh->error = error;
        return mesh;
    };
    const auto mesh = makeMesh(30, 0), simpler = makeMesh(20, 0.02f), simplest = makeMesh(10, 0.04f);
    simpler->simpler = simplest;
    mesh->simpler = simpler;
    MeshRenderer& figure = AddShape("Cube", std::make_shared<Material>(), {});
    figure.mesh = mesh;
    SceneObject::Create("Sun").AddComponent<Light>().transform().set_localEulerAngles({90, 0, 0});

    struct Case {
        float distance;
        size_t triangles, inShadow;
    };
    // A failed ASSERT_EQ leaves only this lambda, before the calls are indexed, and the loop goes
    // on with the next case. The figure is calls[0] and its shadow calls[1], since shadows have
    // the later queue.
    const auto expect = [&](const Case& expected) {
        figure.transform().set_localPosition({0, 0, expected.distance});
        Frame();
        const std::vector<DrawCall>& calls = world.drawList().calls();
        ASSERT_EQ(calls.size(), 2u);
        EXPECT_EQ(calls[0].indexCount / 3, expected.triangles) << expected.distance;
        EXPECT_EQ(calls[1].indexCount / 3, expected.inShadow) << expected.distance;
    };
    // At distance 2 the errors are 1 and 2 pixels: the image still needs the full mesh, but the
    // shadow accepts 1 pixel. At distance 3 they are about 0.67 and 1.33, so the image takes the
    // 20 triangles and the shadow the 10.
    for (const Case& expected : {Case{1, 30, 30}, {2, 30, 20}, {3, 20, 10}, {6, 10, 10}}) expect(expected);
    // The camera that shows it largest decides.
    AddCamera("Near").transform().set_localPosition({0, 0, 5});
    // The first camera alone would choose 10 triangles at distance 6, but the new one is only 1
    // away.
    expect({6, 30, 30});
}

TEST(Quality, IsLowWithoutAGraphicsCardUnlessSomebodyAsks) {
    EXPECT_FALSE(Quality::For("llvmpipe (LLVM 15.0.6, 256 bits)", "").usesMultisampling);
    EXPECT_TRUE(Quality::For("llvmpipe (LLVM 15.0.6, 256 bits)", "high").usesMultisampling);
    // Asking for "high" on a software renderer brings back multisampling, but not the fine
    // filtering.
    EXPECT_FALSE(Quality::For("llvmpipe (LLVM 15.0.6, 256 bits)", "high").filtersFinely);
    EXPECT_TRUE(Quality::For("Mali-G78", "").usesMultisampling);
    EXPECT_TRUE(Quality::For("Mali-G78", "").filtersFinely);
    EXPECT_FALSE(Quality::For("Mali-G78", "low").usesMultisampling);
    EXPECT_TRUE(Quality::For("llvmpipe (LLVM 15.0.6, 256 bits)", "").beginsWithBlue);
    // Unlike multisampling, this follows from the renderer's name and not from the requested
    // quality.
    EXPECT_FALSE(Quality::For("Mali-G78", "low").beginsWithBlue);
}

TEST_F(RenderTest, OwnMaterialsLeaveOthersAlone) {
    const auto shared = std::make_shared<Material>();
    MeshRenderer& a = AddShape("Cube", shared, {});
    MeshRenderer& b = AddShape("Cube", shared, {});
    a.OwnMaterial().shader = "Unlit/Color";
    // The second call must continue with the same copy. Starting again from the shared material
    // would lose the shader set above.
    a.OwnMaterial().renderQueue = 2001;
    EXPECT_EQ(a.material->shader, "Unlit/Color");
    EXPECT_EQ(a.material->renderQueue, 2001);
    EXPECT_EQ(b.material->shader, "Unlit/Texture");
    EXPECT_EQ(b.material, shared);
}

TEST_F(RenderTest, TemplatesReferToAssetsByName) {
    Assets::Instance().Add("Court/Steel", std::make_shared<Material>());
    // The material is written in lower case on purpose, as names are matched regardless of case.
    // The unknown mesh must only be logged, leaving the rest of the template usable.
    Templates::Instance().Add("Hoop", R"(
        <object name="Hoop">
            <MeshRenderer mesh="Shape/Ring" material="court/steel"/>
            <object name="Eye"><Camera layers="-GUI"/></object>
            <object name="Lost"><MeshRenderer mesh="Court/Lost"/></object>
        </object>)");
    const SceneObject* const hoop = Templates::Instance().Find("Hoop");
    ASSERT_TRUE(hoop);
    EXPECT_TRUE(hoop->GetComponent<MeshRenderer>()->mesh);
    EXPECT_EQ(hoop->GetComponent<MeshRenderer>()->material, Assets::Instance().material("Court/Steel"));
    EXPECT_FALSE(hoop->Find("Eye")->GetComponent<Camera>()->layers.Contains(Layer("GUI")));
    const std::string log = TakeLog();
    EXPECT_NE(log.find("Lost"), std::string::npos) << log;
    EXPECT_NE(log.find("There is no mesh \"Court/Lost\"."), std::string::npos) << log;
    // The fixture's own destructor destroys only the Assets, so the templates have to go here.
    Templates::Destroy();
}

TEST_F(RenderTest, AssetsComeFromFiles) {
    const TemporaryFolder folder;
    // The face mixes the ways to write a corner: with and without a texture position, and as -1,
    // which counts back from the last vertex.
    WriteFile(folder / "Court/Flag.obj",
              "# a flag\nv 0 0 0\nv 2 0 0\nv 2 1 0\nv 0 1 0\nvt 0 0\nvn 0 0 1\n"
              "f 1/1/1 2/1/1 3//1 -1\n");
    WriteFile(folder / "Court/Broken.obj", "v 0 0 0\nf 1 2 3\n");
    Picture picture = {2, 1, {255, 0, 0, 255, 0, 0, 255, 128}};
    WriteFile(folder / "Court/Cloth.png", picture.ToPng());
    WriteFile(
        folder / "Court/Flag.material",
        R"(<material shader="Lit/Texture" renderQueue="2001" _MainTex="court/cloth" _Color="#FF0000" _Wind="1 0 0.5 2"/>)");
    Assets& assets = Assets::Instance();
    assets.AddFolder(folder.path());

    const std::shared_ptr<const Mesh> flag = assets.mesh("COURT/flag");
    // The four corners become a fan of two triangles around the first one.
    EXPECT_EQ(flag->indices, (std::vector<uint32_t>{0, 1, 2, 0, 2, 3}));
    // Loading mirrors x, turns v upside down (0 becomes 1) and stores normals as signed bytes,
    // with 1 as 127.
    EXPECT_AT(flag->vertices[2].position, {-2, 1, 0});
    EXPECT_EQ(flag->vertices[0].uv, (Vector2{0, 1}));
    EXPECT_EQ(flag->vertices[2].normal, (std::array<int8_t, 3>{0, 0, 127}));
    // The face names vertices 2 and 3, but the file has only one. AddFolder() did not throw for
    // it; the error appears when the mesh is requested.
    EXPECT_THROW(assets.mesh("Court/Broken"), FormatError);

    const std::shared_ptr<Material> cloth = assets.material("Court/Flag");
    EXPECT_EQ(cloth->shader, "Lit/Texture");
    EXPECT_EQ(cloth->renderQueue, 2001);
    // A colour without an alpha part is opaque.
    EXPECT_EQ(cloth->value(Name("_Color")), (Vector4{1, 0, 0, 1}));
    EXPECT_EQ(cloth->value(Name("_Wind")), (Vector4{1, 0, 0.5f, 2}));
    EXPECT_EQ(cloth->texture(Name("_MainTex")), assets.texture("Court/Cloth"));
    // The half transparent second pixel shows that colours and alpha survive the PNG unchanged.
    EXPECT_EQ(assets.texture("Court/Cloth")->pixels(), picture.pixels);
}

}  // namespace
}  // namespace hc
