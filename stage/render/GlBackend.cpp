#include "stage/render/GlBackend.h"

#include <GLES3/gl3.h>
// Must follow gl3.h:
#include <GLES2/gl2ext.h>

#include <algorithm>
#include <cstddef>
#include <cstdlib>

#include "base/Debug.h"
#include "base/Errors.h"
#include "stage/device/Device.h"
#include "stage/draw/DrawList.h"
#include "stage/draw/Texture.h"
#include "stage/objects/SceneObject.h"
#include "stage/render/Shapes.h"

namespace hc {

namespace {

constexpr size_t kTransformSize = 12 * sizeof(float);  // three rows of a matrix, since the fourth is always the same
constexpr GLuint kPositionSlot = 0;
constexpr GLuint kNormalSlot = 4;
constexpr GLuint kFirstTransformSlot = 5;
// Frames between two clean-ups, which free the buffers of destroyed meshes and textures.
constexpr uint32_t kFramesToForget = 60;
// The stencil bit of the pixels whose edges are smoothed. Shadows use the others.
constexpr GLuint kSmoothBit = 0x80;

using Look = GlProgram::Kind::Look;

bool IsWidget(const DrawCall& call) {
    const Shader* const shader = Shaders::Instance().Find(call.material->shader);
    return shader && shader->isWidget;
}

// Whether the call reduces its texture more in one direction than in the other. Without mipmaps, that doesn't matter.
bool IsSqueezed(const DrawCall& call) {
    const Texture& texture = *call.pages[0];
    if (!texture.hasMipmaps) return false;
    const Mesh& mesh = *call.mesh;
    for (uint32_t i = call.firstIndex; i < call.firstIndex + call.indexCount; i += 3) {
        const Vertex& a = mesh.vertices[mesh.indices[i]];
        const Vertex& b = mesh.vertices[mesh.indices[i + 1]];
        const Vertex& c = mesh.vertices[mesh.indices[i + 2]];
        const Vector3 toB = call.toWorld.Direction(b.position - a.position);
        const Vector3 toC = call.toWorld.Direction(c.position - a.position);
        const Vector2 uvToB = b.uv - a.uv, uvToC = c.uv - a.uv;
        // The width and height with which a pixel of the texture is drawn, both times the same factor.
        const float width = Length(toB * uvToC.y - toC * uvToB.y) / static_cast<float>(texture.width);
        const float height = Length(toC * uvToB.x - toB * uvToC.x) / static_cast<float>(texture.height);
        if (std::max(width, height) > 1.1f * std::min(width, height)) return true;
    }
    return false;
}

// Returns the kind of shader program that has exactly the features which this call needs.
GlProgram::Kind KindOf(const DrawCall& call, Look look) {
    GlProgram::Kind kind = {.look = look, .isSkinned = call.boneCount > 0, .isBillboard = call.isBillboard};
    if (look != Look::Surface) return kind;
    kind.shader = call.material->shader;
    kind.hasLightmap = call.lightmap;
    kind.isClipped = call.clip;
    kind.hasPicture = call.pages[0];
    kind.staysSharp = call.pages[0] && IsWidget(call) && (call.pages[0]->isAtlas() || IsSqueezed(call));
    kind.isPremultiplied = call.pages[0] && !call.pages[0]->hasPixels();
    return kind;
}

// Whether the call draws a mesh whose edges must be smooth even without multisampling.
bool HasSmoothEdges(const DrawCall& call) {
    static const Name smooth("_Smooth");
    return call.shadow < 0 && call.faded == 0 && (call.hasOutline() || call.material->value(smooth).x > 0);
}

// Whether a camera draws over what the last frame left in its target. Equal frames can then give different images.
bool DrawsOverLastFrame(const DrawList& list) {
    const CameraView* last = nullptr;
    for (const CameraView& camera : list.cameras()) {
        const bool isFirst = !last || last->target != camera.target;
        const bool clearsAll = camera.clearsColour && camera.clearsDepth && camera.area == Vector4{0, 0, 1, 1};
        if (isFirst && !clearsAll) return true;
        last = &camera;
    }
    return false;
}

// Skips the mesh's front or back faces. If its transform mirrors it, the two are swapped.
void CullFaces(const DrawCall& call, GLenum faces) {
    glFrontFace(call.order.isMirrored ? GL_CW : GL_CCW);
    glEnable(GL_CULL_FACE);
    glCullFace(faces);
}

const void* Offset(size_t bytes) {
    return reinterpret_cast<const void*>(bytes);
}

// Makes a vertex attribute take its values from the buffer that is bound.
void SetVertexAttribute(GLuint slot, GLint count, GLenum type, size_t stride, size_t offset) {
    glVertexAttribPointer(slot, count, type, GL_TRUE, static_cast<GLsizei>(stride), Offset(offset));
}

}  // namespace

GlBackend::GlBackend() {
    const std::string_view extensions = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    m_hasAnisotropy = extensions.find("GL_EXT_texture_filter_anisotropic") != extensions.npos;
    glGenBuffers(1, &m_transforms);
    glGenBuffers(1, &m_skinned);
    glGenTextures(1, &m_white);
    glBindTexture(GL_TEXTURE_2D, m_white);
    const uint32_t white = ~0u;
    glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA, 1, 1, 0, GL_RGBA, GL_UNSIGNED_BYTE, &white);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_NEAREST);
    Device::Instance().graphics = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
    const char* const wish = std::getenv("HALFCOURT_QUALITY");
    m_quality = Quality::For(Device::Instance().graphics, wish ? wish : "");
    if (extensions.find("GL_EXT_texture_format_BGRA8888") == extensions.npos) m_quality.beginsWithBlue = false;
    Debug::LogFormat("OpenGL draws with {0}, in {1} quality.", Device::Instance().graphics,
                     m_quality.usesMultisampling ? "high" : "low");
    m_fullScreenQuad = shapes::Quad();
    // A quad that covers the whole image. The top row lies at y = -1, because our images begin with the top row, and
    // OpenGL stores the row at -1 first.
    for (Vertex& vertex : m_fullScreenQuad->vertices) vertex.position = {vertex.uv.x * 2 - 1, vertex.uv.y * 2 - 1, 0};
}

GlBackend::~GlBackend() {
    for (auto& [_, mesh] : m_meshes) Delete(mesh);
    for (auto& [_, texture] : m_textures) Delete(texture);
    glDeleteTextures(1, &m_white);
    glDeleteBuffers(1, &m_transforms);
    glDeleteBuffers(1, &m_skinned);
}

void GlBackend::Show(const DrawList& list) {
    const Vector2 size = World::Instance().screenSize;
    if (size.x < 1 || size.y < 1) return;  // the window is shrunk to its title bar
    if (++m_frame % kFramesToForget == 0) ForgetDead();
    if (Repeats(list) && skipsRepeats) return;
    ++m_imageCount;
    FollowWindow();
    UploadTransforms(list);
    SkinMeshes(list);
    size_t firstTransform = 0;
    const std::vector<CameraView>& cameras = list.cameras();
    for (size_t i = 0; i < cameras.size(); ++i) {
        const bool isLast = i + 1 == cameras.size() || &TargetOf(cameras[i]) != &TargetOf(cameras[i + 1]);
        DrawCamera(list, cameras[i], firstTransform, isLast);
        firstTransform += cameras[i].calls.size();
    }
    glBindVertexArray(0);
    ShowInWindow();
    if (const GLenum error = glGetError()) Debug::LogErrorFormat("OpenGL reports error {0}.", error);
}

// Returns whether the image would be the same as the last one. Everything else on which it depends must be passed to
// the FrameRecord here, too.
bool GlBackend::Repeats(const DrawList& list) {
    std::vector<size_t> callsToSmooth;  // depend on the objects' parents, which aren't in the list
    for (const CameraView& camera : list.cameras()) callsToSmooth.push_back(CallsToSmooth(list, camera));
    return m_lastImage.Repeats(list, World::Instance().screenSize, windowSize, letterbox, callsToSmooth) &&
           !DrawsOverLastFrame(list);
}

void GlBackend::UploadTransforms(const DrawList& list) {
    std::vector<float> places;
    for (const CameraView& camera : list.cameras()) {
        for (const uint32_t call : camera.calls) {
            const Matrix4& place = list.calls()[call].toWorld;
            for (int row = 0; row < 3; ++row) {
                for (int column = 0; column < 4; ++column) places.push_back(place.At(row, column));
            }
        }
    }
    m_noTransform = places.size() * sizeof(float) / kTransformSize;
    for (int i = 0; i < 12; ++i) places.push_back(i % 5 == 0 ? 1.0f : 0.0f);
    glBindBuffer(GL_ARRAY_BUFFER, m_transforms);
    glBufferData(GL_ARRAY_BUFFER, places.size() * sizeof(float), places.data(), GL_STREAM_DRAW);
}

void GlBackend::SkinMeshes(const DrawList& list) {
    m_skinnedVertices.clear();
    m_firstSkinned.clear();
    for (const CameraView& camera : list.cameras()) {
        for (const uint32_t place : camera.calls) {
            const DrawCall& call = list.calls()[place];
            if (call.boneCount == 0) continue;
            if (!m_firstSkinned.try_emplace({call.firstBone, call.mesh}, m_skinnedVertices.size()).second) continue;
            SkinVertices(*call.mesh, std::span(list.bones()).subspan(call.firstBone, call.boneCount),
                         m_skinnedVertices);
        }
    }
    if (m_skinnedVertices.empty()) return;
    glBindBuffer(GL_ARRAY_BUFFER, m_skinned);
    glBufferData(GL_ARRAY_BUFFER, m_skinnedVertices.size() * sizeof(SkinnedVertex), m_skinnedVertices.data(),
                 GL_STREAM_DRAW);
}

// A light that shines towards the camera would show only the dark side of figures. So they are then lit from beside the
// camera instead, on the same side. The light itself makes their rims brighter and wider.
GlBackend::FigureLight GlBackend::LightFigures(const SceneLight& light, const CameraView& camera) {
    const Vector3 right = {camera.view.At(0, 0), camera.view.At(0, 1), camera.view.At(0, 2)};
    const Vector3 forward = {camera.view.At(2, 0), camera.view.At(2, 1), camera.view.At(2, 2)};
    const float behind = Clamp01(Dot(light.toLight, forward) / 0.35f);
    // Moves smoothly to the other side when the camera turns past the light.
    const float side = Dot(light.toLight, right);
    const Vector3 beside = right * (0.7f * side / std::sqrt(side * side + 0.02f)) + Vector3::up * 0.1f;

    const Vector3 colour = {light.colour.r, light.colour.g, light.colour.b};
    const Vector3 sum = Vector3{light.ambient.r, light.ambient.g, light.ambient.b} + colour * 0.8f;
    const Vector3 rim = colour * (0.55f + 1.3f * behind);
    return {.toLight = Lerp(light.toLight, beside, behind),
            .lit = {std::min(sum.x, 1.0f), std::min(sum.y, 1.0f), std::min(sum.z, 1.0f)},
            .rim = {rim.x, rim.y, rim.z, 0.6f - 0.08f * behind}};
}

// `isLast` is false if the next camera draws into the same image, which is then resolved only once.
void GlBackend::DrawCamera(const DrawList& list, const CameraView& camera, size_t firstTransform, bool isLast) {
    m_now = {};
    glDisable(GL_CULL_FACE);
    m_now.toClip = camera.projection * camera.view;
    // Flips the image vertically: ours begin with the top row, those of OpenGL with the bottom row.
    for (int column = 0; column < 4; ++column) m_now.toClip.m[column * 4 + 1] *= -1;
    const Matrix4 eye = camera.view.Inverse();
    const bool isOrthographic = camera.projection.At(3, 2) == 0;
    m_now.eye = eye.Column(3) - eye.Column(2) * (isOrthographic ? 1000.0f : 0.0f);
    m_now.figures = LightFigures(list.light(), camera);

    const Texture& target = TargetOf(camera);
    const LoadedTexture& loaded = LoadTarget(target);
    glBindFramebuffer(GL_FRAMEBUFFER, loaded.cameraFramebuffer);
    Clear(camera, target);
    const size_t callsToSmooth = CallsToSmooth(list, camera);
    size_t next = 0;
    for (const uint32_t count : camera.batches) {
        try {
            DrawBatch(list, list.calls()[camera.calls[next]], firstTransform + next, count);
            if (next + count == callsToSmooth) SmoothEdges(list, camera, firstTransform);
        } catch (const Error& error) {
            Debug::LogException(error);
        }
        next += count;
    }
    if (isLast || !camera.postProcessSteps.empty()) ResolveSamples(target, loaded);
    if (!camera.postProcessSteps.empty()) RunPostProcessing(list, camera);
    if (&target == m_scene.get()) EnlargeScene();
}

// Returns after how many of the camera's calls the edges of figures are smoothed, or 0 if there are none to smooth. By
// then, all that may be behind a figure must be drawn: opaque objects, and the panel that contains the figure.
size_t GlBackend::CallsToSmooth(const DrawList& list, const CameraView& camera) const {
    if (m_quality.usesMultisampling) return 0;
    std::vector<const SceneObject*> figures;
    size_t count = 0;
    for (size_t i = 0; i < camera.calls.size(); ++i) {
        const DrawCall& call = list.calls()[camera.calls[i]];
        if (HasSmoothEdges(call)) figures.push_back(call.object);
        const auto isInPanel = [&](const SceneObject* figure) { return figure->IsBelow(*call.object); };
        const bool isOpaque = call.order.renderQueue < Material::kBlendedQueue;
        if (!figures.empty() && (isOpaque || std::ranges::any_of(figures, isInPanel))) count = i + 1;
    }
    return count;
}

// Replaces multisampling, for which a software renderer would need too long. It filters only the pixels of figures, and
// one pixel around them.
void GlBackend::SmoothEdges(const DrawList& list, const CameraView& camera, size_t firstTransform) {
    const Area area = AreaToSmooth(list, camera);
    const Material material;
    DrawCall filter;
    filter.mesh = m_fullScreenQuad.get();
    filter.indexCount = static_cast<uint32_t>(filter.mesh->indices.size());
    filter.material = &material;
    UseProgram(list, filter, Look::SmoothEdges);  // if this throws, nothing has been changed yet

    // The back faces of a body that is a little larger than the outline mark these pixels in the stencil buffer.
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_BLEND);
    glEnable(GL_STENCIL_TEST);
    glStencilMask(kSmoothBit);
    glStencilFunc(GL_ALWAYS, kSmoothBit, kSmoothBit);
    glStencilOp(GL_KEEP, GL_KEEP, GL_REPLACE);
    glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
    size_t next = 0;
    for (const uint32_t count : camera.batches) {
        const DrawCall& call = list.calls()[camera.calls[next]];
        if (HasSmoothEdges(call)) DrawOutline(list, call, firstTransform + next, count, 1);
        next += count;
    }
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);

    const Texture& target = TargetOf(camera);
    const Texture* const copy = CopyOf(target, area);
    glBindFramebuffer(GL_FRAMEBUFFER, LoadTarget(target).cameraFramebuffer);
    glScissor(area.left, area.low, area.right - area.left, area.high - area.low);
    glEnable(GL_SCISSOR_TEST);
    glStencilFunc(GL_EQUAL, kSmoothBit, kSmoothBit);
    glStencilOp(GL_KEEP, GL_KEEP, GL_ZERO);
    const Current before = std::exchange(m_now, {});
    UseProgram(list, filter, Look::SmoothEdges);
    BindTexture(0, copy);
    DrawMesh(filter, m_noTransform, 1);
    m_now = {.toClip = before.toClip, .eye = before.eye, .figures = before.figures};
    glStencilMask(0xff);
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
}

// Returns the part of the target that contains all that is smoothed, and what the filter reads around it.
GlBackend::Area GlBackend::AreaToSmooth(const DrawList& list, const CameraView& camera) const {
    Vector2 least = {1, 1}, most = {-1, -1};  // in the camera's view, where -1 and 1 are the edges
    const auto include = [&](float x, float y) {
        x = std::clamp(x, -1.0f, 1.0f);
        y = std::clamp(y, -1.0f, 1.0f);
        least = {std::min(least.x, x), std::min(least.y, y)};
        most = {std::max(most.x, x), std::max(most.y, y)};
    };
    for (const uint32_t place : camera.calls) {
        const DrawCall& call = list.calls()[place];
        if (!HasSmoothEdges(call)) continue;
        const auto& [centre, radius] = call.bounds;
        for (int corner = 0; corner < 8; ++corner) {  // of a cube around the sphere
            const Vector4 point = {centre.x + (corner & 1 ? radius : -radius),
                                   centre.y + (corner & 2 ? radius : -radius),
                                   centre.z + (corner & 4 ? radius : -radius), 1};
            const Vector4 seen = m_now.toClip * point;
            if (radius > 0 && seen.w > 0) {
                include(seen.x / seen.w, seen.y / seen.w);
            } else {  // it may fill the view
                include(-1, -1);
                include(1, 1);
            }
        }
    }
    constexpr int kMargin = 16;  // pixels
    int view[4];                 // left, low, width, height
    glGetIntegerv(GL_VIEWPORT, view);
    const auto pixel = [&](int axis, float at, int margin) {
        const int size = view[axis + 2];
        return view[axis] + std::clamp(static_cast<int>((at + 1) / 2 * static_cast<float>(size)) + margin, 0, size);
    };
    return {pixel(0, least.x, -kMargin), pixel(1, least.y, -kMargin), pixel(0, most.x, kMargin),
            pixel(1, most.y, kMargin)};
}

void GlBackend::EnlargeScene() {
    glBindFramebuffer(GL_READ_FRAMEBUFFER, LoadTarget(*m_scene).framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, LoadTarget(*m_picture).cameraFramebuffer);
    glDepthMask(GL_TRUE);
    glClear(GL_DEPTH_BUFFER_BIT);
    glBlitFramebuffer(0, 0, m_scene->width, m_scene->height, 0, 0, m_picture->width, m_picture->height,
                      GL_COLOR_BUFFER_BIT, GL_LINEAR);
}

void GlBackend::RunPostProcessing(const DrawList& list, const CameraView& camera) {
    const Texture& picture = TargetOf(camera);
    m_now.toClip = {};
    m_now.program = nullptr;
    glDisable(GL_DEPTH_TEST);
    glDisable(GL_STENCIL_TEST);
    glEnable(GL_BLEND);
    // Replaces the old image instead of blending with it. Multiplies the new colours by their alpha, because all images
    // that cameras draw are premultiplied.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ZERO, GL_ONE, GL_ZERO);
    for (const PostProcessStep& step : camera.postProcessSteps) {
        const Texture& to = step.to ? *step.to : picture;
        const LoadedTexture& loaded = step.to ? LoadFramebuffer(to) : LoadTarget(to);
        const bool readsItself = !step.from && !step.to && loaded.cameraFramebuffer == loaded.framebuffer;
        DrawCall call;
        call.mesh = m_fullScreenQuad.get();
        call.indexCount = static_cast<uint32_t>(call.mesh->indices.size());
        call.material = step.material.get();
        call.pages[0] = step.from     ? step.from.get()
                        : readsItself ? CopyOf(picture, {0, 0, picture.width, picture.height})
                                      : &picture;
        try {
            UseProgram(list, call, Look::Surface);
            UseMaterial(*call.material);
            BindPage(call);
        } catch (const Error& error) {
            Debug::LogException(error);
            continue;
        }
        glBindFramebuffer(GL_FRAMEBUFFER, step.to ? loaded.framebuffer : loaded.cameraFramebuffer);
        glViewport(0, 0, to.width, to.height);
        DrawMesh(call, m_noTransform, 1);
        if (!step.to) ResolveSamples(to, loaded);
    }
}

void GlBackend::Clear(const CameraView& camera, const Texture& target) {
    const Vector2 size = {static_cast<float>(target.width), static_cast<float>(target.height)};
    const auto left = static_cast<int>(std::lround(camera.area.x * size.x));
    const auto width = static_cast<int>(std::lround((camera.area.x + camera.area.z) * size.x)) - left;
    const float bottom = 1 - camera.area.y - camera.area.w;  // our images are upside down for OpenGL
    const auto low = static_cast<int>(std::lround(bottom * size.y));
    const auto height = static_cast<int>(std::lround((bottom + camera.area.w) * size.y)) - low;
    glViewport(left, low, width, height);
    glScissor(left, low, width, height);
    glEnable(GL_SCISSOR_TEST);
    glDepthMask(GL_TRUE);
    const Colour& colour = camera.background;
    // Premultiplied by alpha, as is all that a camera draws.
    glClearColor(colour.r * colour.a, colour.g * colour.a, colour.b * colour.a, colour.a);
    glClear(GL_STENCIL_BUFFER_BIT | (camera.clearsColour ? GL_COLOR_BUFFER_BIT : 0) |
            (camera.clearsDepth ? GL_DEPTH_BUFFER_BIT : 0));
    glDisable(GL_SCISSOR_TEST);
    glEnable(GL_DEPTH_TEST);
    glDepthFunc(GL_LEQUAL);
}

// Each vertex of a panel's mesh chooses one of several textures. A shader with all these textures would read all of
// them for each pixel. So we draw the triangles of one texture at a time.
void GlBackend::DrawBatch(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count) {
    if (call.shadow >= 0 || !IsWidget(call)) return DrawPage(list, call, firstTransform, count);
    const Mesh& mesh = *call.mesh;
    const auto pageAt = [&](uint32_t index) { return mesh.vertices[mesh.indices[index]].page; };
    const uint32_t end = call.firstIndex + call.indexCount;
    DrawCall part = call;
    for (uint32_t next = call.firstIndex; next < end;) {
        part.firstIndex = next;
        const uint8_t page = pageAt(next);
        while (next < end && pageAt(next) == page) next += 3;
        part.indexCount = next - part.firstIndex;
        part.pages[0] = call.pages[page % DrawCall::kPages];
        DrawPage(list, part, firstTransform, count);
    }
}

void GlBackend::DrawPage(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count) {
    UseProgram(list, call, call.shadow >= 0 ? Look::Shadow : Look::Surface);
    UseMaterial(*call.material);
    UseBlending(call);
    if (call.shadow < 0) BindPage(call);
    const GlProgram& program = *m_now.program;
    if (call.clip) {
        program.Set("u_toClipRegion", call.clip->toRegion);
        program.Set("u_clipSoftness", call.clip->softness);
    }
    if (call.lightmap) {
        BindTexture(GlProgram::kLightmapUnit, call.lightmap);
        program.Set("u_lightmapScaleOffset", call.lightmapScaleOffset);
    }
    if (!call.order.writesColour) {
        glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
        DrawMesh(call, firstTransform, count);
        return glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    if (!call.isClosed()) return DrawMesh(call, firstTransform, count);

    // Nobody sees the inside of a closed mesh, nor does it change the mesh's shadow.
    CullFaces(call, GL_BACK);
    DrawMesh(call, firstTransform, count);
    glDisable(GL_CULL_FACE);
    if (call.hasOutline() && call.shadow < 0) DrawOutline(list, call, firstTransform, count, 0);
}

// Draws an inverted hull: the back faces of a slightly larger body, which are visible only around its edges. `margin`
// makes the body even larger, in pixels.
void GlBackend::DrawOutline(const DrawList& list, const DrawCall& call, size_t firstTransform, uint32_t count,
                            float margin) {
    UseProgram(list, call, Look::Outline);
    UseMaterial(*call.material);
    m_now.program->Set("u_margin", margin);
    CullFaces(call, GL_FRONT);
    DrawMesh(call, firstTransform, count);
    glDisable(GL_CULL_FACE);
}

void GlBackend::DrawMesh(const DrawCall& call, size_t firstTransform, uint32_t count) {
    const LoadedMesh& mesh = Load(*call.mesh);
    glBindVertexArray(mesh.layout);
    if (call.boneCount > 0) {
        const size_t first = m_firstSkinned.at({call.firstBone, call.mesh}) * sizeof(SkinnedVertex);
        glBindBuffer(GL_ARRAY_BUFFER, m_skinned);
        SetVertexAttribute(kPositionSlot, 3, GL_FLOAT, sizeof(SkinnedVertex),
                           first + offsetof(SkinnedVertex, position));
        SetVertexAttribute(kNormalSlot, 3, GL_FLOAT, sizeof(SkinnedVertex), first + offsetof(SkinnedVertex, normal));
    } else {
        glBindBuffer(GL_ARRAY_BUFFER, mesh.vertices);
        SetVertexAttribute(kPositionSlot, 3, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, position));
        SetVertexAttribute(kNormalSlot, 3, GL_BYTE, sizeof(Vertex), offsetof(Vertex, normal));
    }
    glBindBuffer(GL_ARRAY_BUFFER, m_transforms);
    for (GLuint row = 0; row < 3; ++row)
        SetVertexAttribute(kFirstTransformSlot + row, 4, GL_FLOAT, kTransformSize,
                           firstTransform * kTransformSize + row * 4 * sizeof(float));
    glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(call.indexCount), GL_UNSIGNED_INT,
                            Offset(call.firstIndex * sizeof(uint32_t)), static_cast<GLsizei>(count));
    m_waitingTriangles += call.indexCount / 3 * count;
    if (m_quality.trianglesAtOnce == 0 || m_waitingTriangles < m_quality.trianglesAtOnce) return;
    glFlush();
    m_waitingTriangles = 0;
}

void GlBackend::UseProgram(const DrawList& list, const DrawCall& call, Look look) {
    auto [known, isNew] = m_programs.try_emplace(KindOf(call, look));
    if (isNew) known->second = std::make_unique<GlProgram>(known->first);
    if (!known->second)
        throw Error("The shader " + known->first.ToText() + " couldn't be built: see the earlier error.");

    const GlProgram& program = *known->second;
    if (m_now.program != &program) {
        m_now.program = &program;
        m_now.material = nullptr;
        program.Use();
        program.Set("u_toClip", m_now.toClip);
        program.Set("u_eye", m_now.eye);
        const SceneLight& light = list.light();
        program.Set("u_toLight", light.toLight);
        program.Set("u_light", Vector3{light.colour.r, light.colour.g, light.colour.b});
        program.Set("u_ambient", Vector3{light.ambient.r, light.ambient.g, light.ambient.b});
        if (look == Look::Surface) {
            program.Set("u_toFigureLight", m_now.figures.toLight);
            program.Set("u_lit", m_now.figures.lit);
            program.Set("u_rim", m_now.figures.rim);
        }
        // The minimum width in pixels of a screen with 720 rows. Without multisampling, a thinner line would have gaps.
        if (look == Look::Outline) program.Set("u_leastLine", m_quality.usesMultisampling ? 1.15f : 1.5f);
    }
    if (look == Look::Shadow) {
        const GroundShadow& shadow = list.shadows()[call.shadow];
        program.Set("u_shadowColour", Vector4{shadow.colour.r, shadow.colour.g, shadow.colour.b, shadow.colour.a});
        program.Set("u_shadowLight", Vector4{shadow.toLight.x, shadow.toLight.y, shadow.toLight.z, shadow.ground});
        program.Set("u_shadowFallOff", shadow.fallOff);
    }
}

void GlBackend::UseMaterial(const Material& material) {
    if (m_now.material == &material) return;
    m_now.material = &material;
    m_now.program->Set("u_textureScaleAndOffset", Vector4{material.textureScale.x, material.textureScale.y,
                                                          material.textureOffset.x, material.textureOffset.y});
    for (const GlProgram::Uniform& value : m_now.program->values()) {
        const Vector4* const own = material.FindValue(value.slot);
        GlProgram::SetValue(value, own ? *own : value.ifMissing);
    }
    for (const GlProgram::Sampler& sampler : m_now.program->samplers())
        BindTexture(sampler.unit, material.texture(sampler.slot).get());
}

void GlBackend::UseBlending(const DrawCall& call) {
    const bool isShadow = call.shadow >= 0;
    const bool isBlended = isShadow || call.isWidget || call.material->isBlended;
    glDepthMask(isBlended ? GL_FALSE : GL_TRUE);
    if (isBlended) {
        const Shader* const shader = Shaders::Instance().Find(call.material->shader);
        const bool isAdditive = !isShadow && shader && shader->isAdditive;
        glEnable(GL_BLEND);
        glBlendFuncSeparate(GL_SRC_ALPHA, isAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA, isAdditive ? GL_ZERO : GL_ONE,
                            isAdditive ? GL_ONE : GL_ONE_MINUS_SRC_ALPHA);
    } else if (call.faded > 0) {
        glEnable(GL_BLEND);
        glBlendColor(0, 0, 0, 1 - call.faded);
        glBlendFuncSeparate(GL_CONSTANT_ALPHA, GL_ONE_MINUS_CONSTANT_ALPHA, GL_ZERO, GL_ONE);
    } else {
        glDisable(GL_BLEND);
    }
    if (isShadow) {
        // Each pixel is darkened once, even where shadows overlap.
        glEnable(GL_STENCIL_TEST);
        glStencilFunc(GL_EQUAL, 0, 0xff);
        glStencilOp(GL_KEEP, GL_KEEP, GL_INCR);
    } else {
        glDisable(GL_STENCIL_TEST);
    }
}

void GlBackend::BindPage(const DrawCall& call) {
    const Texture* const page = call.pages[0];
    BindTexture(0, page);
    if (page) SetAnisotropy(*page, !IsWidget(call));
}

// Turns anisotropic filtering on for surfaces, and off for widgets. It keeps lines sharp on a floor that is seen at
// a shallow angle. Widgets face the screen and don't need it, and some drivers would put dots on them.
void GlBackend::SetAnisotropy(const Texture& texture, bool isSurface) {
    if (!m_hasAnisotropy || !m_quality.filtersFinely || !texture.hasMipmaps) return;
    LoadedTexture& loaded = Find(m_textures, texture);
    if (std::exchange(loaded.isSurface, isSurface) == isSurface) return;
    glActiveTexture(GL_TEXTURE0 + GlProgram::kUploadUnit);
    glBindTexture(GL_TEXTURE_2D, loaded.texture);
    glTexParameterf(GL_TEXTURE_2D, GL_TEXTURE_MAX_ANISOTROPY_EXT, isSurface ? 4 : 1);
}

void GlBackend::BindTexture(int unit, const Texture* texture) {
    const GLuint id = texture ? Load(*texture).texture : m_white;
    if (m_now.textures[unit] == id) return;
    m_now.textures[unit] = id;
    glActiveTexture(GL_TEXTURE0 + unit);
    glBindTexture(GL_TEXTURE_2D, id);
}

// --- render targets

// Returns the texture into which a camera draws. Cameras without a target don't draw directly into the window, but into
// a texture. So they have the buffers that we need, whatever the window supports, and their image can be read back
// later.
const Texture& GlBackend::TargetOf(const CameraView& camera) const {
    if (camera.target) return *camera.target;
    const bool isScene = camera.projection.At(3, 2) != 0 && camera.clearsColour && camera.area == Vector4{0, 0, 1, 1};
    return isScene && m_scene ? *m_scene : *m_picture;
}

void GlBackend::FollowWindow() {
    const Vector2 size = World::Instance().screenSize;
    const auto width = static_cast<int>(size.x);
    const auto height = static_cast<int>(size.y);
    if (m_picture && m_picture->width == width && m_picture->height == height) return;
    Resize(m_picture, width, height);
    const int rows = height > m_quality.sceneRows ? m_quality.sceneRows : 0;
    Resize(m_scene, width * rows / height, rows);
}

// Replaces `picture` by a new texture of this size, or by nullptr if the width or height is 0.
void GlBackend::Resize(std::unique_ptr<Texture>& picture, int width, int height) {
    if (picture) {
        const auto old = m_textures.find(picture->id());
        Delete(old->second);
        m_textures.erase(old);
        picture.reset();
    }
    if (width == 0 || height == 0) return;
    picture = std::make_unique<Texture>("Screen", width, height);
    LoadTarget(*picture);
}

void GlBackend::ShowInWindow() {
    const int width = m_picture->width;
    const int height = m_picture->height;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, LoadTarget(*m_picture).framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
    const auto windowWidth = static_cast<int>(windowSize.x);
    const auto windowHeight = static_cast<int>(windowSize.y);
    const auto left = static_cast<int>(letterbox.x), top = static_cast<int>(letterbox.y);
    if (left + top > 0) {
        glClearColor(0, 0, 0, 1);
        glClear(GL_COLOR_BUFFER_BIT);
    }
    const bool fits = width == windowWidth - 2 * left && height == windowHeight - 2 * top;
    glBlitFramebuffer(0, 0, width, height, left, windowHeight - top, windowWidth - left, top, GL_COLOR_BUFFER_BIT,
                      fits ? GL_NEAREST : GL_LINEAR);
}

GlBackend::LoadedTexture& GlBackend::LoadFramebuffer(const Texture& target) {
    LoadedTexture& loaded = Load(target);
    if (loaded.framebuffer) return loaded;
    glGenFramebuffers(1, &loaded.framebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, loaded.framebuffer);
    glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, loaded.texture, 0);
    return loaded;
}

GlBackend::LoadedTexture& GlBackend::LoadTarget(const Texture& target) {
    LoadedTexture& loaded = LoadFramebuffer(target);
    if (loaded.cameraFramebuffer) return loaded;

    GLint most = 0;
    glGetIntegerv(GL_MAX_SAMPLES, &most);
    const GLsizei samples = m_quality.usesMultisampling ? std::clamp(target.samples, 1, static_cast<int>(most)) : 0;
    loaded.cameraFramebuffer = loaded.framebuffer;
    if (samples > 0) glGenFramebuffers(1, &loaded.cameraFramebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, loaded.cameraFramebuffer);
    const auto addBuffer = [&](GLuint& buffer, GLenum format, GLenum place) {
        glGenRenderbuffers(1, &buffer);
        glBindRenderbuffer(GL_RENDERBUFFER, buffer);
        glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, target.width, target.height);
        glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    if (samples > 0) addBuffer(loaded.colour, GL_RGBA8, GL_COLOR_ATTACHMENT0);
    addBuffer(loaded.depth, GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE)
        Debug::LogErrorFormat("Cameras can't draw into the texture {0}.", target.name);
    return loaded;
}

void GlBackend::ResolveSamples(const Texture& target, const LoadedTexture& loaded) {
    if (loaded.cameraFramebuffer == loaded.framebuffer) return;
    glBindFramebuffer(GL_READ_FRAMEBUFFER, loaded.cameraFramebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, loaded.framebuffer);
    glBlitFramebuffer(0, 0, target.width, target.height, 0, 0, target.width, target.height, GL_COLOR_BUFFER_BIT,
                      GL_NEAREST);
}

const Texture* GlBackend::CopyOf(const Texture& picture, const Area& area) {
    if (!m_copy || m_copy->width != picture.width || m_copy->height != picture.height)
        Resize(m_copy, picture.width, picture.height);
    glBindFramebuffer(GL_READ_FRAMEBUFFER, LoadFramebuffer(picture).framebuffer);
    glBindFramebuffer(GL_DRAW_FRAMEBUFFER, LoadFramebuffer(*m_copy).framebuffer);
    const auto& [left, low, right, high] = area;
    glBlitFramebuffer(left, low, right, high, left, low, right, high, GL_COLOR_BUFFER_BIT, GL_NEAREST);
    return m_copy.get();
}

Picture GlBackend::Read(const Texture* target) {
    if (!target) target = m_picture.get();
    Picture picture;
    if (!target) return picture;
    picture.width = target->width;
    picture.height = target->height;
    picture.pixels.resize(static_cast<size_t>(picture.width) * picture.height * 4);
    glBindFramebuffer(GL_FRAMEBUFFER, LoadTarget(*target).framebuffer);
    glReadPixels(0, 0, picture.width, picture.height, GL_RGBA, GL_UNSIGNED_BYTE, picture.pixels.data());
    return picture;
}

// --- uploaded meshes and textures

template <class T>
T& GlBackend::Find(std::unordered_map<uint32_t, T>& all, const GpuResource& resource) {
    T& loaded = all[resource.id()];
    if (loaded.version == ~0u) loaded.life = resource.life();
    return loaded;
}

GlBackend::LoadedMesh& GlBackend::Load(const Mesh& mesh) {
    LoadedMesh& loaded = Find(m_meshes, mesh);
    if (loaded.version == mesh.version()) return loaded;
    loaded.version = mesh.version();
    const bool isNew = !loaded.layout;
    if (isNew) {
        glGenVertexArrays(1, &loaded.layout);
        glGenBuffers(1, &loaded.vertices);
        glGenBuffers(1, &loaded.indices);
    }
    glBindVertexArray(loaded.layout);
    glBindBuffer(GL_ARRAY_BUFFER, loaded.vertices);
    glBufferData(GL_ARRAY_BUFFER, mesh.vertices.size() * sizeof(Vertex), mesh.vertices.data(), GL_DYNAMIC_DRAW);
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, loaded.indices);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, mesh.indices.size() * sizeof(uint32_t), mesh.indices.data(), GL_DYNAMIC_DRAW);
    if (!isNew) return loaded;

    SetVertexAttribute(1, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv));
    SetVertexAttribute(2, 2, GL_FLOAT, sizeof(Vertex), offsetof(Vertex, uv2));
    SetVertexAttribute(3, 4, GL_UNSIGNED_BYTE, sizeof(Vertex), offsetof(Vertex, colour));
    for (GLuint slot = 0; slot < kFirstTransformSlot + 3; ++slot) glEnableVertexAttribArray(slot);
    for (GLuint slot = kFirstTransformSlot; slot < kFirstTransformSlot + 3; ++slot) glVertexAttribDivisor(slot, 1);
    return loaded;
}

GlBackend::LoadedTexture& GlBackend::Load(const Texture& texture) {
    LoadedTexture& loaded = Find(m_textures, texture);
    if (loaded.version == texture.version()) return loaded;
    loaded.version = texture.version();
    Upload(texture, loaded);
    return loaded;
}

void GlBackend::Upload(const Texture& texture, LoadedTexture& loaded) {
    const bool isCover = texture.format == Texture::Format::Coverage;
    const size_t size = static_cast<size_t>(texture.width) * texture.height * (isCover ? 1 : 4);
    const Texture::Pixels& pixels = texture.pixels();
    if (!pixels.empty() && pixels.size() < size) throw Error("The texture " + texture.name + " has too few pixels.");

    if (!loaded.texture) glGenTextures(1, &loaded.texture);
    // Uses a texture unit of its own, since the others hold the textures of the next call.
    glActiveTexture(GL_TEXTURE0 + GlProgram::kUploadUnit);
    glBindTexture(GL_TEXTURE_2D, loaded.texture);
    glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
    GLint storage = isCover ? GL_R8 : GL_RGBA8;
    GLenum order = isCover ? GL_RED : GL_RGBA;
    if (m_quality.beginsWithBlue && pixels.empty() && !isCover) storage = order = GL_BGRA_EXT;
    glTexImage2D(GL_TEXTURE_2D, 0, storage, texture.width, texture.height, 0, order, GL_UNSIGNED_BYTE,
                 pixels.empty() ? nullptr : pixels.data());
    if (isCover) {
        for (const GLenum part : {GL_TEXTURE_SWIZZLE_R, GL_TEXTURE_SWIZZLE_G, GL_TEXTURE_SWIZZLE_B})
            glTexParameteri(GL_TEXTURE_2D, part, GL_ONE);
        glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_SWIZZLE_A, GL_RED);
    }
    const bool hasMipmaps = texture.hasMipmaps && !pixels.empty();
    texture.FreePixels();
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAX_LEVEL, texture.maxMipLevel);
    if (hasMipmaps) glGenerateMipmap(GL_TEXTURE_2D);
    const GLint smooth = texture.isSmooth ? GL_LINEAR : GL_NEAREST;
    const GLint amongCopies = m_quality.filtersFinely ? GL_LINEAR_MIPMAP_LINEAR : GL_LINEAR_MIPMAP_NEAREST;
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, hasMipmaps ? amongCopies : smooth);
    glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, smooth);
    for (const GLenum side : {GL_TEXTURE_WRAP_S, GL_TEXTURE_WRAP_T})
        glTexParameteri(GL_TEXTURE_2D, side, texture.repeats ? GL_REPEAT : GL_CLAMP_TO_EDGE);
}

void GlBackend::ForgetDead() {
    const auto forget = [&](auto& all) {
        for (auto entry = all.begin(); entry != all.end();) {
            if (!entry->second.life.expired()) {
                ++entry;
                continue;
            }
            Delete(entry->second);
            entry = all.erase(entry);
        }
    };
    forget(m_meshes);
    forget(m_textures);
}

void GlBackend::Delete(LoadedMesh& mesh) {
    glDeleteVertexArrays(1, &mesh.layout);
    const GLuint buffers[] = {mesh.vertices, mesh.indices};
    glDeleteBuffers(2, buffers);
}

void GlBackend::Delete(LoadedTexture& texture) {
    glDeleteTextures(1, &texture.texture);
    const GLuint frames[] = {texture.framebuffer, texture.cameraFramebuffer};
    glDeleteFramebuffers(2, frames);
    const GLuint buffers[] = {texture.colour, texture.depth};
    glDeleteRenderbuffers(2, buffers);
}

}  // namespace hc
