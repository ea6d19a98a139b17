// What a frame draws, as a plain list: the cameras, the light, and for each camera its draw calls in order. Components
// fill it in OnDraw: cameras with AddCamera, renderers and panels with Add.
//
// Finish() then prepares each camera's calls. It culls what lies outside the camera's frustum, replaces the meshes of
// small objects by simpler ones, adds shadows, and groups calls that can be drawn as instances. It removes cameras
// whose whole image a later camera clears. A draw backend only executes the finished list, and tests compare ToText().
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

// The sort key of a draw call: the first member that differs decides. Calls are drawn in ascending order, so later ones
// cover earlier ones. Of several widgets under a finger, the last one receives the touch.
struct DrawOrder {
    int sortingOrder = 0;
    int renderQueue = Material::kOpaqueQueue;
    int panelDepth = 0;        // 0 for all but widgets
    int widgetDepth = 0;       // 0 for all but widgets
    float nearness = 0;        // of translucent calls: minus the distance from the camera, set for each camera
    bool writesColour = true;  // false for the depth pre-pass of a fading mesh, which hides the mesh's own far side
    uint32_t treeOrder = 0;
    bool isMirrored = false;  // by a negative scale; mirrored copies of a mesh form a batch of their own

    friend auto operator<=>(const DrawOrder&, const DrawOrder&) = default;
};

// A clip rectangle with soft edges, for the widgets of a panel.
struct ClipRegion {
    Matrix4 toRegion;  // from the world to the rectangle, which reaches from -1 to 1 in x and y
    Vector2 softness;  // width of the soft edges, in the same units

    friend bool operator==(const ClipRegion&, const ClipRegion&) = default;
};

// A flat shadow that a mesh casts onto level ground. A material can replace the light's shadow with three values:
// "_ShadowColor" (its alpha must be above 0), "_LightDir" (the direction to the light; w is the height of the ground)
// and "_ShadowFalloff".
struct GroundShadow {
    Colour colour = {0, 0, 0, 0};
    Vector3 toLight = Vector3::up;
    float ground = 0;
    float fallOff = 0;  // how much of its strength the shadow loses with each metre from the object's position

    friend bool operator==(const GroundShadow&, const GroundShadow&) = default;
};

// A directional light, and the ambient light. The default values are for a scene without a light: only white ambient
// light, in which everything shows its own colours.
struct SceneLight {
    Vector3 toLight = Vector3::up;
    Colour colour = {0, 0, 0, 1};
    Colour ambient = {1, 1, 1, 1};
    uint32_t shadowLayers = 0;  // layers whose objects cast this light's shadow
    GroundShadow shadow;

    friend bool operator==(const SceneLight&, const SceneLight&) = default;
};

struct DrawCall {
    static constexpr size_t kPages = 8;

    const SceneObject* object = nullptr;  // the object that this call draws
    DrawOrder order;                      // Add() sets its renderQueue, treeOrder and isMirrored
    bool isWidget = false;                // sorted by its depths; all other translucent calls are sorted by distance
    bool castsShadow = false;             // onto the ground, if the light or the material has a GroundShadow
    bool isBillboard = false;             // its vertices turn towards the camera, as Vertex.h explains
    bool isForOwnCamera = false;          // drawn only by a camera on the same object
    uint32_t layers = 1;                  // set by Add(): the object's layer, as a bit mask

    const Material* material = nullptr;
    std::array<const Texture*, kPages> pages = {};  // textures by Vertex::page; [0] defaults to "_MainTex"
    const Mesh* mesh = nullptr;
    uint32_t firstIndex = 0;
    uint32_t indexCount = 0;  // 0 for the whole mesh
    Matrix4 toWorld;          // from the mesh to the world
    Sphere bounds;            // in the world; a call whose radius is 0 is never culled
    uint32_t firstBone = 0;   // index into the list's bones
    uint32_t boneCount = 0;
    const ClipRegion* clip = nullptr;
    const Texture* lightmap = nullptr;  // baked light, which replaces the scene's; 50% grey leaves a colour as it is
    Vector4 lightmapScaleOffset = {1, 1, 0, 0};  // the mesh's part of the lightmap: uv2 times x and y, plus z and w
    float faded = 0;                             // set by Add(): how far an opaque mesh has faded away, from 0 to 1
    int shadow = -1;  // only in calls that Finish() adds to draw a shadow: index into the list's shadows

    // Whether the mesh has an outline, and so is drawn twice. The material sets it with "_Outline" (x, y and z: colour;
    // w: width).
    bool hasOutline() const;
    // Whether the mesh is drawn without its back faces, because its material sets "_Closed" or "_Outline".
    bool isClosed() const;
    // Whether the background shows through, so that everything behind this mesh must be drawn before it.
    bool isTranslucent() const { return material->isBlended || faded > 0; }
};

// One step of a camera's post-processing: it draws one texture into another.
struct PostProcessStep {
    std::shared_ptr<const Texture> from;  // nullptr for the camera's image
    std::shared_ptr<const Texture> to;    // nullptr for the camera's image
    std::shared_ptr<const Material> material;
};

struct CameraView {
    const SceneObject* object = nullptr;
    int depth = 0;  // cameras with a target draw first; both kinds draw in ascending order of depth
    uint32_t layers = ~0u;
    Matrix4 view;  // from the world to the camera's own space, in which it looks along +z
    Matrix4 projection;
    Vector4 area = {0, 0, 1, 1};      // part of the target to draw into, from 0 to 1: left, bottom, width, height
    float rows = 1080;                // height of this part in pixels
    const Texture* target = nullptr;  // nullptr for the screen
    bool clearsColour = true;
    bool clearsDepth = true;
    Colour background = {0, 0, 0, 1};

    // Filled by Finish(). `calls` has the indices of this camera's draw calls in DrawList::calls(), in drawing order.
    // `batches` has the lengths of the groups into which they are divided: calls of a group differ only in their
    // transforms, and are drawn together as instances.
    std::vector<uint32_t> calls;
    std::vector<uint32_t> batches;
    std::vector<PostProcessStep> postProcessSteps;
};

class DrawList {
public:
    void Clear();
    void AddCamera(CameraView camera);
    // Adds a camera, and removes all others.
    void SetOnlyCamera(CameraView camera);
    void SetLight(const SceneLight& light) {
        m_light = light;
        m_hasLight = true;
    }
    bool hasLight() const { return m_hasLight; }
    void Add(DrawCall call);
    // Adds post-processing steps for the image of the camera on this object. They run in the order in which they were
    // added.
    void AddPostProcessSteps(const SceneObject& camera, std::vector<PostProcessStep> steps);
    // Adds the bone matrices of a mesh, and returns the index of the first one, for DrawCall::firstBone.
    uint32_t AddBones(const std::vector<Matrix4>& bones);
    void Finish();

    const std::vector<CameraView>& cameras() const { return m_cameras; }
    const std::vector<DrawCall>& calls() const { return m_calls; }
    const std::vector<Matrix4>& bones() const { return m_bones; }
    const std::vector<GroundShadow>& shadows() const { return m_shadows; }
    const SceneLight& light() const { return m_light; }

    // Counts the triangles that all cameras draw, with shadows and outlines.
    size_t CountTriangles() const;
    // Lists each camera, and below it each of its batches: object, order, shader, textures and number of triangles.
    std::string ToText() const;

private:
    friend class FrameRecord;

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

    // Returns the matrix from the mesh to the world. For a mesh with bones, this is the matrix of its first bone.
    const Matrix4& PlaceOf(const DrawCall& call) const;
    void DropCoveredCameras();
    void UseSimplerMesh(DrawCall& call, float mostPixels) const;
    float PixelsPerMetre(const DrawCall& call) const;
    void GroupInstances();
    void AddShadows();
    int ShadowOf(const DrawCall& call);
    void CullAndBatch(CameraView& camera);

    std::vector<CameraView> m_cameras;
    std::vector<DrawCall> m_calls;
    std::vector<Matrix4> m_bones;
    std::vector<GroundShadow> m_shadows;
    std::vector<std::pair<const SceneObject*, std::vector<PostProcessStep>>> m_postProcessSteps;
    SceneLight m_light;
    bool m_hasLight = false;

    // `m_groups` and `m_seen` are members only to save allocations. A group is out of date if its `frame` isn't
    // `m_frame`.
    std::unordered_map<MeshAndMaterial, Group, GroupHash> m_groups;
    uint32_t m_frame = 0;
    std::vector<Seen> m_seen;
};

}  // namespace hc
