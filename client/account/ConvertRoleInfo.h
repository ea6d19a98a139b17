// From the platform's record of a role to the little that the match engine needs of him.
#pragma once

#include <optional>

#include "client/account/AccountRecords.h"
#include "schema/core/MatchData.h"

namespace hc {

namespace GameUtils {

core::RoleInfoCore ConvertRoleInfo(const msg::RoleInfo& roleInfo);
// None, with an error in the log, for none.
std::optional<core::RoleInfoCore> ConvertRoleInfo(const msg::RoleInfo* roleInfo);

}  // namespace GameUtils

}  // namespace hc
