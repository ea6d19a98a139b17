// Brings fingers and keys to the windows for developers, and their triangles to the draw list. The first window makes
// it; nobody else needs to know.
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

    // Before the first window of each frame; the others change nothing.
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

    static inline Ref<ImGuiBackend> s_screen;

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
