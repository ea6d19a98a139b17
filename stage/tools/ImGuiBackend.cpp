/*
 * Runs at most one Dear ImGui frame in each frame of the stage, and turns the result into draw
 * calls. BeginFrame opens it and feeds in the input, then the windows are built, and OnDraw closes
 * it when the world's own draw list is filled. FinishFrame puts all triangles into one mesh, with
 * one call for each visible command. m_hasBegun tells whether a frame is open, and m_frame which
 * one was begun last. The draw calls point into the mesh, clips and material kept here.
 */
#include "stage/tools/ImGuiBackend.h"

#include <imgui.h>

#include <algorithm>
#include <climits>

#include "stage/draw/Texture.h"
#include "stage/objects/World.h"
#include "stage/text/Font.h"
#include "stage/tools/ImGuiVersions.h"
#include "stage/touch/TouchInput.h"

namespace hc {

namespace {

// Returns a matrix that maps a rectangle to the range -1 to 1. `middle` is its centre, and `half` is half its size.
Matrix4 NormalizingMatrix(Vector2 middle, Vector2 half) {
    // With a middle of 960 and a half of 960, x = 0 becomes -1 and x = 1920 becomes 1. A negative
    // half flips the axis; a half of 0 is not allowed.
    Matrix4 matrix;
    matrix.m[0] = 1 / half.x;
    matrix.m[5] = 1 / half.y;
    matrix.m[12] = -middle.x / half.x;
    matrix.m[13] = -middle.y / half.y;
    return matrix;
}

}  // namespace

ImGuiBackend& ImGuiBackend::Get() {
    if (!s_instance) {
        SceneObject& object = SceneObject::Create("Developer windows");
        object.staysAcrossScenes = true;
        s_instance = object.AddComponent<ImGuiBackend>();
    }
    return *s_instance;
}

void ImGuiBackend::OnCreated() {
    ImGui::CreateContext();
    ImGuiIO& io = ImGui::GetIO();
    // Without a settings file: the program places the windows, and nothing is left behind on the disk.
    io.IniFilename = nullptr;
    // Lets a large window use more vertices than 16-bit indices can reach. In return, AddToMesh
    // must add each command's VtxOffset.
    io.BackendFlags |= ImGuiBackendFlags_RendererHasVtxOffset;
    m_material.shader = "Unlit/Texture";
    m_material.renderQueue = Material::kBlendedQueue;
    m_material.isBlended = true;
    m_mesh.name = "Developer windows";
    MakeFont();
}

void ImGuiBackend::OnDestroyed() {
    ImGui::DestroyContext();
}

void ImGuiBackend::MakeFont() {
    // A height of 2160 gives a scale of 2 and a font of 40 pixels. A height of 540 would give 0.5,
    // but is held at 0.7, so the font keeps 14 pixels.
    const float scale = std::max(World::Instance().screenSize.y / 1080, 0.7f);
    ImGui::GetStyle().ScaleAllSizes(scale);
    ImFontAtlas& fonts = *ImGui::GetIO().Fonts;
    ImFontConfig wishes;
    wishes.OversampleH = 1;
    if (const Font* const font = Fonts::Instance().standard()) {
        fonts.AddFontFromFileTTF(font->file().c_str(), std::round(20 * scale), &wishes,
                                 fonts.GetGlyphRangesChineseSimplifiedCommon());
    } else {
        fonts.AddFontDefault();
    }
    unsigned char* pixels = nullptr;
    int width = 0, height = 0;
    fonts.GetTexDataAsAlpha8(&pixels, &width, &height);
    m_font = std::make_unique<Texture>("developers' font", width, height, Texture::Format::Coverage);
    // The pixels belong to the atlas, so they are copied before ClearTexData frees them.
    m_font->EditPixels().assign(pixels, pixels + static_cast<size_t>(width) * height);
    // The texture's address serves as its ID. AddCalls casts it back.
    fonts.SetTexID(reinterpret_cast<ImTextureID>(m_font.get()));
    fonts.ClearTexData();
}

void ImGuiBackend::BeginFrame(const StageTime& time) {
    if (m_hasBegun && m_frame == time.frame) return;
    if (m_hasBegun) ImGui::EndFrame();  // the last frame was never drawn
    m_hasBegun = true;
    m_frame = time.frame;
    ImGuiIO& io = ImGui::GetIO();
    const Vector2 size = World::Instance().screenSize;
    io.DisplaySize = {size.x, size.y};
    // After its first frame, Dear ImGui asserts that the time step is positive.
    io.DeltaTime = std::max(time.realSeconds(), 1e-4f);
    // Must come after DisplaySize is set, which it uses to flip y, and before NewFrame, which
    // evaluates the input.
    ReadInput();
    ImGui::NewFrame();
}

void ImGuiBackend::ReadInput() {
    ImGuiIO& io = ImGui::GetIO();
    TouchInput& input = TouchInput::Instance();
    const std::vector<Touch>& touches = input.touches();
    const Vector2 place = touches.empty() ? input.pointer() : touches.front().position;
    const bool isTouched = !touches.empty() && touches.front().phase <= TouchPhase::Stationary;
    // Dear ImGui counts y from the top: at a height of 1080, a y of 1000 becomes 80.
    imgui::TellInputs({place.x, io.DisplaySize.y - place.y}, isTouched);
    for (const TouchInput::Stroke& stroke : input.strokes()) io.AddInputCharactersUTF8(stroke.text.c_str());
    // Written only when Dear ImGui's wish changes, so that a value set elsewhere survives the
    // other frames. The wish dates from the previous NewFrame.
    if (io.WantTextInput != m_wantedText) input.wantsText = m_wantedText = io.WantTextInput;
}

void ImGuiBackend::OnDraw(DrawList& list) {
    // Computes the triangles of the developer windows when World::drawList() is filled. That happens at the end of the
    // frame, when all windows have been built. A screenshot has its own draw list, and shows no windows if it is taken
    // earlier in the frame.
    const World& world = World::Instance();
    // The list is compared first: for any other list, m_hasBegun must stay set, or the frame would
    // never be finished.
    if (&list == &world.drawList() && std::exchange(m_hasBegun, false)) FinishFrame();
    // Either the windows are still being built, or none were begun in this frame and m_calls holds
    // those of an earlier one.
    if (m_hasBegun || m_frame != world.time().frame) return;
    for (const DrawCall& call : m_calls) list.Add(call);

    const Vector2 half = world.screenSize * 0.5f;
    CameraView camera;
    camera.object = &object();
    camera.depth = INT_MAX;
    camera.layers = 0;
    // The negative height turns y around: 0, the top edge for Dear ImGui, becomes 1, and the
    // bottom edge -1.
    camera.projection = NormalizingMatrix(half, {half.x, -half.y});
    camera.clearsColour = false;
    list.AddCamera(std::move(camera));
}

void ImGuiBackend::FinishFrame() {
    // Render also ends the frame, so EndFrame is not needed here.
    ImGui::Render();
    const ImDrawData& windows = *ImGui::GetDrawData();
    m_mesh.vertices.clear();
    m_mesh.indices.clear();
    m_clips.clear();
    m_calls.clear();
    // Reserved in advance, because the draw calls point into m_clips.
    size_t count = 0;
    for (int i = 0; i < windows.CmdListsCount; ++i) count += windows.CmdLists[i]->CmdBuffer.size();
    m_clips.reserve(count);

    for (int i = 0; i < windows.CmdListsCount; ++i) {
        const auto firstIndex = static_cast<uint32_t>(m_mesh.indices.size());
        AddToMesh(*windows.CmdLists[i]);
        AddCalls(*windows.CmdLists[i], firstIndex);
    }
    m_mesh.MarkChanged();
}

void ImGuiBackend::AddToMesh(const ImDrawList& windows) {
    // Each list numbers its vertices from 0. If the mesh already holds 100, index 2 becomes 102,
    // plus the command's VtxOffset.
    const auto first = static_cast<uint32_t>(m_mesh.vertices.size());
    for (const ImDrawVert& theirs : windows.VtxBuffer) {
        Vertex& vertex = m_mesh.vertices.emplace_back();
        vertex.position = {theirs.pos.x, theirs.pos.y, 0};
        vertex.uv = {theirs.uv.x, theirs.uv.y};
        const auto part = [&](int shift) { return static_cast<uint8_t>(theirs.col >> shift); };
        vertex.colour = {part(IM_COL32_R_SHIFT), part(IM_COL32_G_SHIFT), part(IM_COL32_B_SHIFT),
                         part(IM_COL32_A_SHIFT)};
    }
    // Indices are appended command by command without gaps. AddCalls relies on this order when it
    // adds up ElemCount.
    for (const ImDrawCmd& command : windows.CmdBuffer) {
        for (unsigned i = 0; i < command.ElemCount; ++i)
            m_mesh.indices.push_back(first + command.VtxOffset +
                                     windows.IdxBuffer[static_cast<int>(command.IdxOffset + i)]);
    }
}

void ImGuiBackend::AddCalls(const ImDrawList& windows, uint32_t firstIndex) {
    for (const ImDrawCmd& command : windows.CmdBuffer) {
        const ImVec4& seen = command.ClipRect;
        const Vector2 half = {(seen.z - seen.x) / 2, (seen.w - seen.y) / 2};
        // An empty rectangle shows nothing, and would make NormalizingMatrix divide by 0.
        if (command.ElemCount > 0 && half.x > 0 && half.y > 0) {
            m_clips.push_back({NormalizingMatrix({seen.x + half.x, seen.y + half.y}, half), {}});
            DrawCall call;
            call.object = &object();
            call.isForOwnCamera = true;
            call.isWidget = true;
            // Grows with each call, 1, 2, 3 and so on, which preserves Dear ImGui's order from
            // back to front.
            call.order.widgetDepth = static_cast<int>(m_clips.size());
            call.material = &m_material;
            call.pages[0] = reinterpret_cast<const Texture*>(command.GetTexID());
            call.mesh = &m_mesh;
            call.firstIndex = firstIndex;
            call.indexCount = command.ElemCount;
            call.clip = &m_clips.back();
            m_calls.push_back(call);
        }
        // Skipped commands count too, since their indices are in the mesh. After commands of 6 and
        // 12 indices, the third begins 18 further on.
        firstIndex += command.ElemCount;
    }
}

}  // namespace hc
