// Draws a frame's DrawList with OpenGL ES 3. The list determines what is drawn, and in which order. The window's
// OpenGL context must be current for as long as the GlBackend exists.
//
// Meshes and textures are uploaded when they are first drawn, and again after each change.
#pragma once

#include <array>
#include <cstdint>
#include <map>
#include <memory>
#include <string>
#include <unordered_map>

#include "stage/draw/FrameRecord.h"
#include "stage/draw/Picture.h"
#include "stage/draw/Skinning.h"
#include "stage/objects/World.h"
#include "stage/render/GlProgram.h"
#include "stage/render/Quality.h"

namespace hc {

class Material;
class Mesh;
class GpuResource;
class Texture;
struct CameraView;
struct DrawCall;
struct SceneLight;

class GlBackend : public IDrawBackend {
public:
    GlBackend();
    ~GlBackend() override;
    GlBackend(const GlBackend&) = delete;
    GlBackend& operator=(const GlBackend&) = delete;

    void Show(const DrawList& list) override;

    Picture Read(const Texture* target = nullptr) override;

    // Set by the window: whether Show() draws nothing if the image would be the same as the last one.
    bool skipsRepeats = false;
    // Returns how many images have been drawn.
    uint32_t imageCount() const { return m_imageCount; }

    // Both are in pixels, and set by the window. `letterbox` is the width of each black bar at the left and
    // right, and the height of each at the top and bottom.
    Vector2 windowSize;
    Vector2 letterbox;

private:
    struct Loaded {
        uint32_t version = ~0u;
        std::weak_ptr<const void> life;
    };
    struct LoadedMesh : Loaded {
        unsigned layout = 0, vertices = 0, indices = 0;
    };
    struct LoadedTexture : Loaded {
        unsigned texture = 0;
        bool isSurface = false;    // shown on a surface in the scene, not on a widget
        unsigned framebuffer = 0;  // framebuffer that draws directly into the texture
        // The framebuffer into which cameras draw, and its renderbuffers. Without multisampling, `cameraFramebuffer` is
        // the same as `framebuffer`. With multisampling, it is a second framebuffer, which is then resolved into the
        // texture.
        unsigned cameraFramebuffer = 0, colour = 0, depth = 0;
    };

    // The scene's light as one camera sees it on figures, for the Toon shaders.
    struct FigureLight {
        Vector3 toLight;  // needn't have the length 1
        Vector3 lit;      // colour of the lit side
        Vector4 rim;      // xyz: strength of the bright rim, for each colour; w: how near to the silhouette it begins
    };

    // A part of a texture in pixels, as OpenGL counts them.
    struct Area {
        int left, low, right, high;
    };

    bool Repeats(const DrawList& list);
    void UploadTransforms(const DrawList& list);
    void SkinMeshes(const DrawList& list);
    static FigureLight LightFigures(const SceneLight& light, const CameraView& camera);
    void DrawCamera(const DrawList& list, const CameraView& camera, size_t firstTransform, bool isLast);
    void Clear(const CameraView& camera, const Texture& target);
    void DrawBatch(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count);
    void DrawPage(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count);
    void DrawMesh(const DrawCall& call, size_t firstTransform, uint32_t count);
    size_t CallsToSmooth(const DrawList& list, const CameraView& camera) const;
    void SmoothEdges(const DrawList& list, const CameraView& camera, size_t firstTransform);
    Area AreaToSmooth(const DrawList& list, const CameraView& camera) const;
    void RunPostProcessing(const DrawList& list, const CameraView& camera);
    void DrawOutline(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count, float margin);
    void UseProgram(const DrawList& list, const DrawCall& call, GlProgram::Kind::Look look);
    void UseMaterial(const Material& material);
    void UseBlending(const DrawCall& call);
    void BindPage(const DrawCall& call);
    void BindTexture(int unit, const Texture* texture);
    void SetAnisotropy(const Texture& texture, bool isSurface);
    const Texture& TargetOf(const CameraView& camera) const;
    LoadedTexture& LoadFramebuffer(const Texture& target);
    LoadedTexture& LoadTarget(const Texture& target);
    static void ResolveSamples(const Texture& target, const LoadedTexture& loaded);
    const Texture* CopyOf(const Texture& picture, const Area& area);
    void EnlargeScene();
    void FollowWindow();
    void Resize(std::unique_ptr<Texture>& picture, int width, int height);
    void ShowInWindow();

    LoadedMesh& Load(const Mesh& mesh);
    LoadedTexture& Load(const Texture& texture);
    void Upload(const Texture& texture, LoadedTexture& loaded);
    template <class T>
    T& Find(std::unordered_map<uint32_t, T>& all, const GpuResource& resource);
    void ForgetDead();
    static void Delete(LoadedMesh& mesh);
    static void Delete(LoadedTexture& texture);

    std::map<GlProgram::Kind, std::unique_ptr<GlProgram>> m_programs;
    std::unordered_map<uint32_t, LoadedMesh> m_meshes;
    std::unordered_map<uint32_t, LoadedTexture> m_textures;
    std::unique_ptr<Texture> m_picture;  // the image that the window will show
    std::unique_ptr<Texture> m_scene;    // smaller image for the scene, if Quality::sceneRows requires one
    std::unique_ptr<Texture> m_copy;     // copy of an image, for an effect that reads and changes this image
    Quality m_quality;
    std::shared_ptr<Mesh> m_fullScreenQuad;
    size_t m_noTransform = 0;  // index of the identity matrix in m_transforms
    unsigned m_white = 0;
    unsigned m_transforms = 0;
    // This frame's vertices of all meshes with bones: the OpenGL buffer and its content. `m_firstSkinned` maps
    // a call's firstBone and mesh to the index of its first vertex.
    unsigned m_skinned = 0;
    std::vector<SkinnedVertex> m_skinnedVertices;
    std::map<std::pair<uint32_t, const Mesh*>, size_t> m_firstSkinned;
    bool m_hasAnisotropy = false;
    uint32_t m_frame = 0;
    uint32_t m_imageCount = 0;
    FrameRecord m_lastImage;
    uint32_t m_waitingTriangles = 0;  // sent to the driver since the last glFlush()

    // OpenGL state, reset for each camera.
    struct Current {
        Matrix4 toClip;
        Vector3 eye;
        FigureLight figures;
        const GlProgram* program = nullptr;
        const Material* material = nullptr;
        std::array<unsigned, 16> textures = {};
    };
    Current m_now;
};

}  // namespace hc
