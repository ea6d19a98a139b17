// Tests the draw list of a frame, as text: what each camera draws, and in which order.
#include "StageTest.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Texture.h"

namespace hc {
namespace {

// Stands in for a camera: in each draw pass it hands the list a view built from its fields, so a
// field changed between two frames counts from the next frame on.
class Eye : public Component {
public:
    int depth = 0;
    uint32_t layers = ~0u;
    bool clearsColour = true;

protected:
    void OnDraw(DrawList& list) override {
        CameraView view;
        view.object = &object();
        view.depth = depth;
        view.layers = layers;
        view.clearsColour = clearsColour;
        view.view = transform().worldToLocal();
        list.AddCamera(view);
    }
};

// Submits one draw call per frame. The call holds pointers to the component's own material and
// mesh, so the shape has to live as long as the list is used.
class Shape : public Component {
public:
    DrawCall call;
    Material material;
    Mesh mesh;

protected:
    // Three indices make one triangle, which is the count in each line of the expected text.
    void OnCreated() override { mesh.indices = {0, 1, 2}; }
    void OnDraw(DrawList& list) override {
        // Only these four members are set anew in each frame. What a test puts into call.order and
        // call.isWidget stays.
        call.object = &object();
        call.material = &material;
        call.mesh = &mesh;
        call.toWorld = transform().localToWorld();
        list.Add(call);
    }
};

TEST_F(StageTest, EachCameraDrawsItsLayersInOrder) {
    Layer::Define("GUI");
    Eye& uiEye = SceneObject::Create("UI eye").AddComponent<Eye>();
    // This camera is created first but has the greater depth, so its part of the text must come
    // second.
    uiEye.depth = 1;
    uiEye.clearsColour = false;
    uiEye.layers = Layer("GUI").mask();
    Eye& eye = SceneObject::Create("Eye").AddComponent<Eye>();
    eye.layers = Layer().mask();
    eye.transform().set_localPosition({0, 0, -10});

    const auto add = [](const char* name, int queue, float z) -> Shape& {
        Shape& shape = SceneObject::Create(name).AddComponent<Shape>();
        shape.material.renderQueue = queue;
        shape.material.isBlended = queue == Material::kBlendedQueue;
        shape.transform().set_localPosition({0, 0, z});
        return shape;
    };
    const auto addWidget = [&](const char* name, int panelDepth, int widgetDepth) -> Shape& {
        Shape& widget = add(name, Material::kBlendedQueue, 0);
        widget.object().layer = Layer("GUI");
        widget.call.isWidget = true;
        widget.call.order.panelDepth = panelDepth;
        widget.call.order.widgetDepth = widgetDepth;
        return widget;
    };
    // The near smoke is added first on purpose. The camera stands at z = -10, so the far smoke is
    // 15 away and the near one 11, and blended shapes must be drawn from far to near.
    add("Near smoke", Material::kBlendedQueue, 1);
    add("Far smoke", Material::kBlendedQueue, 5);
    const auto wood = std::make_shared<Texture>("Wood", 8, 8);
    add("Court", Material::kOpaqueQueue, 9).material.SetTexture(Name("_MainTex"), wood);
    add("Hoop", Material::kOpaqueQueue, 2);
    // The widgets are added out of order, too. Panel depth counts before widget depth, giving 1/3,
    // 1/8, 100/0, and sortingOrder outranks both: the last widget has depth 0/0, yet is drawn at
    // the end.
    addWidget("Popup", 100, 0);
    addWidget("Text", 1, 8);
    addWidget("Frame", 1, 3);
    addWidget("Always on top", 0, 0).call.order.sortingOrder = 1;

    World::Instance().Frame(0.02);
    EXPECT_EQ(World::Instance().drawList().ToText(),
              "Eye\n"
              "    Court: order 0, queue 2000, depth 0/0, Unlit/Texture Wood, 1 triangles\n"
              "    Hoop: order 0, queue 2000, depth 0/0, Unlit/Texture, 1 triangles\n"
              "    Far smoke: order 0, queue 3000, depth 0/0, Unlit/Texture, 1 triangles\n"
              "    Near smoke: order 0, queue 3000, depth 0/0, Unlit/Texture, 1 triangles\n"
              "UI eye\n"
              "    Frame: order 0, queue 3000, depth 1/3, Unlit/Texture, 1 triangles\n"
              "    Text: order 0, queue 3000, depth 1/8, Unlit/Texture, 1 triangles\n"
              "    Popup: order 0, queue 3000, depth 100/0, Unlit/Texture, 1 triangles\n"
              "    Always on top: order 1, queue 3000, depth 0/0, Unlit/Texture, 1 triangles\n");
    // Four shapes and four widgets, with one triangle each.
    EXPECT_EQ(World::Instance().drawList().CountTriangles(), 8u);

    // If a later camera clears the screen, what it would erase isn't drawn.
    uiEye.clearsColour = true;
    World::Instance().Frame(0.02);
    EXPECT_TRUE(World::Instance().drawList().ToText().starts_with("UI eye\n"));
}

}  // namespace
}  // namespace hc
