#include "standin/UpdateSite.h"

#include <nlohmann/json.hpp>

#include "base/Files.h"
#include "base/ParseNumber.h"
#include "base/Text.h"

namespace hc::standin {

namespace {

using nlohmann::json;

WebPage ListPage(const std::filesystem::path& folder, const std::string& origin) {
    const auto text = folder.empty() ? std::nullopt : ReadFile(folder / "list.json");
    json list = json::parse(text.value_or(R"({"Url": "", "Ret": 1, "Version": []})"), nullptr, false);
    if (!list.is_object()) return {.status = 500};
    for (json& entry : list["Version"]) {
        if (entry.is_object()) entry.emplace("Url", origin + "/updates");
    }
    return {.body = list.dump()};
}

// Returns the archive of one version, or status 404. The version is parsed as a number before it becomes part of a
// file's path, so that a request can't reach other files.
WebPage ArchivePage(const std::filesystem::path& folder, std::string_view path) {
    const auto parts = Split(path, '/');
    const bool isArchive = !folder.empty() && parts.size() == 5 && parts[4] == "Android.zip";
    const auto version = isArchive ? ParseNumber<uint32_t>(parts[3]) : std::nullopt;
    if (!version) return {.status = 404};
    const std::filesystem::path archive = folder / std::to_string(*version) / "Android.zip";
    return std::filesystem::exists(archive) ? WebPage{.file = archive} : WebPage{.status = 404};
}

}  // namespace

std::optional<WebPage> ServeUpdates(const WebQuery& query, const std::filesystem::path& folder,
                                    const std::string& origin) {
    if (query.path == kResourceListPath) return ListPage(folder, origin);
    if (query.path.starts_with("/updates/")) return ArchivePage(folder, query.path);
    return std::nullopt;
}

}  // namespace hc::standin
