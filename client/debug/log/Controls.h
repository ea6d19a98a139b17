// What the developers' windows have in common.
#pragma once

#include <imgui.h>

#include <string_view>

#include "client/debug/log/LoggerCoreAdapter.h"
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

// A window without title and frame, which stays where it is put.
inline constexpr ImGuiWindowFlags kBare =
    ImGuiWindowFlags_NoDecoration | ImGuiWindowFlags_NoMove | ImGuiWindowFlags_NoFocusOnAppearing;

// An inch in pixels, or a sixth of the screen where that is more: sizes are shares of it.
float Inch();
void Text(std::string_view text, const Colour& colour = tints::kWhite);
// A button that stays down. True when it was clicked.
bool Toggle(const char* label, bool& isOn, float width = 0, const Colour& colourWhenOn = tints::kWhite);
// A small window with one text in its middle.
void Badge(const char* name, std::string_view text, ImVec2 place, ImVec2 size, const Colour& colour, bool allowDrag);
// A key as a command: not while it belongs to a text that somebody types.
bool IsCommanded(Key key);

}  // namespace controls

}  // namespace hc
