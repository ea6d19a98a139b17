/*
 * Sorts the list of modes once, on arrival, and then lends it to readers without a copy.
 */
#include "client/halltables/EntertainmentCConfig.h"

#include <algorithm>

#include "client/halltables/TableCells.h"

namespace hc {

void EntertainmentCConfig::InitConfig(std::vector<msg::EntertainmentConfig> configs) {
    // The sort is stable, so modes with equal `sequence` keep the order in which they came.
    std::ranges::stable_sort(configs, {}, &msg::EntertainmentConfig::sequence);
    allConfigs = std::move(configs);
}

const std::vector<msg::EntertainmentConfig>* EntertainmentCConfig::GetAllConfig() const {
    return OrWarn(allConfigs ? &*allConfigs : nullptr, "EntertainmentConfig 未初始化");
}

}  // namespace hc
