// The season pass. Each ranked season has a group of levels. A level has a free award, and a second one for players who
// bought the pass.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/OrderedMap.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct PassData {
    uint32_t pass_id = 0;
    uint32_t QualifyingNewerSeason = 0;
    uint32_t pass_awardgroup = 0;
    std::string show_image;
    uint32_t final_award = 0;
};

struct PassLevelData {
    uint32_t pass_level = 0, pass_exp = 0;
};

struct PassAwardData {
    uint32_t pass_level = 0, pass_awardgroup = 0;
    std::string pass_award, super_award;
    uint32_t is_keyaward = 0;
};

class PassConfig : public ConfigBase {
public:
    PassConfig();

    // These return an empty map, or 0, if there is no such row.
    OrderedMap<uint32_t, PassAwardData> GetPassAwardListByGroup(int32_t group) const;
    uint32_t GetPassLevelExp(int32_t level) const;
    uint32_t GetGroupBySeason(int32_t season) const;

    OrderedMap<uint32_t, PassData> passLists;
    OrderedMap<uint32_t, PassLevelData> passLevelLists;
    OrderedMap<uint32_t, PassAwardData> passAwardLists;  // key: level, so each level is in only one group

private:
    void ReadPasses(std::string_view text);
    void ReadLevels(std::string_view text);
    void ReadAwards(std::string_view text);
};

}  // namespace hc
