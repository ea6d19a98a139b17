// The career: chapters, each a chain of sections. A section is a match against a computer team. It has three goals that
// earn stars, a dialogue before and after, and awards from a library of packs.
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

    // These return nullptr or nullopt, and log it, for an unknown id.
    const cfg::ChapterConfig* GetChapterData(uint32_t chapterID) const;
    const cfg::SectionConfig* GetSectionData(uint32_t sectionID) const;
    const cfg::AwardPackConfig* GetAwardPackConfig(uint32_t packID) const;
    const std::vector<uint32_t>* GetSectionAllGoodsList(uint32_t section_id) const;
    std::optional<std::string> GetStarConditionString(uint32_t id, uint32_t value) const;

    // Returns the awards for win number `times`, counted from 1. The library's packs take turns.
    const std::vector<cfg::AwardConfig>* GetGoodsList(uint32_t libID, int32_t times) const;
    const std::vector<cfg::AwardConfig>* GetAwardList(uint32_t libID) const;  // awards of the library's first pack

    OrderedMap<uint32_t, cfg::ChapterConfig> chapterConfig;
    OrderedMap<uint32_t, cfg::SectionConfig> sectionConfig;
    OrderedMap<uint32_t, std::vector<uint32_t>> assistConfig, sectionAwardsConfig;  // by section: role ids; goods ids
    OrderedMap<uint32_t, cfg::CareerAwardLibConfig> careerAwardLibConfig;
    OrderedMap<uint32_t, cfg::AwardPackConfig> awardPackConfig;  // no file fills it; GetGoodsList() looks here first
    OrderedMap<uint32_t, std::vector<cfg::PlotConfig>> plotConfig;
    OrderedMap<uint32_t, std::string> dialogConfig, starConditionConfig;
    OrderedMap<uint32_t, cfg::BuyGameTimesConfig> sectionResetConfig;  // price of a day's first, second, ... reset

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
