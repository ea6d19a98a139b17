/*
 * Collects event records and script pages from messages in two maps, where the first record for an
 * id stays until Clear empties both.
 */
#include "client/halltables/ActiveConfig.h"

#include "base/Debug.h"
#include "client/resources/CDNFileManager.h"

namespace hc {

void ActiveConfig::InitActivesConfig(const std::vector<msg::OperatingActivityConfig>& actives) {
    for (const auto& active : actives) configs.InsertIfAbsent(active.id, active);
}

void ActiveConfig::InitActivesScriptConfig(const std::vector<msg::OperatingActivityScriptConfig>& scripts) {
    for (const auto& page : scripts) {
        configssub.InsertIfAbsent(page.script, page);
        // The image is requested even if the page's id was already present and the new record was
        // not stored.
        if (!page.image.empty()) CDNActiveFileManager::Instance().DownLoadFile(page.image);
    }
}

void ActiveConfig::Clear() {
    configs.Clear();
    configssub.Clear();
}

const msg::OperatingActivityConfig* ActiveConfig::GetInfoById(uint32_t id) const {
    const auto* active = configs.Find(id);
    // A missing id is only logged, so callers must handle nullptr.
    if (!active) Debug::LogFormat("OperatingActivity.xml 没有找到 ID={0}", id);
    return active;
}

}  // namespace hc
