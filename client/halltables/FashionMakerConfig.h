// Recipes for clothes: the goods and money needed to make a piece, and what taking one apart costs and gives.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Goods.h"

namespace hc {

class FashionMakerConfig : public ConfigBase {
public:
    struct Share {
        uint32_t key = 0;  // goods id
        uint32_t value = 0;
    };

    FashionMakerConfig();

    // These return an empty list, or 0, for clothing without a row.
    std::vector<Share> GetStuffByID(uint32_t id) const { return SharesOf(id, &Row::make_stuff); }
    std::vector<Share> GetMakeCostByID(uint32_t id) const { return SharesOf(id, &Row::make_consume); }
    std::vector<Share> GetDecomposeCostByID(uint32_t id) const { return SharesOf(id, &Row::decompose_consume); }
    uint32_t GetDecomposeAwardByID(uint32_t id) const;

    std::vector<cfg::FashionMakeAndDecomposeConfig> fashionMakeConfig;

private:
    using Row = cfg::FashionMakeAndDecomposeConfig;

    void Read(std::string_view text);
    std::vector<Share> SharesOf(uint32_t id, std::string Row::*list) const;
};

}  // namespace hc
