/*
 * Keeps the recipes as a plain list in file order and finds one by its id on request. The lists
 * inside a recipe stay text until a getter asks for them, so each such call parses again and hands
 * the caller its own vector.
 */
#include "client/halltables/FashionMakerConfig.h"

#include "base/Find.h"
#include "client/halltables/TableCells.h"

namespace hc {

FashionMakerConfig::FashionMakerConfig() {
    RegisterFile("FashionMaker", [this](std::string_view text) { Read(text); });
}

void FashionMakerConfig::Read(std::string_view text) {
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"make_stuff", &Row::make_stuff},
        {"make_consume", &Row::make_consume},
        {"decompose_consume", &Row::decompose_consume},
        {"decompose_awards", &Row::decompose_awards},
    };
    // Clearing first means that a second read replaces the recipes instead of adding to them.
    fashionMakeConfig.clear();
    kColumns.Read(text, [this](const Row& row) { fashionMakeConfig.push_back(row); });
}

uint32_t FashionMakerConfig::GetDecomposeAwardByID(uint32_t id) const {
    return ValueOr(FindBy(fashionMakeConfig, &Row::id, id), &Row::decompose_awards);
}

// Parses a list such as "101,2&102,3": ids of goods and their counts.
std::vector<FashionMakerConfig::Share> FashionMakerConfig::SharesOf(uint32_t id, std::string Row::*list) const {
    std::vector<Share> shares;
    const Row* row = FindBy(fashionMakeConfig, &Row::id, id);
    if (!row) return shares;
    for (const std::string_view piece : Split(row->*list, '&')) {
        const auto parts = Split(piece, ',');
        // "101,2&102,3" gives {101, 2} and {102, 3}. A piece without a comma has one part and is
        // skipped.
        if (parts.size() > 1) shares.push_back({ParseStrict<uint32_t>(parts[0]), ParseStrict<uint32_t>(parts[1])});
    }
    return shares;
}

}  // namespace hc
