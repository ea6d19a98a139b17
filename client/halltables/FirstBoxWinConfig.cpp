/*
 * Fills two independent lists from two files, each through its own callback registered in the
 * constructor. Both readers append rows in file order and do nothing for a text without rows. The
 * box lookup returns copies of all matches, while the effect lookup returns a pointer into the
 * list, which stays valid only as long as that list doesn't change.
 */
#include "client/halltables/FirstBoxWinConfig.h"

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/halltables/TableCells.h"

namespace hc {

namespace {

// Reads a range such as "1&9".
void ReadCountRange(FirstWinEffectLevelInfo& effect, std::string_view cell) {
    // An empty cell is allowed and leaves `min` and `max` untouched; a cell with text but no '&'
    // throws in the check below.
    if (cell.empty()) return;
    const auto ends = Split(cell, '&');
    if (ends.size() < 2) throw FormatError(Format("\"{0}\" is no range.", cell));
    ReadLenient(ends[0], effect.min);
    ReadLenient(ends[1], effect.max);
}

}  // namespace

FirstBoxWinConfig::FirstBoxWinConfig() {
    RegisterFile("FirstBoxWin", [this](std::string_view text) { ReadBoxes(text); });
    RegisterFile("EffectLevel", [this](std::string_view text) { ReadEffects(text); });
}

void FirstBoxWinConfig::ReadBoxes(std::string_view text) {
    using Row = FirstWinBoxData;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},
        {"win_count", &Row::win_count},
        {"award_pack_id", &Row::award_pack_id},
        {"preview_goods_id", &Row::preview_goods_id},
        {"preview_text", &Row::preview_text},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& box) { FirstBoxWinDataConfig.push_back(box); });
    Debug::Log(" FirstBoxWin 配置读取完成");
}

void FirstBoxWinConfig::ReadEffects(std::string_view text) {
    using Row = FirstWinEffectLevelInfo;
    static const TableReader<Row> kColumns = {
        {"goodsid", &Row::id},
        {"effectLevel", &Row::level},
        {"countrange", ReadCountRange},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](const Row& effect) { FirstWinEffectLevelConfig.push_back(effect); });
    Debug::Log(" FirstWinEffectLevel 配置读取完成");
}

std::vector<FirstWinBoxData> FirstBoxWinConfig::GetFirstBoxWinDataConfig(uint32_t win_count) const {
    // Works on a copy, since `erase_if` removes the boxes for other win counts. The result is
    // empty if no box has exactly this count.
    std::vector<FirstWinBoxData> boxes = FirstBoxWinDataConfig;
    std::erase_if(boxes, [win_count](const FirstWinBoxData& box) { return box.win_count != win_count; });
    return boxes;
}

const FirstWinEffectLevelInfo* FirstBoxWinConfig::GetFirstWinEffectConfig(uint32_t goodsid, uint32_t num) const {
    const auto fits = [=](const auto& effect) {
        // Both ends belong to the range: "1&9" fits the counts 1 and 9, but not 10.
        return effect.id == goodsid && effect.min <= num && num <= effect.max;
    };
    return OrWarn(FindIf(FirstWinEffectLevelConfig, fits), "no config info with this id!!");
}

}  // namespace hc
