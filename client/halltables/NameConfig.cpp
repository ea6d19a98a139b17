#include "client/halltables/NameConfig.h"

#include "client/common/CosmeticRandom.h"
#include "client/common/Texts.h"
#include "matchcore/config/TableReader.h"

namespace hc {

NameConfig::NameConfig() {
    RegisterFile("name", [this](std::string_view text) { Read(text); });
}

// Each column is a separate list. The cells of a row have nothing to do with each other.
void NameConfig::Read(std::string_view text) {
    struct Row {};
    const auto append = [this](Row&, int column, std::string_view cell) {
        if (!cell.empty() && cell != " ") names[static_cast<size_t>(column - 1)].emplace_back(cell);
    };
    names = {};
    TableReader<Row>({}).Numbered("NameBase", 3, append).Read(text, [](const Row&) {});
}

std::string NameConfig::GetName() const {
    std::string name;
    for (const auto& pieces : names) {
        if (pieces.empty()) continue;
        const int32_t drawn = CosmeticRandom::Instance().Range(0, static_cast<int32_t>(pieces.size()));
        name += CommonFunction::GetConstString(pieces[static_cast<size_t>(drawn)]);
    }
    return name;
}

}  // namespace hc
