// Settings that a device keeps between two runs of the program: switches, positions of buttons, what was already seen.
// They are small values under text keys, in one file. It isn't encrypted, so don't store passwords.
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
    // Reads the settings from `file`, and saves changes there from now on. Without a file they last as long as the
    // program.
    void Open(const std::filesystem::path& file);

    // All three return `fallback` if there is no value. GetInt and GetFloat also do so if the value is no number.
    int GetInt(std::string_view key, int fallback = 0) const;
    float GetFloat(std::string_view key, float fallback = 0) const;
    std::string GetText(std::string_view key, std::string_view fallback = {}) const;
    void SetInt(std::string_view key, int value);
    void SetFloat(std::string_view key, float value);
    void SetText(std::string_view key, std::string_view value);

    bool Has(std::string_view key) const { return m_values.Contains(key); }
    void Delete(std::string_view key);
    void DeleteAll();
    // Saves changes immediately. Without this call, AutosavedFiles::Update saves them within about a second. If the
    // disk is full, Update tries again until there is space.
    void Save();
    // Whether the file contains all changes. False if there is no file.
    bool isSaved() const { return m_file && m_file->isSaved(); }

private:
    void MarkChanged();

    OrderedMap<std::string, std::string> m_values;
    std::optional<AutosavedFile> m_file;
};

}  // namespace hc
