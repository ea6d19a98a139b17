// The profiler of the main thread, and its window. While it is on, each section that ProfileTool marks has a watcher,
// which counts its calls and sums up their time, that of the sections inside it included.
#pragma once

#include <string>
#include <utility>
#include <vector>

#include "base/Clock.h"
#include "base/ProfileTool.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class Watchers : public DeveloperWindow, private IProfiler {
public:
    struct Watcher {
        double total() const { return std::chrono::duration<double, std::milli>(watch).count(); }
        double average() const { return total() / calls; }  // not a number before the first call

        std::string ID;
        int32_t calls = 0;
        Clock::Duration watch{};
    };

    // Into a new file in the data folder. All then count from 0 again.
    void SaveWatchers();

protected:
    void OnEnabled() override { ProfileTool::set_profiler(this); }
    void OnDisabled() override { ProfileTool::set_profiler(nullptr); }
    void OnWindow() override;

private:
    void Begin(const char* name) override;
    void End() override;

    std::vector<Watcher> watcherPool = {{"None"}};           // the others in the order in which they were met
    std::vector<std::pair<size_t, Clock::Duration>> m_open;  // whose section, and since when
};

}  // namespace hc
