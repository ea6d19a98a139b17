/*
 * Registers a reader at construction that turns each row of the file into a trial card, stored
 * under its card id for lookups.
 */
#include "client/halltables/ExperienceRoleConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

ExperienceRoleConfig::ExperienceRoleConfig() {
    RegisterFile("FreeLimit", [this](std::string_view text) { Read(text); });
}

void ExperienceRoleConfig::Read(std::string_view text) {
    using Row = ExperienceRoleData;
    static const TableReader<Row> kColumns = {
        {"experienceCardID", &Row::id},  {"experienceCardName", &Row::experience_card_name},
        {"roleID", &Row::role_id},       {"daysCount", &Row::days_count},
        {"moneyType", &Row::money_type}, {"moneyCount", &Row::money_count},
    };
    // Returns before the map is touched, so a text without rows leaves the cards as they are and
    // logs no completion message.
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& card) { experienceRoleDataConfig.InsertUnique(card.id, card); });
    Debug::Log(" ExperienceRoleConfig 配置读取完成");
}

}  // namespace hc
