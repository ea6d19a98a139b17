/*
 * Keeps a player's progress in a chapter and its sections, as copied from the platform's records.
 * Init sets up a chapter, and ChangeData applies later records. Both go through UpdateProgress,
 * which creates the sections that are still missing.
 */
#include "client/account/Chapter.h"

#include <algorithm>

#include "client/halltables/CareerConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Career.h"

namespace hc {

// ChangeData covers the fields that later records may change. The fields set here keep their first
// values when a section is updated.
void Section::Init(const msg::SectionProto& data, const std::string& playerID) {
    ChangeData(data);
    get_role = data.get_role;
    is_activate = data.is_activate;
    player_id = playerID;
}

void Section::ChangeData(const msg::SectionProto& data) {
    id = data.id;
    is_complete = data.is_complete == 1;
    challenge_times = data.challenge_times;
    buy_times = data.buy_times;
    medal_rank = data.medal_rank;
}

void Chapter::Init(const msg::ChapterProto& data, const std::string& playerID) {
    id = data.id;
    // This must come before UpdateProgress, which passes the player's ID on to new sections.
    player_id = playerID;
    UpdateProgress(data);
}

void Chapter::ChangeData(const msg::ChapterProto& data) {
    UpdateProgress(data);
    // UpdateProgress has added the missing sections, so GetSection can't return nullptr here.
    for (const msg::SectionProto& record : data.sections) GetSection(record.id)->ChangeData(record);
}

// Updates the chapter's own progress, and adds new sections.
void Chapter::UpdateProgress(const msg::ChapterProto& data) {
    is_complete = data.is_complete == 1;
    is_bronze_awarded = data.is_bronze_awarded == 1;
    is_silver_awarded = data.is_silver_awarded == 1;
    is_gold_awarded = data.is_gold_awarded == 1;
    star_num = data.star_num;
    for (const msg::SectionProto& record : data.sections) {
        // AddSection returns false for a section that exists, so Init doesn't overwrite it.
        if (AddSection(record.id)) GetSection(record.id)->Init(record, player_id);
    }
}

Section* Chapter::GetSection(uint32_t sectionID) const {
    const auto* section = sections.Find(sectionID);
    return section ? section->get() : nullptr;
}

bool Chapter::CheckSectionComplete(uint32_t sectionID) const {
    const Section* section = GetSection(sectionID);
    return section && section->is_complete;
}

bool Chapter::CheckAllSectionComplete() const {
    // Also true for a chapter without sections.
    return std::ranges::all_of(sections, [](const auto& entry) { return entry.second->is_complete; });
}

bool Chapter::AddFirstSection() {
    const auto* row = ConfigManager::GetConfig<CareerConfig>()->GetChapterData(id);
    if (row) AddSection(row->first_section_id);
    // Tells whether the chapter has a row in the table, not whether a section was added: it's also
    // true if the section already existed.
    return row != nullptr;
}

bool Chapter::AddSection(uint32_t sectionID) {
    if (sections.Contains(sectionID)) return false;
    sections.InsertOrAssign(sectionID, std::make_shared<Section>())->id = sectionID;
    return true;
}

}  // namespace hc
