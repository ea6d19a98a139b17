/*
 * Holds an account's cells in memory and ties them to a file that is encoded from them on demand.
 * The constructor reads the file once. After that, lookups and changes work on the list alone, and
 * SaveValue() tells the file object that there is something to write.
 */
#include "client/account/PlayerPrefData.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/common/GlobalConst.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

std::string TextOf(const PrefCell::Value& value) {
    return std::visit(
        []<class T>(const T& held) -> std::string {
            if constexpr (std::is_same_v<T, std::monostate>) {
                return {};
            } else {
                return Format("{0}", held);
            }
        },
        value);
}

std::vector<PrefCell> ReadPref(AutosavedFile& file) {
    std::vector<PrefCell> cells;
    try {
        // A file without content takes the same path as a damaged one: the empty text fails to
        // decode, and `cells` stays empty. Errors other than FormatError reach the caller.
        cells = DecodePrefFile(file.Read().value_or(""));
    } catch (const FormatError&) {
        Debug::Log("Deserialize player error data or file not fount!,reset to empty!");
    }
    for (const PrefCell& cell : cells) Debug::LogFormat("player pref key:{0},value:{1}", cell.key, TextOf(cell.value));
    Debug::LogFormat("Deserialize player data size:{0}", cells.size());
    return cells;
}

}  // namespace

bool PlayerPrefData::CanNameFile(std::string_view accid) {
    // The explicit length 3 keeps the null character in the set. Without it, the view would end
    // before that character.
    constexpr std::string_view kForbidden("/\\\0", 3);
    return !accid.empty() && accid != "." && accid != ".." && accid.find_first_of(kForbidden) == std::string_view::npos;
}

std::filesystem::path PlayerPrefData::PathOf(std::string_view accid) {
    return GlobalConst::PersistentDataPath() / "PlayerPrefs" / (std::string(accid) + ".bin");
}

// The callback encodes `list` as it is at the time of the call. It captures `this`, so the object
// must stay at its address.
PlayerPrefData::PlayerPrefData(std::string_view id)
    : accid(id), m_file(PathOf(id), Format("Player Data {0}", Device::Instance().WithoutId(id)), [this] {
        return EncodePrefFile(list);
    }) {
    Debug::LogFormat("Player Pref Path is {0}", Device::Instance().WithoutId(PathOf(id).string()));
    list = ReadPref(m_file);
}

const PrefCell* PlayerPrefData::Find(std::string_view key) const {
    return FindBy(list, &PrefCell::key, key);
}

void PlayerPrefData::SaveValue(std::string_view key, PrefCell::Value val) {
    if (PrefCell* cell = FindBy(list, &PrefCell::key, key)) {
        // The new value may have another type than the old one. The cell keeps its place in the
        // order.
        cell->value = std::move(val);
    } else {
        list.push_back({std::string(key), std::move(val)});
    }
    m_file.MarkChanged();
}

void PlayerPrefData::deleteKey(std::string_view key) {
    const auto cell = std::ranges::find(list, key, &PrefCell::key);
    if (cell != list.end()) list.erase(cell);
}

}  // namespace hc
