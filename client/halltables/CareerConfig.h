// The career: chapters, each a chain of sections. A section is a match against a computer team. It has three objectives
// that earn stars, a dialogue before and after, and awards from a library of packs.
#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/OrderedMap.h"
#include "client/halltables/LogOnce.h"
#include "matchcore/config/ConfigBase.h"
#include "schema/Namespaces.h"
#include "schema/config/Career.h"
#include "schema/config/Goods.h"

namespace hc {

class CareerConfig : public ConfigBase {
public:
    CareerConfig();

    // For an unknown id, these log a message and return nullptr or nullopt.
    const cfg::ChapterConfig* GetChapterData(uint32_t chapterID) const;
    const cfg::SectionConfig* GetSectionData(uint32_t sectionID) const;
    const cfg::AwardPackConfig* GetAwardPackConfig(uint32_t packID) const;
    const std::vector<uint32_t>* GetSectionAllGoodsList(uint32_t section_id) const;
    std::optional<std::string> GetStarConditionString(uint32_t id, uint32_t value) const;

    // Returns the awards for a win. `times` is 1 for the player's first win, 2 for the second, and so on. The library's
    // packs are used in turn.
    const std::vector<cfg::AwardConfig>* GetGoodsList(uint32_t libID, int32_t times) const;
    const std::vector<cfg::AwardConfig>* GetAwardList(uint32_t libID) const;  // awards of the library's first pack

    OrderedMap<uint32_t, cfg::ChapterConfig> chapterConfig;
    OrderedMap<uint32_t, cfg::SectionConfig> sectionConfig;
    // By section: the ids of assistant roles, and the ids of goods that can be won.
    OrderedMap<uint32_t, std::vector<uint32_t>> assistConfig, sectionAwardsConfig;
    OrderedMap<uint32_t, cfg::CareerAwardLibConfig> careerAwardLibConfig;
    OrderedMap<uint32_t, cfg::AwardPackConfig> awardPackConfig;  // empty, because no table file fills it
    OrderedMap<uint32_t, std::vector<cfg::PlotConfig>> plotConfig;
    OrderedMap<uint32_t, std::string> dialogConfig, starConditionConfig;
    // The price of resetting a section. Key: 1 for the first reset of a day, 2 for the second, and so on.
    OrderedMap<uint32_t, cfg::BuyGameTimesConfig> sectionResetConfig;

private:
    void ReadChapters(std::string_view text);
    void ReadSections(std::string_view text);
    void ReadLibraries(std::string_view text);
    void ReadPlots(std::string_view text);
    void ReadStarConditions(std::string_view text);
    void ReadResets(std::string_view text);
    std::optional<uint32_t> PackOf(uint32_t libID, int32_t times) const;

    LogOnce m_noPack;
};

}  // namespace hc
