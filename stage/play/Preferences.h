// What a device remembers between two starts of the program: switches, places of buttons, what was seen already. Small
// values under text keys, in one file. Nothing here is secret: no passwords.
#pragma once

#include <filesystem>
#include <optional>
#include <string>
#include <string_view>

#include "base/AutosavedFile.h"
#include "base/OrderedMap.h"
#include "base/Singleton.h"

namespace hc {

class Preferences : public Singleton<Preferences> {
public:
    // Reads them, and from now on keeps them there. Without a file they last as long as the program.
    void Open(const std::filesystem::path& file);

    // The default also stands in for a value that is no number.
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const { return m_values.Contains(key); }
    void Delete(std::string_view key);
    void DeleteAll();
    // At once. A change is saved soon anyway, and whenever the disk can take it.
    void Save();

private:
    void MarkChanged();

    OrderedMap<std::string, std::string> m_values;
    std::optional<AutosavedFile> m_file;
};

}  // namespace hc
