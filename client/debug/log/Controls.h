// Colours and controls that the developers' windows share.
#pragma once

#include <imgui.h>

#include <string_view>

#include "client/common/LoggerCoreAdapter.h"
#include "stage/maths/Colour.h"

namespace hc {

enum class Key;

namespace tints {
inline constexpr Colour kBlack = {0, 0, 0, 1};
inline constexpr Colour kBlue = {0, 0, 1, 1};
inline constexpr Colour kClear = {0, 0, 0, 0};
inline constexpr Colour kCyan = {0, 1, 1, 1};
inline constexpr Colour kGreen = {0, 1, 0, 1};
inline constexpr Colour kGrey = {0.5f, 0.5f, 0.5f, 1};
inline constexpr Colour kMagenta = {1, 0, 1, 1};
inline constexpr Colour kRed = {1, 0, 0, 1};
inline constexpr Colour kWhite = {1, 1, 1, 1};
inline constexpr Colour kYellow = {1, 0.92156863f, 0.015686275f, 1};

constexpr Colour Of(LogType type) {
    return type == LogType::Log ? kGreen : type == LogType::Warning ? kYellow : kRed;
}
}  // namespace tints

namespace controls {

// Flags for a window that has no title or frame, and can't be moved.
inline constexpr ImGuiWindowFlags kBare =
    ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoFocusOnAppearing;

// Returns the unit in which windows are measured: an inch in pixels, or a sixth of the screen's width if that is more.
float Inch();
void Text(std::string_view text, const Colour& colour = tints::kWhite);
// Draws a button that switches `isOn`. Returns whether it was clicked.
bool Toggle(const char* label, bool& isOn, float width = 0, const Colour& colourWhenOn = tints::kWhite);
// Draws a small window with a text in its centre.
void Badge(const char* name, std::string_view text, ImVec2 place, ImVec2 size, const Colour& colour, bool allowDrag);
// Returns whether a key was pressed as a shortcut, not to type text into a field.
bool IsShortcutPressed(Key key);

}  // namespace controls

}  // namespace hc
