/*
 * Reads the announcement table into a list and finds the first open entry. The constructor only
 * registers the parser for the table's file.
 */
#include "client/hallui/login/AnnouncementConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

AnnouncementConfig::AnnouncementConfig() {
    RegisterFile(name, [this](std::string_view text) { ParseFileTxt(text); });
}

// The result points into AnnouncementItems, so don't keep it: ParseFileTxt() clears that list
// whenever it runs.
const AnnouncementItem* AnnouncementConfig::GetOpenItem() const {
    CheckState();
    const auto open = std::ranges::find(AnnouncementItems, 1u, &AnnouncementItem::is_open);
    return open == AnnouncementItems.end() ? nullptr : &*open;
}

void AnnouncementConfig::ParseFileTxt(std::string_view text) {
    static const TableReader<AnnouncementItem> kColumns = {
        {"name", &AnnouncementItem::title},      {"label", &AnnouncementItem::label},
        {"info", &AnnouncementItem::info},       {"is_open", &AnnouncementItem::is_open},
        {"version", &AnnouncementItem::version},
    };
    AnnouncementItems.clear();
    kColumns.Read(text, [this](AnnouncementItem& item) { AnnouncementItems.push_back(item); });
}

}  // namespace hc
