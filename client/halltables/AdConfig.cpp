/*
 * Loads the advertising slots into a map by id and finds them by category. The search for a
 * category and subcategory first gathers the category's slots, then takes the first that matches.
 */
#include "client/halltables/AdConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

AdConfig::AdConfig() {
    RegisterFile("Adconfig", [this](std::string_view text) { Read(text); });
}

void AdConfig::Read(std::string_view text) {
    using Row = AdData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"category", &Row::category},
        {"sub_category", &Row::sub_category},
        {"cooldown_time", &Row::cooldown_time},
        {"ad_time", &Row::ad_time},
        {"ad_type", &Row::ad_type},
        {"awardpack", &Row::awardpack},
        {"adid_google", &Row::adid_google},
        {"adid_huawei", &Row::adid_huawei},
        {"adid_pangle", &Row::adid_pangle},
    };
    // The first row with an id wins, and rows already in the map are kept.
    if (HasRows(text)) kColumns.Read(text, [this](Row& row) { AdLists.InsertIfAbsent(row.id, row); });
}

const AdData* AdConfig::GetAdDataByCategoryAndSub_category(uint32_t category, uint32_t sub_category) const {
    for (const AdData* slot : getAdDataByCategory(category)) {
        if (slot->sub_category == sub_category) return slot;
    }
    // Reached for an unknown category too, because its list of slots is empty.
    return nullptr;
}

std::vector<const AdData*> AdConfig::getAdDataByCategory(uint32_t category) const {
    std::vector<const AdData*> slots;
    // `slot` must be a reference: the result holds pointers to the entries in `AdLists`, which
    // keeps ownership.
    for (const auto& [id, slot] : AdLists) {
        if (slot.category == category) slots.push_back(&slot);
    }
    return slots;
}

}  // namespace hc
