// What a frame draws, as a plain list: the cameras, the light, and for each camera its draw calls in order. Components
// fill it in OnDraw: cameras with AddCamera, renderers and panels with Add.
//
// Finish() then prepares each camera's calls. It culls what lies outside the camera's frustum, adds shadows, and groups
// calls that can be drawn as instances. It drops a camera whose picture a later one clears. A draw backend only
// executes the finished list, and tests compare ToText().
//
// The pointers in the list are valid for one frame.
#pragma once

#include <array>
#include <compare>
#include <cstdint>
#include <memory>
#include <string>
#include <unordered_map>
#include <utility>
#include <vector>

#include "stage/draw/Material.h"
#include "stage/draw/Mesh.h"
#include "stage/maths/Matrix4.h"

namespace hc {

class SceneObject;

// What is drawn later covers what was drawn before, and a touch goes to the last. Compared from top to bottom.
struct DrawOrder {
    int sortingOrder = 0;
    int renderQueue = Material::kOpaqueQueue;
    int panelDepth = 0;   // 0 for what is no widget
    int widgetDepth = 0;  // likewise
    float nearness = 0;   // what lets others through: minus its distance from the camera, filled in for each camera
    bool writesColour = true;  // what fades first only hides its own far side, then it is seen
    uint32_t treeOrder = 0;

    friend auto operator<=>(const DrawOrder&, const DrawOrder&) = default;
};

// What is seen through a window with soft edges, as a panel clips its widgets.
struct ClipRegion {
    Matrix4 toRegion;  // from the world; seen is what comes out between -1 and 1 in x and y
    Vector2 softness;  // how wide the edges fade, in the same measure
};

// What stands on level ground throws its shadow onto it as a flat dark shape. A material asks for one by a
// "_ShadowColor" that isn't clear, with "_LightDir" (towards the light; w is the height of the ground) and
// "_ShadowFalloff".
struct GroundShadow {
    Colour colour = {0, 0, 0, 0};
    Vector3 toLight = Vector3::up;
    float ground = 0;
    float fallOff = 0;  // how much of it fades with each metre from where the object stands

    friend bool operator==(const GroundShadow&, const GroundShadow&) = default;
};

// One light from afar, and what comes from everywhere. Without a light all is seen as it is.
struct SceneLight {
    Vector3 toLight = Vector3::up;
    Colour colour = {0, 0, 0, 1};
    Colour ambient = {1, 1, 1, 1};
    uint32_t shadowLayers = 0;  // whose objects throw this light's shadow
    GroundShadow shadow;
};

struct DrawCall {
    static constexpr size_t kPages = 8;

    const SceneObject* object = nullptr;  // whose it is
    DrawOrder order;                      // Add fills in the render queue and the tree order
    bool isWidget = false;                // widgets keep to their depths; what is blended goes by distance
    bool castsShadow = false;             // if the light or the material has one
    bool isBillboard = false;             // a mesh of particles, whose vertices Vertex.h explains
    bool isForOwnCamera = false;          // seen only by a camera that the same object adds
    uint32_t layers = 1;                  // Add fills in the object's

    const Material* material = nullptr;
    std::array<const Texture*, kPages> pages = {};  // a vertex chooses one; the first is the material's if left out
    const Mesh* mesh = nullptr;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;  // 0 for the whole mesh
    Matrix4 toWorld;          // from the mesh to the world
    Sphere bounds;            // in the world; with a radius of 0 every camera draws it
    uint32_t firstBone = 0;   // in the list's bones
    uint32_t boneCount = 0;
    const ClipRegion* clip = nullptr;
    const Texture* lightmap = nullptr;  // baked light, in place of the scene's; half of white leaves a colour as it is
    Vector4 lightmapPart = {1, 1, 0, 0};  // where this mesh stands in it: its uv2 times x and y, plus z and w
    float faded = 0;                      // Add fills in how much of a solid thing has gone already
    int shadow = -1;                      // Finish adds calls that draw a shadow: its place in the list's shadows

    // A material asks for one by an "_Outline": its colour, and its width in w. The mesh is then drawn twice.
    bool hasOutline() const;
    // What stands behind it must have been drawn before.
    bool isTranslucent() const { return material->isBlended || faded > 0; }
};

// One step of what happens to a camera's whole picture once it is drawn.
struct ImageStep {
    std::shared_ptr<const Texture> from;  // none: the picture
    std::shared_ptr<const Texture> to;    // likewise
    std::shared_ptr<const Material> material;
};

struct CameraView {
    const SceneObject* object = nullptr;
    int depth = 0;  // cameras draw in ascending order, those with a target first
    uint32_t layers = ~0u;
    Matrix4 view;  // from the world to the eye, which looks along +z
    Matrix4 projection;
    Vector4 area = {0, 0, 1, 1};      // of the target: left, bottom, width, height
    const Texture* target = nullptr;  // none: the screen
    bool clearsColour = true;
    bool clearsDepth = true;
    Colour background = {0, 0, 0, 1};

    // Filled by Finish: places in the list's calls, in order of drawing; and how many of them in a row differ only in
    // their places, and so are drawn at once.
    std::vector<uint32_t> calls;
    std::vector<uint32_t> batches;
    std::vector<ImageStep> imageSteps;
};

class DrawList {
public:
    void Clear();
    void AddCamera(CameraView camera);
    // In place of all others.
    void SetOnlyCamera(CameraView camera);
    void SetLight(const SceneLight& light) {
        m_light = light;
        m_hasLight = true;
    }
    bool hasLight() const { return m_hasLight; }
    void Add(DrawCall call);
    // For the picture of the camera on this object, in order of adding.
    void AddImageSteps(const SceneObject& camera, std::vector<ImageStep> steps);
    // Returns the first bone's place, for the call.
    uint32_t AddBones(const std::vector<Matrix4>& bones);
    void Finish();

    const std::vector<CameraView>& cameras() const { return m_cameras; }
    const std::vector<DrawCall>& calls() const { return m_calls; }
    const std::vector<Matrix4>& bones() const { return m_bones; }
    const std::vector<GroundShadow>& shadows() const { return m_shadows; }
    const SceneLight& light() const { return m_light; }

    // All that the cameras draw, with shadows and outlines.
    size_t CountTriangles() const;
    // A line for each camera, and below it one for each batch: what it belongs to, its order, and what it draws.
    std::string ToText() const;

private:
    struct Seen {
        DrawOrder order;
        uint32_t call;
    };
    struct Group {
        uint32_t frame = 0;
        uint32_t treeOrder = 0;
    };
    using MeshAndMaterial = std::pair<const Mesh*, const Material*>;
    struct GroupHash {
        size_t operator()(const MeshAndMaterial& key) const noexcept {
            return reinterpret_cast<size_t>(key.first) * 31 + reinterpret_cast<size_t>(key.second) / 16;
        }
    };

    void DropCoveredCameras();
    void GroupAlike();
    void AddShadows();
    int ShadowOf(const DrawCall& call);
    void FillCamera(CameraView& camera);

    std::vector<CameraView> m_cameras;
    std::vector<DrawCall> m_calls;
    std::vector<Matrix4> m_bones;
    std::vector<GroundShadow> m_shadows;
    std::vector<std::pair<const SceneObject*, std::vector<ImageStep>>> m_imageSteps;
    SceneLight m_light;
    bool m_hasLight = false;

    // Kept from frame to frame only to save the work of making them.
    std::unordered_map<MeshAndMaterial, Group, GroupHash> m_groups;
    uint32_t m_frame = 0;
    std::vector<Seen> m_seen;
};

}  // namespace hc
