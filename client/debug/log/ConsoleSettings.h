// What the console remembers on the device: filters, switches and the script lines that were run.
#pragma once

#include <string>
#include <vector>

namespace hc {

struct ConsoleSettings {
    // The preset lines stand after those of the history.
    void Load(const std::vector<std::string>& presetScript);
    void Store() const;
    // To the front of the history, which holds ten, and each once.
    void Remember(std::string line);

    bool showLog = true;
    bool showWarning = true;
    bool showError = true;
    bool errorPause = false;
    std::vector<std::string> filters;
    std::vector<std::string> scriptHistory;  // newest first
};

}  // namespace hc
