// Converts the platform's record of a role to the smaller one that the match engine needs.
#pragma once

#include <optional>

#include "client/account/AccountRecords.h"
#include "schema/core/MatchData.h"

namespace hc {

namespace GameUtils {

core::RoleInfoCore ConvertRoleInfo(const msg::RoleInfo& roleInfo);
// Returns nullopt, and logs an error, if `roleInfo` is nullptr.
std::optional<core::RoleInfoCore> ConvertRoleInfo(const msg::RoleInfo* roleInfo);

}  // namespace GameUtils

}  // namespace hc
