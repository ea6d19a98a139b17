// Why the connection to the platform has ended for good: the text that the player reads, and where the button below it
// leads.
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
    LogoutTarget target = LogoutTarget::ToLogin;

    // Returns the reason whose text has this key.
    static DisconnectReason Of(std::string_view key, LogoutTarget target = LogoutTarget::ToLogin);
    // These return the reason for which the platform has refused the player's entry, or has logged him out.
    static DisconnectReason Of(msg::ErrorID reason);
    static DisconnectReason Of(msg::LogoutType type);
};

}  // namespace hc
