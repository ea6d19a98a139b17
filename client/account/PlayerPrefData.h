// The preferences of one account: cells in the order in which they were first written. Everybody reaches them through
// CustomPlayerPrefs.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

#include "base/AutosavedFile.h"
#include "client/account/PrefFile.h"

namespace hc {

class PlayerPrefData {
public:
    // Whether an id, which comes from outside, can be the name of a file and of nothing else.
    static bool CanNameFile(std::string_view accid);
    static std::filesystem::path PathOf(std::string_view accid);

    // A file that is missing or damaged gives an empty store.
    explicit PlayerPrefData(std::string_view id);
    // False while the disk refuses.
    bool save() { return m_file.Save(); }

    // A value of another type counts as none.
    template <class T>
    T TryGetValue(std::string_view key, T def) const {
        const PrefCell* cell = Find(key);
        const T* value = cell ? std::get_if<T>(&cell->value) : nullptr;
        return value ? *value : def;
    }
    void SaveValue(std::string_view key, PrefCell::Value val);
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    void deleteKey(std::string_view key);  // reaches the file with the next change

    const std::string accid;

private:
    const PrefCell* Find(std::string_view key) const;

    std::vector<PrefCell> list;
    AutosavedFile m_file;
};

}  // namespace hc
