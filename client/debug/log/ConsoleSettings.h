// The console's settings, which are stored on the device: filters, switches and the latest lines of script.
#pragma once

#include <string>
#include <vector>

namespace hc {

struct ConsoleSettings {
    // Loads the settings. The lines of `presetScript` are added at the end of the stored history, if it isn't full.
    void Load(const std::vector<std::string>& presetScript);
    void Store() const;
    // Moves or adds the line to the front of the history, which has up to ten different lines.
    void Remember(std::string line);

    bool showLog = true;
    bool showWarning = true;
    bool showError = true;
    bool errorPause = false;
    std::vector<std::string> filters;
    std::vector<std::string> scriptHistory;  // newest first
};

}  // namespace hc
