// A file for data that can't be recreated: settings, receipts, a guest's identity. The owner keeps the data in memory,
// marks changes, and never has to wait for the disk or to handle errors:
//
//     AutosavedFile m_file{home / "settings.txt", "The settings", [this] { return Encode(m_values); }};
//     m_values.push_back(value);
//     m_file.MarkChanged();
//
// Once a frame the program calls AutosavedFiles::Update, which writes each changed file as a whole. What can't be saved
// stays in memory, and is tried again until there is space. Main thread only.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Clock.h"
#include "base/Singleton.h"

namespace hc {

class AutosavedFile {
public:
    using Content = std::function<std::string()>;

    // `name` is for the log.
    AutosavedFile(std::filesystem::path path, std::string name, Content content);
    ~AutosavedFile();  // saves any change
    AutosavedFile(const AutosavedFile&) = delete;
    AutosavedFile& operator=(const AutosavedFile&) = delete;

    // Returns nullopt if the file is missing or can't be read. In the second case it also renames the file, to
    // "NAME.unreadable" if this user may not read it, and otherwise with PutAside().
    std::optional<std::string> Read();
    // Renames the file to "NAME.damaged", so that somebody may still recover data from it. Keeps earlier such files,
    // too. Call this if the content is invalid.
    void PutAside();

    void MarkChanged() { m_hasChanged = true; }
    // Saves a change now instead of with the next update. Returns false if it can't be saved.
    bool Save();
    bool isSaved() const { return !m_hasChanged; }

private:
    void RenameTo(std::string_view ending, std::string_view reason);

    const std::filesystem::path m_path;
    const std::string m_name;
    const Content m_content;
    bool m_hasChanged = false;
};

class AutosavedFiles : public Singleton<AutosavedFiles> {
public:
    // Saves all changed files, but at most once a second, since the disk may take a while. Call this once a frame.
    void Update();
    void Save();  // saves all changed files now
    // True from the first failure to save a file until all files are saved. Also true if hasSaveErrorElsewhere()
    // returns true.
    bool hasSaveError() const { return m_hasSaveError || (hasSaveErrorElsewhere && hasSaveErrorElsewhere()); }

    // An optional function that returns whether other parts of this program have files that can't be saved. The game
    // sets a function that asks the servers, if they run in the same process.
    std::function<bool()> hasSaveErrorElsewhere;

private:
    friend class AutosavedFile;

    std::vector<AutosavedFile*> m_files;
    Clock::Duration m_next{};
    bool m_hasSaveError = false;
};

}  // namespace hc
