// A profiler for the main thread, with a window for its results. While it is enabled, it counts the calls of each
// section that ProfileTool marks, and adds up their time. The time of nested sections is included.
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

    // Writes the results to a new file in the data folder, and sets all counts and times to 0.
    void SaveWatchers();

protected:
    void OnEnabled() override { ProfileTool::set_profiler(this); }
    void OnDisabled() override { ProfileTool::set_profiler(nullptr); }
    void OnWindow() override;

private:
    void Begin(const char* name) override;
    void End() override;

    std::vector<Watcher> watcherPool = {{"None"}};           // "None", then the sections in order of their first call
    std::vector<std::pair<size_t, Clock::Duration>> m_open;  // open sections: index in watcherPool, and start time
};

}  // namespace hc
