// Writes what a match has brought into the account. Each league has its own part of the platform's answer; one that is
// missing is a warning, and changes nothing.
#pragma once

#include <cstdint>
#include <optional>

#include "schema/Namespaces.h"

namespace zarn::proto::msg {
struct ExitGameResp;
}

namespace hc {

// By how much the league's score has changed, where the result screen shows that. None for a league that is none.
std::optional<int32_t> ApplyLeagueProgress(const msg::ExitGameResp& resp);

}  // namespace hc
