/*
 * Loads the courts from an XML table into a map by id. For each "Scene" element, Read notes the
 * position for error messages and ReadScene fills a record with sounds, spectators and opening
 * shows. Bad spectators and incomplete shows are skipped one by one, whereas an invalid duration
 * ends the reading.
 */
#include "matchcore/config/SceneConfig.h"

#include "base/Debug.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "matchcore/config/TableCursor.h"
#include "matchcore/config/XmlUtils.h"

namespace hc {

namespace {

core::BgSound ReadBgSound(pugi::xml_node element) {
    core::BgSound sound;
    sound.interval = static_cast<uint32_t>(XmlGetAttr_Int(element, "interval"));
    for (const pugi::xml_node track : element.children("Track")) sound.trackSrc.push_back(track.text().get());
    return sound;
}

void ReadAudiences(pugi::xml_node element, core::Scene& scene) {
    for (const pugi::xml_node child : element.children("Audience")) {
        // A missing element gives an empty text in pugixml, not an error. A spectator without a
        // readable id and point is then left out without a message.
        const auto id = ParseNumber<uint32_t>(child.child("Id").text().get());
        const auto point = ParseNumber<uint32_t>(child.child("Point").text().get());
        if (id && point) scene.audiences.push_back({.id = *id, .pointId = *point});
    }
}

void ReadOpeningShows(pugi::xml_node element, core::Scene& scene) {
    for (const pugi::xml_node child : element.children("OpeningShow")) {
        // Tests whether the elements exist, not whether they have text. An incomplete show is
        // logged and skipped, and the shows after it are still read.
        if (!child.child("Id") || !child.child("Anim")) {
            Debug::LogError("开场秀配置有错！请查看配置");
            continue;
        }
        core::OpeningShow show;
        show.id = child.child("Id").text().get();
        for (const std::string_view clip : Split(child.child("Anim").text().get(), '&')) show.Anims.emplace_back(clip);
        // ParseStrict isn't told which element its text comes from, so the column is set first for
        // the error message.
        TableCursor::SetColumn("duration");
        show.duration = ParseStrict<uint32_t>(child.child("duration").text().get());
        scene.openingShows.push_back(std::move(show));
    }
}

}  // namespace

SceneConfig::SceneConfig() {
    RegisterFile("Scene", [this](std::string_view text) { Read(text); });
}

void SceneConfig::Read(std::string_view text) {
    // The document has to stay alive during the loop, because pugixml nodes are mere handles into
    // it.
    const pugi::xml_document document = LoadXmlConfig(text);
    for (const pugi::xml_node element : RequireChild(document, "Scenes").children("Scene")) {
        TableCursor::SetRow(LineOf(text, element));
        ReadScene(element);
        // Comes after ReadScene, so a scene whose reading throws isn't counted.
        TableCursor::CountRow();
    }
}

void SceneConfig::ReadScene(const pugi::xml_node& element) {
    core::Scene read;
    read.id = static_cast<uint32_t>(XmlGetAttr_Int(element, "id"));
    read.resourceId = element.child("ResId").text().get();
    if (const pugi::xml_node sound = element.child("BgSound")) read.bgSound = ReadBgSound(sound);
    ReadAudiences(element.child("Audiences"), read);
    // Adds the scene before its shows are read. If a show has an invalid duration, the rest of the file isn't read, but
    // this scene stays in the table.
    const uint32_t id = read.id;
    // The id was copied beforehand because this call moves `read`. The result refers to the stored
    // scene, so the shows are added directly to the table.
    core::Scene& scene = configs.InsertUnique(id, std::move(read));
    ReadOpeningShows(element.child("AllOpeningShow"), scene);
}

const core::Scene* SceneConfig::GetConfig(uint32_t sceneId) const {
    CheckState();
    return configs.Find(sceneId);
}

}  // namespace hc
