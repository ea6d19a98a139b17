/*
 * Loads the shadow settings of courts into a vector in table order and finds them by id with a
 * linear search. Each row is read through a column table, in which ReadShadowDir handles the one
 * cell that holds several numbers.
 */
#include "matchcore/config/SceneInfoConfig.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/PlainNumber.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

void ReadShadowDir(SceneData& scene, std::string_view cell) {
    const auto parts = Split(cell, ',');
    // The cell must have exactly four parts, as many as the array. With "0.5,1,0.3" there are
    // three, so an error is logged, the array stays at zeros and the row is kept.
    if (parts.size() != scene.shadowDir.size()) {
        Debug::LogErrorFormat("配置参数出错: [shadowDir] {0}", cell);
        return;
    }
    std::transform(parts.begin(), parts.end(), scene.shadowDir.begin(),
                   [](std::string_view part) { return ParseStrict<float>(PlainNumber(part)); });
}

}  // namespace

SceneInfoConfig::SceneInfoConfig() {
    RegisterFile("SceneInfo", [this](std::string_view text) { Read(text); });
}

void SceneInfoConfig::Read(std::string_view text) {
    static const TableReader<SceneData> kColumns = {
        {"id", &SceneData::id},
        {"name", &SceneData::name},
        {"icon", &SceneData::icon},
        {"shadowDir", ReadShadowDir},
    };
    if (!HasRows(text)) return;
    // Rows with the same id are all stored, but GetSceneByID finds the first of them.
    kColumns.Read(text, [this](SceneData& scene) { SceneInfos.push_back(std::move(scene)); });
}

const SceneData* SceneInfoConfig::GetSceneByID(uint32_t id) const {
    CheckState();
    const auto at =
        std::find_if(SceneInfos.begin(), SceneInfos.end(), [&](const auto& scene) { return scene.id == id; });
    return at == SceneInfos.end() ? nullptr : &*at;
}

}  // namespace hc
