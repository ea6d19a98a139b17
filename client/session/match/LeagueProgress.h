// Applies the result of a match to the account. Each league has its own part in the platform's answer. If that part is
// missing, the account doesn't change, and for most leagues a warning is logged.
#pragma once

#include <cstdint>
#include <optional>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct ExitGameResp;
}

namespace hc {

// Updates the account from the platform's answer. Returns the change in the ladder or challenge score; 0 in other
// leagues; nullopt for an unknown league.
std::optional<int32_t> ApplyLeagueProgress(const msg::ExitGameResp& resp);

}  // namespace hc
