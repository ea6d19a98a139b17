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

enum class LogoutTarget { ToLogin, ToChoiceOfAccount };

struct DisconnectReason {
    std::string words;
    LogoutTarget way = LogoutTarget::ToLogin;

    // The text of that key.
    static DisconnectReason Of(std::string_view key, LogoutTarget way = LogoutTarget::ToLogin);
    // For a refused entry, or the result with which he was sent away.
    static DisconnectReason Of(msg::ErrorID reason);
    static DisconnectReason Of(msg::LogoutType type);
};

}  // namespace hc
