// Why a player's line to the platform ends for good: what he reads, and where the button below it leads.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
enum class ErrorID : int32_t;
enum class LogoutType : int32_t;
}  // namespace zarn::proto::msg

namespace hc {

enum class WayOut { ToLogin, ToChoiceOfAccount };

struct LineEnd {
    std::string words;
    WayOut way = WayOut::ToLogin;

    // The text of that key.
    static LineEnd Of(std::string_view key, WayOut way = WayOut::ToLogin);
    // For a refused entry, or the result with which he was sent away.
    static LineEnd Of(msg::ErrorID reason);
    static LineEnd Of(msg::LogoutType type);
};

}  // namespace hc
