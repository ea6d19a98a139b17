/*
 * Groups the rows of the table UIBgm by their play_position, so that one look-up gives all tracks
 * of a screen.
 */
#include "matchcore/config/BGMConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

std::string BGMData::ToString() const {
    return Format("Id: {0}, Name: {1}, Path: {2}，PlayPosition:{3}", Id, Name, Path, PlayPosition);
}

BGMConfig::BGMConfig() {
    RegisterFile("UIBgm", [this](std::string_view text) { Read(text); });
}

void BGMConfig::Read(std::string_view text) {
    static const TableReader<BGMData> kColumns = {
        {"id", &BGMData::Id},
        {"name", &BGMData::Name},
        {"path", &BGMData::Path},
        {"play_position", &BGMData::PlayPosition},
    };
    if (!HasRows(text)) return;
    // A list is created with its first track, so a list that reading creates is never empty.
    kColumns.Read(text, [this](BGMData& track) { m_bgmDict.GetOrAdd(track.PlayPosition).push_back(track); });
}

// The result points into m_bgmDict, so it is valid only while that entry exists.
const std::vector<BGMData>* BGMConfig::GetBGMData(std::string_view playPosition) const {
    const auto* tracks = m_bgmDict.Find(playPosition);
    if (!tracks) Debug::LogErrorFormat("{0} 界面没有配置背景音乐！", playPosition);
    return tracks;
}

}  // namespace hc
