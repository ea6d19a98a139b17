/*
 * Reads the RobotAttr file into a list in which each combination of level range, winning streak
 * and position occurs once. `Key` defines this combination for the check in `ReadConfigTxt`.
 */
#include "matchcore/config/AttrDataConfig.h"

#include <algorithm>
#include <tuple>

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// Serves both skill columns, so passive and active skills end up in one list. Parts that aren't
// numbers are skipped: 12&x&7 adds 12 and 7.
void ReadSkills(RobotAttrData& robot, std::string_view cell) {
    for (const std::string_view part : Split(cell, '&')) {
        if (const auto skill = ParseNumber<uint32_t>(part)) robot.attrData.skills.push_back(*skill);
    }
}

// Ties references, not copies, so the result may be used only while the robot exists.
auto Key(const RobotAttrData& robot) {
    return std::tie(robot.min_level, robot.max_level, robot.winning_streak, robot.position);
}

}  // namespace

AttrDataConfig::AttrDataConfig() {
    RegisterFile("RobotAttr", [this](std::string_view text) { ReadConfigTxt(text); });
}

void AttrDataConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<RobotAttrData> kColumns = {
        {"min_level", &RobotAttrData::min_level},
        {"max_level", &RobotAttrData::max_level},
        {"winning_streak", &RobotAttrData::winning_streak},
        {"position", &RobotAttrData::position},
        {"passive_skill", ReadSkills},
        {"active_skill", ReadSkills},
    };
    kColumns.Read(text, [this](RobotAttrData& row) {
        const auto isSame = [&row](const RobotAttrData& known) { return Key(known) == Key(row); };
        // The first row wins; a repeated one is logged and dropped.
        if (std::none_of(robotAttrDatas.begin(), robotAttrDatas.end(), isSame)) {
            robotAttrDatas.push_back(row);
            return;
        }
        Debug::LogErrorFormat(
            "Robot attr config repeating. min_level:{0} max_level:{1} winning_streak:{2} position:{3}", row.min_level,
            row.max_level, row.winning_streak, row.position);
    });
}

}  // namespace hc
