/*
 * Registers a reader for the word table. Each read replaces the whole list, skips empty lines and
 * counts a row for each word kept.
 */
#include "client/common/MaskWordConfig.h"

#include "client/common/Texts.h"
#include "matchcore/config/TableCursor.h"

namespace hc {

MaskWordConfig::MaskWordConfig() {
    RegisterFile(name, [this](std::string_view text) { ReadConfig(text); });
}

void MaskWordConfig::ReadConfig(std::string_view text) {
    allMaskWord.clear();
    for (std::string& word : CommonFunction::SplitLines(text)) {
        if (word.empty()) continue;
        allMaskWord.push_back(std::move(word));
        TableCursor::CountRow();
    }
}

}  // namespace hc
