/*
 * Reads the table of advertising boards into one record per scene, which is then looked up by the
 * scene's name.
 */
#include "base/Debug.h"
#include "client/views/court/SceneDynamicAD.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

void ReadBoards(SceneDynamicADData& scene, std::string_view cell) {
    // For example, "left:a:1|right:b:0" gives two boards: "left" is shown with texture "a", and
    // "right" is hidden. An entry that does not have exactly three parts is skipped.
    for (const std::string_view board : Split(cell, '|')) {
        const auto parts = Split(board, ':');
        if (parts.size() != 3) continue;
        scene.ADs.push_back({std::string(parts[0]), std::string(parts[1]), ParseOr<uint32_t>(parts[2]) != 0});
    }
}

}  // namespace

SceneDynamicADConfig::SceneDynamicADConfig() {
    // The callback keeps `this`, so the config must stay at its address for as long as the
    // callback can run.
    RegisterFile("SceneDynamicAD", [this](std::string_view text) { ReadConfigTxt(text); });
}

void SceneDynamicADConfig::ReadConfigTxt(std::string_view text) {
    static const TableReader<SceneDynamicADData> kColumns = {
        {"sceneName", &SceneDynamicADData::name},
        {"adInfos", ReadBoards},
    };
    // Empty text keeps the records that were read before, whereas text without rows clears them.
    if (text.empty()) return;
    configs.Clear();
    if (!HasRows(text)) return;
    kColumns.Read(text, [this](SceneDynamicADData& scene) {
        if (scene.name.empty()) throw FormatError("A row of advertising boards names no scene.");
        configs.InsertUnique(scene.name, scene);
    });
}

const SceneDynamicADData* SceneDynamicADConfig::GetSceneDynamicADDataByScene(const std::string& scene) const {
    const SceneDynamicADData* const data = configs.Find(scene);
    if (!data) Debug::LogWarningFormat("no SceneDynamicADData at Scene {0} !!!", scene);
    return data;
}

}  // namespace hc
