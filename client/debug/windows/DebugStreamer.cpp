/*
 * Turns a message that others write into a short history on the screen. AppendMessage() and
 * SetMessage() change it only while debug messages are enabled. OnUpdate() compares it with the
 * text of the last update and, on a change, puts the whole message in the history and rebuilds the
 * text that OnWindow() draws.
 */
#include "client/debug/windows/DebugStreamer.h"

#include "client/debug/log/Controls.h"
#include "stage/objects/SceneObject.h"

namespace hc {

void DebugStreamer::OnCreated() {
    object().staysAcrossScenes = true;
}

void DebugStreamer::AppendMessage(std::string_view text) {
    if (Debugger::Instance().EnableDebugMsg) message += text;
}

void DebugStreamer::SetMessage(std::string_view text) {
    if (Debugger::Instance().EnableDebugMsg) message = text;
}

void DebugStreamer::OnUpdate(const StageTime&) {
    constexpr std::string_view pattern = "-\\|/";
    if (message == _message) return;
    _message = message;
    messageHistory.push_front(showLineMovement ? message + '\t' + pattern[patternIndex] : message);
    patternIndex = (patternIndex + 1) % pattern.size();
    if (messageHistory.size() > numberOfLines) messageHistory.resize(numberOfLines);

    m_displayText.clear();
    for (size_t i = messageHistory.size(); i-- > 0;) m_displayText.append(messageHistory[i]).append(i > 0 ? "\n" : "");
}

void DebugStreamer::OnWindow() {
    if (m_displayText.empty()) return;
    if (anchorAt >= 0 && anchorAt < 9) {
        const ImVec2 screen = ImGui::GetIO().DisplaySize;
        // The share is both the place between the margins and the window's pivot. The default 6
        // gives {0, 1}: on a screen 1080 pixels high, y is 5 + 1070 * 1 = 1075, where the window's
        // bottom edge lies.
        const ImVec2 share = {anchorAt % 3 * 0.5f, anchorAt / 3 * 0.5f};
        const auto along = [this](float length, float part) { return pixelOffset + (length - 2 * pixelOffset) * part; };
        ImGui::SetNextWindowPos({along(screen.x, share.x), along(screen.y, share.y)}, ImGuiCond_Always, share);
    }
    ImGui::SetNextWindowBgAlpha(0.5f);
    ImGui::Begin("Debug Streamer", nullptr,
                 controls::kBare | ImGuiWindowFlags_NoInputs | ImGuiWindowFlags_AlwaysAutoResize);
    controls::Text(m_displayText);
    ImGui::End();
}

}  // namespace hc
