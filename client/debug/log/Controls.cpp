/*
 * Wraps ImGui calls so that the developers' windows share one look and one unit of size. Each
 * colour that is pushed here is popped in the same function, so nothing leaks into the caller's
 * style.
 */
#include "client/debug/log/Controls.h"

#include <algorithm>

#include "stage/device/Device.h"
#include "stage/objects/World.h"
#include "stage/touch/TouchInput.h"

namespace hc::controls {

namespace {

void PushTextColour(const Colour& colour) {
    ImGui::PushStyleColor(ImGuiCol_Text, {colour.r, colour.g, colour.b, colour.a});
}

}  // namespace

float Inch() {
    return std::max(Device::Instance().dotsPerInch(), World::Instance().screenSize.x / 6);
}

void Text(std::string_view text, const Colour& colour) {
    PushTextColour(colour);
    // An empty view may hold a null pointer, and ImGui needs a valid start of the text.
    const char* const begin = text.empty() ? "" : text.data();
    ImGui::TextUnformatted(begin, begin + text.size());
    ImGui::PopStyleColor();
}

bool Toggle(const char* label, bool& isOn, float width, const Colour& colourWhenOn) {
    // The colour is chosen before the click is known, so a switch changes its colour one frame
    // later.
    PushTextColour(isOn ? colourWhenOn : tints::kGrey);
    const bool isClicked = ImGui::Button(label, {width, 0});
    ImGui::PopStyleColor();
    if (isClicked) isOn = !isOn;
    return isClicked;
}

void Badge(const char* name, std::string_view text, ImVec2 place, ImVec2 size, const Colour& colour, bool allowDrag) {
    // The place is set only once, or a window that may be dragged would jump back in each frame.
    ImGui::SetNextWindowPos(place, ImGuiCond_Once);
    ImGui::SetNextWindowSize(size);
    ImGui::Begin(name, nullptr, allowDrag ? kBare & ~ImGuiWindowFlags_NoMove : kBare);
    const ImVec2 needed = ImGui::CalcTextSize(text.data(), text.data() + text.size());
    // A text 80 wide in a window 200 wide starts at (200 - 80) / 2 = 60.
    ImGui::SetCursorPos({(size.x - needed.x) / 2, (size.y - needed.y) / 2});
    Text(text, colour);
    ImGui::End();
}

bool IsShortcutPressed(Key key) {
    const TouchInput& input = TouchInput::Instance();
    return input.WasPressed(key) && !input.wantsText;
}

}  // namespace hc::controls
