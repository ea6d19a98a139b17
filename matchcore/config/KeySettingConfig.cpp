/*
 * Fills KeySettings from the KeySetting table, one entry for each row. The constructor registers
 * the reader, and the entries arrive when its callback runs.
 */
#include "matchcore/config/KeySettingConfig.h"

#include "base/Debug.h"
#include "matchcore/config/TableReader.h"

namespace hc {

namespace {

// The number isn't checked against the enum's values. A piece that isn't a number is logged and
// skipped, so "3&x&7" gives commands 3 and 7.
CellReader<KeySetting> Commands(std::vector<Command> KeySetting::*member) {
    return [member](KeySetting& setting, std::string_view cell) {
        for (const std::string_view piece : Split(cell, '&')) {
            if (const auto command = ParseNumber<uint32_t>(piece)) {
                (setting.*member).push_back(static_cast<Command>(*command));
            } else {
                Debug::LogError("Unsupport command");
            }
        }
    };
}

}  // namespace

KeySettingConfig::KeySettingConfig() {
    RegisterFile("KeySetting", [this](std::string_view text) { Read(text); });
}

void KeySettingConfig::Read(std::string_view text) {
    static const TableReader<KeySetting> kColumns = {
        {"command", Commands(&KeySetting::cmds)},
        {"filter", SkipEmpty(Commands(&KeySetting::filters))},
    };
    // Must come before the clear: a text without rows leaves the earlier settings in place.
    if (!HasRows(text)) return;
    KeySettings.clear();
    kColumns.Read(text, [this](KeySetting& setting) { KeySettings.push_back(std::move(setting)); });
}

}  // namespace hc
