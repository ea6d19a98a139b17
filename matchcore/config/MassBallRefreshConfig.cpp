/*
 * Loads the ball waves of the MassBallRefresh table and hands them out by index. A wave's index is
 * its position among the rows that were read, counted from 0.
 */
#include "matchcore/config/MassBallRefreshConfig.h"

#include "base/Errors.h"
#include "matchcore/config/TableReader.h"

namespace hc {

MassBallRefreshConfig::MassBallRefreshConfig() {
    RegisterFile("MassBallRefresh", [this](std::string_view text) { Read(text); });
}

void MassBallRefreshConfig::Read(std::string_view text) {
    static const TableReader<MassBallRefreshInfo> kColumns = {
        {"interval", &MassBallRefreshInfo::interval},
        {"special_num", &MassBallRefreshInfo::special},
        {"normal_num", &MassBallRefreshInfo::normal},
    };
    refresh_infos.clear();
    kColumns.Read(text, [this](const MassBallRefreshInfo& wave) { refresh_infos.push_back(wave); });
}

const MassBallRefreshInfo& MassBallRefreshConfig::GetRefreshInfo(int32_t index) const {
    // Rejects a negative index before the cast to size_t would make it huge. With 3 waves, 0 to 2
    // are valid and 3 throws.
    if (index < 0 || index >= GetRefreshInfoCount()) throw RangeError(Format("There is no wave of balls {0}.", index));
    return refresh_infos[static_cast<size_t>(index)];
}

}  // namespace hc
