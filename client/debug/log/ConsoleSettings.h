// The console's settings, which are stored on the device: filters, switches and the latest lines of script.
#pragma once

#include <string>
#include <vector>

namespace hc {

struct ConsoleSettings {
    // Loads the settings. The preset lines follow those of the stored history.
    void Load(const std::vector<std::string>& presetScript);
    void Store() const;
    // Puts the line at the front of the history, which has up to ten lines, each of them once.
    void Remember(std::string line);

    bool showLog = true;
    bool showWarning = true;
    bool showError = true;
    bool errorPause = false;
    std::vector<std::string> filters;
    std::vector<std::string> scriptHistory;  // newest first
};

}  // namespace hc
