// The steps of a role's quality: what each step costs, and by which factor it multiplies the role's attributes. The
// game never loads this table.
#pragma once

#include <cstdint>
#include <string_view>
#include <vector>

#include "client/halltables/Amounts.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct QualityAttrCor {
    int32_t roleId = 0, quality = 0, symbol = 0;
    Amounts consume;
    float factor = 0;
};

class QualityAttrCorConfig : public ConfigBase {
public:
    QualityAttrCorConfig();

    // If the table has no such row, GetConsume() returns nullptr, and GetFactor() returns 1.
    const Amounts* GetConsume(int32_t roleId, int32_t quality) const;
    float GetFactor(int32_t roleId, int32_t quality) const;

    std::vector<QualityAttrCor> configs;

private:
    void Read(std::string_view text);
    const QualityAttrCor* Find(int32_t roleId, int32_t quality) const;
};

}  // namespace hc
