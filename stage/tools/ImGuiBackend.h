// Connects Dear ImGui to the stage: it passes touches and keys to the developer windows, and adds their triangles to
// the draw list. The first developer window creates it.
#pragma once

#include <memory>
#include <vector>

#include "stage/draw/DrawList.h"
#include "stage/objects/Component.h"

struct ImDrawList;

namespace hc {

class Texture;

class ImGuiBackend : public Component {
public:
    static ImGuiBackend& Get();

    // Begins a frame of Dear ImGui. Every developer window calls this first, and only the first call in a frame counts.
    void BeginFrame(const StageTime& time);

protected:
    void OnCreated() override;
    void OnDestroyed() override;
    void OnDraw(DrawList& list) override;

private:
    void MakeFont();
    void ReadInput();
    void FinishFrame();
    void AddToMesh(const ImDrawList& windows);
    void AddCalls(const ImDrawList& windows, uint32_t firstIndex);

    static inline Ref<ImGuiBackend> s_instance;

    uint64_t m_frame = 0;
    bool m_hasBegun = false;
    bool m_wantedText = false;
    std::unique_ptr<Texture> m_font;
    Material m_material;
    Mesh m_mesh;
    std::vector<ClipRegion> m_clips;
    std::vector<DrawCall> m_calls;
};

}  // namespace hc
