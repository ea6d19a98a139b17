/*
 * Keeps the rows of the table BodyInfoList in a map by body id. The constructor only registers the
 * reader, so the map stays empty until the base class parses the file.
 */
#include "matchcore/config/BodyInfoListConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

BodyInfoListConfig::BodyInfoListConfig() {
    RegisterFile("BodyInfoList", [this](std::string_view text) { Read(text); });
}

void BodyInfoListConfig::Read(std::string_view text) {
    static const TableReader<BodyInfo> kColumns = {
        {"body_id", &BodyInfo::body_id},       {"type_id", &BodyInfo::type_id}, {"head_id", &BodyInfo::head_id},
        {"complexion", &BodyInfo::complexion}, {"figure", &BodyInfo::figure},
    };
    if (!HasRows(text)) return;
    // If an id occurs twice, the later row replaces the earlier one.
    kColumns.Read(text, [this](const BodyInfo& body) { configs.InsertOrAssign(body.body_id, body); });
}

const BodyInfo* BodyInfoListConfig::GetConfig(uint32_t bodyId) const {
    CheckState();
    return configs.Find(bodyId);
}

}  // namespace hc
