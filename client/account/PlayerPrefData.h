// The preferences of one account, as cells (key and value) in the order in which they were first written. Other code
// accesses them through CustomPlayerPrefs.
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
    // Returns whether an account id is safe as a file name. Ids come from servers, and must not lead to another folder.
    static bool CanNameFile(std::string_view accid);
    static std::filesystem::path PathOf(std::string_view accid);

    // Reads the account's file. If it is missing or damaged, the account has no preferences.
    explicit PlayerPrefData(std::string_view id);
    // Returns false if the file can't be written.
    bool save() { return m_file.Save(); }

    // Returns `def` if the key is missing, or if its value has another type.
    template <class T>
    T TryGetValue(std::string_view key, T def) const {
        const PrefCell* cell = Find(key);
        const T* value = cell ? std::get_if<T>(&cell->value) : nullptr;
        return value ? *value : def;
    }
    void SaveValue(std::string_view key, PrefCell::Value val);
    bool Contains(std::string_view key) const { return Find(key) != nullptr; }
    // Deletes the key only in memory, and doesn't mark the file as changed. So the file keeps the key until the next
    // SaveValue().
    void deleteKey(std::string_view key);

    const std::string accid;

private:
    const PrefCell* Find(std::string_view key) const;

    std::vector<PrefCell> list;
    AutosavedFile m_file;
};

}  // namespace hc
