/*
 * Copies the console's settings between memory and the preferences. Lists are stored under
 * numbered keys: the history has a stored length, while the filters end at the first key without
 * text. Load() rebuilds the history through Remember(), so the limit and the ban on duplicates
 * also hold for stored lines.
 */
#include "client/debug/log/ConsoleSettings.h"

#include <utility>

#include "base/Format.h"
#include "stage/play/Preferences.h"

namespace hc {

namespace {

constexpr size_t kLongestHistory = 10;

// The switches and their keys in the preferences, where 1 means on and -1 means off. A switch that isn't stored keeps
// its default.
constexpr std::pair<const char*, bool ConsoleSettings::*> kSwitches[] = {
    {"LogEnableLog", &ConsoleSettings::showLog},
    {"LogEnableWarning", &ConsoleSettings::showWarning},
    {"LogEnableError", &ConsoleSettings::showError},
    {"LogErrorPause", &ConsoleSettings::errorPause},
};

std::string FilterKey(size_t index) {
    return Format("LogFilter{0}", index);
}

std::string HistoryKey(size_t index) {
    return Format("ScriptHistory{0}", index);
}

}  // namespace

void ConsoleSettings::Load(const std::vector<std::string>& presetScript) {
    const Preferences& stored = Preferences::Instance();
    // Remember() puts each line in front. So the presets go first and end up behind the stored
    // lines, which are read from oldest to newest: a count of 3 reads ScriptHistory2, then 1, then
    // 0.
    for (const std::string& line : presetScript) Remember(line);
    for (int i = stored.GetInt("ScriptHistoryCount"); i > 0; --i) Remember(stored.GetText(HistoryKey(i - 1)));
    // The number of filters is also the index of the next key, so this expects `filters` to be
    // empty at the start.
    for (std::string filter; !(filter = stored.GetText(FilterKey(filters.size()))).empty();) filters.push_back(filter);
    for (const auto& [key, isOn] : kSwitches) {
        if (const int value = stored.GetInt(key)) this->*isOn = value == 1;
    }
}

void ConsoleSettings::Store() const {
    Preferences& stored = Preferences::Instance();
    stored.SetInt("ScriptHistoryCount", static_cast<int>(scriptHistory.size()));
    for (size_t i = 0; i < scriptHistory.size(); ++i) stored.SetText(HistoryKey(i), scriptHistory[i]);

    // Stores the filters without gaps, since Load() stops at the first missing one.
    size_t count = 0;
    // The filters "a", "" and "b" become LogFilter0 and LogFilter1. The loop below then deletes
    // LogFilter2 and what follows it, left from a longer list.
    for (const std::string& filter : filters) {
        if (!filter.empty()) stored.SetText(FilterKey(count++), filter);
    }
    while (stored.Has(FilterKey(count))) stored.Delete(FilterKey(count++));

    for (const auto& [key, isOn] : kSwitches) stored.SetInt(key, this->*isOn ? 1 : -1);
}

// Takes a copy, so that a caller may pass an element of the history itself, which is erased before
// it is inserted again.
void ConsoleSettings::Remember(std::string line) {
    if (line.empty()) return;
    std::erase(scriptHistory, line);
    scriptHistory.insert(scriptHistory.begin(), std::move(line));
    if (scriptHistory.size() > kLongestHistory) scriptHistory.pop_back();
}

}  // namespace hc
