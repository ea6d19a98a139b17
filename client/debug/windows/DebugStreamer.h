// Shows the match's latest debug messages at an edge of the screen, the newest at the bottom. If `message` has changed
// since the last frame, its new text is added.
#pragma once

#include <deque>
#include <string>

#include "matchcore/terms/Debugger.h"
#include "stage/tools/DeveloperWindow.h"

namespace hc {

class DebugStreamer : public DeveloperWindow, public Debugger::ISteamer {
public:
    void AppendMessage(std::string_view text) override;
    void SetMessage(std::string_view text) override;
    const std::string& displayText() const { return m_displayText; }

    std::string message;
    bool showLineMovement = false;  // shows a spinner after each line
    int anchorAt = 6;               // position on the screen, row by row from 0 (top left) to 8 (bottom right)
    size_t numberOfLines = 5;
    int pixelOffset = 5;

protected:
    void OnCreated() override;
    void OnUpdate(const StageTime& time) override;
    void OnWindow() override;

private:
    std::string _message;
    std::deque<std::string> messageHistory;  // newest first
    std::string m_displayText;
    size_t patternIndex = 0;
};

}  // namespace hc
