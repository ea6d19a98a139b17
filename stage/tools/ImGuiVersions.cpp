/*
 * Hides differences between versions of Dear ImGui behind two functions. TellInputs writes the
 * state of the input straight into ImGuiIO before 1.89, and sends it as events from then on. Guard
 * runs a window's code and, if that throws, closes what is open with the recovery functions of the
 * version at hand.
 */
#include "stage/tools/ImGuiVersions.h"

#include <imgui.h>
// imgui_internal.h must follow imgui.h.
#include <imgui_internal.h>

#include <utility>

#include "stage/touch/TouchInput.h"

namespace hc::imgui {

namespace {

constexpr std::pair<ImGuiKey, Key> kKeys[] = {
    {ImGuiKey_Tab, Key::Tab},
    {ImGuiKey_LeftArrow, Key::Left},
    {ImGuiKey_RightArrow, Key::Right},
    {ImGuiKey_Home, Key::Home},
    {ImGuiKey_End, Key::End},
    {ImGuiKey_Delete, Key::Delete},
    {ImGuiKey_Enter, Key::Return},
    {ImGuiKey_Backspace, Key::Backspace},
    {ImGuiKey_Space, Key::Space},
    {ImGuiKey_Escape, Key::Escape},
    {ImGuiKey_A, Key::A},
    {ImGuiKey_C, Key::C},
    {ImGuiKey_V, Key::V},
    {ImGuiKey_X, Key::X},
};

}  // namespace

void TellInputs(Vector2 place, bool isTouched) {
    const TouchInput& input = TouchInput::Instance();
    ImGuiIO& io = ImGui::GetIO();
#if IMGUI_VERSION_NUM < 18900
    io.MousePos = {place.x, place.y};
    io.MouseDown[0] = isTouched;
    io.MouseWheel = input.wheel();
    io.KeyCtrl = input.IsHeld(Key::Control);
    io.KeyShift = input.IsHeld(Key::Shift);
    for (const auto& [theirs, ours] : kKeys) {
        // KeyMap gives the place of a key in KeysDown. Mapping each key to itself lets the next
        // line use the same index.
        io.KeyMap[theirs] = theirs;
        io.KeysDown[theirs] = input.IsHeld(ours);
    }
#else
    // Events are queued until NewFrame. The whole state can be sent each time, because Dear ImGui
    // drops events that change nothing.
    io.AddMousePosEvent(place.x, place.y);
    io.AddMouseButtonEvent(0, isTouched);
    io.AddMouseWheelEvent(0, input.wheel());
    io.AddKeyEvent(ImGuiMod_Ctrl, input.IsHeld(Key::Control));
    io.AddKeyEvent(ImGuiMod_Shift, input.IsHeld(Key::Shift));
    for (const auto& [theirs, ours] : kKeys) io.AddKeyEvent(theirs, input.IsHeld(ours));
#endif
}

void Guard(const std::function<void()>& window) {
#if IMGUI_VERSION_NUM < 19130
    try {
        window();
    } catch (...) {
        // Closes everything that is open in the frame, not just what `window` has opened. So calls
        // of Guard should not be nested inside an open window.
        ImGui::ErrorCheckEndFrameRecover(nullptr);
        throw;
    }
#else
    ImGuiErrorRecoveryState before;
    // Remembers how deep the stacks are, so that the recovery closes only what `window` has added.
    ImGui::ErrorRecoveryStoreState(&before);
    try {
        window();
    } catch (...) {
        ImGuiIO& io = ImGui::GetIO();
        // Otherwise Dear ImGui would end the program, or show a tooltip of its own.
        io.ConfigErrorRecoveryEnableAssert = io.ConfigErrorRecoveryEnableTooltip = false;
        ImGui::ErrorRecoveryTryToRecoverState(&before);
        io.ConfigErrorRecoveryEnableAssert = io.ConfigErrorRecoveryEnableTooltip = true;
        throw;
    }
#endif
}

}  // namespace hc::imgui
