/*
 * Adds up calls and time for each named section and shows the totals in a window. Begin and End
 * work as a stack: Begin pushes the section's index and start time on `m_open`, and End closes the
 * innermost one, so the calls must be nested in pairs. SaveWatchers writes out the same pool that
 * the window draws, then starts it again from 0.
 */
#include "client/debug/windows/Watchers.h"

#include <algorithm>

#include "base/Files.h"
#include "base/LocalTime.h"
#include "client/common/GlobalConst.h"
#include "client/debug/log/Controls.h"
#include "client/ui/CatchAndLog.h"

namespace hc {

void Watchers::Begin(const char* name) {
    const auto known = std::ranges::find(watcherPool, std::string_view(name), &Watcher::ID);
    // Computed before push_back, which can invalidate `known`. For a new name, it is the old size:
    // with 3 entries, the new one gets index 3.
    const auto index = static_cast<size_t>(known - watcherPool.begin());
    if (known == watcherPool.end()) watcherPool.push_back({name});
    ++watcherPool[index].calls;
    // An index stays correct when a nested section makes the pool grow, while a pointer would not.
    // The clock is read after the search, so the search isn't counted in this section.
    m_open.emplace_back(index, Clock::Now());
}

void Watchers::End() {
    // An End without an open section changes nothing.
    if (m_open.empty()) return;
    watcherPool[m_open.back().first].watch += Clock::Now() - m_open.back().second;
    m_open.pop_back();
}

void Watchers::SaveWatchers() {
    constexpr size_t kNameWidth = 40;
    std::string text;
    for (const Watcher& watcher : watcherPool) {
        std::string name = watcher.ID;
        // The maximum keeps resize from cutting names longer than 40 characters.
        name.resize(std::max(name.size(), kNameWidth), ' ');
        text += Format("{0} Calls:{1}\tTotal:{2:F3}\tAverage:{3:F3}\n", name, watcher.calls, watcher.total(),
                       watcher.average());
    }
    const std::filesystem::path file =
        GlobalConst::PersistentDataPath() / LocalTimeText("Watchers_%Y-%m-%d(%H.%M.%S).log");
    CatchAndLog([&] { WriteFile(file, text); });
    // The entries keep their names and places, so the indexes in `m_open` stay valid.
    for (Watcher& watcher : watcherPool) watcher = {watcher.ID};
}

void Watchers::OnWindow() {
    const ImVec2 screen = ImGui::GetIO().DisplaySize;
    // The pivot {1, 0} puts the window's top right corner at this point, so it touches the
    // screen's right edge.
    ImGui::SetNextWindowPos({screen.x, screen.y * 0.12f}, ImGuiCond_Once, {1, 0});
    ImGui::SetNextWindowSize({screen.x * 0.32f, screen.y * 0.75f}, ImGuiCond_Once);
    ImGui::Begin("Watchers");
    if (ImGui::Button("Save")) SaveWatchers();
    if (ImGui::BeginTable("Sections", 4, ImGuiTableFlags_RowBg | ImGuiTableFlags_SizingFixedFit)) {
        for (const char* title : {"section", "calls", "total ms", "mean ms"}) ImGui::TableSetupColumn(title);
        ImGui::TableHeadersRow();
        for (const Watcher& watcher : watcherPool) {
            // Hides sections without calls, such as those not run since the last save, whose
            // average would be 0 divided by 0.
            if (watcher.calls == 0) continue;
            for (const std::string& cell : {watcher.ID, std::to_string(watcher.calls),
                                            Format("{0:F3}", watcher.total()), Format("{0:F3}", watcher.average())}) {
                ImGui::TableNextColumn();
                controls::Text(cell);
            }
        }
        ImGui::EndTable();
    }
    // ImGui needs this call whatever Begin returned, but EndTable only after a successful
    // BeginTable.
    ImGui::End();
}

}  // namespace hc
