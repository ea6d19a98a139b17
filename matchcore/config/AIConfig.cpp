/*
 * Fills two tables from two text files and answers lookups by id. The constructor registers a
 * reader for each file, and each reader turns rows into entries through a static column table.
 * Profiles are stored under their id, while the names are a plain list in the order in which the
 * rows arrive.
 */
#include "matchcore/config/AIConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/TableReader.h"

namespace hc {

AIConfig::AIConfig() {
    RegisterFile("AI", [this](std::string_view text) { ReadConfigTxt(text); });
    RegisterFile("AIName", [this](std::string_view text) { ReadNames(text); });
}

void AIConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<AI> kColumns = {
        {"AIID", &AI::ID},
        {"delay",
         [](AI& ai, std::string_view cell) {
             // The cell holds milliseconds, the field seconds: a cell of 500 becomes 0.5.
             ReadLenient(cell, ai.delay);
             ai.delay /= IM::Number::FromInt(1000);
         }},
        {"time", &AI::devTime},
        {"ball_height", &AI::devBallHeight},
        {"angle_attacker", &AI::devAngleAttacker},
        {"dist_AOD", &AI::devDistAOD},
        {"dist_front", &AI::devDistFront},
        {"dist_ball", &AI::devDistBall},
        {"dist_block", &AI::devDistBlock},
        {"time_block", &AI::devTimeBlock},
        {"favorite_area", &AI::devFavArea},
        {"angle_defender", &AI::devAngleDefender},
        {"rate_def_cross", &AI::devRateDefCross},
    };
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](AI& ai) {
        // The first row with an id wins. A later one is logged and dropped, so it can't change a
        // profile.
        if (!configs.InsertIfAbsent(ai.ID, ai).isNew) {
            Debug::LogErrorFormat("配置{0}ID重复,ID:{1}", TableCursor::file(), ai.ID);
        }
    });
}

void AIConfig::ReadNames(std::string_view text) {
    struct Row {
        std::string name;
    };
    static const TableReader<Row> kColumns = {{"name", &Row::name}};
    if (!HasRows(text)) return;
    // Names have no key, so a repeated name is kept.
    kColumns.Read(text, [this](Row& row) { names.push_back(std::move(row.name)); });
}

const AIConfig::AI* AIConfig::GetConfig(uint32_t id) const {
    CheckState();
    const AI* ai = configs.Find(id);
    if (!ai) Debug::LogErrorFormat("没有找到ID ：{0}对应数据, from 配置文件[]", id);
    return ai;
}

}  // namespace hc
