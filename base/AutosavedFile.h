// A file whose content lives in memory, and which can't be had again: settings, receipts, who the guest is. Its owner
// changes what he holds and says so; he never waits for the disk, and has nothing to catch:
//
//     AutosavedFile m_file{home / "settings.txt", "The settings", [this] { return Encode(m_values); }};
//     m_values.push_back(value);
//     m_file.MarkChanged();
//
// A step of the program's frame, AutosavedFiles::Update, writes each that has changed, whole and once. What the disk
// refuses stays in memory, and is written as soon as there is room. Main thread only.
#pragma once

#include <filesystem>
#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "base/Clock.h"
#include "base/Singleton.h"

namespace hc {

class AutosavedFile {
public:
    using Content = std::function<std::string()>;

    // `name` is for the log.
    AutosavedFile(std::filesystem::path path, std::string name, Content content);
    ~AutosavedFile();  // saves what has changed
    AutosavedFile(const AutosavedFile&) = delete;
    AutosavedFile& operator=(const AutosavedFile&) = delete;

    // None for one that is missing or damaged. Something else in its place, such as a folder, is put aside.
    std::optional<std::string> Read();
    // Its content makes no sense to us, but a person may still make something of it.
    void PutAside();

    void MarkChanged() { m_hasChanged = true; }
    // At once, for what mustn't wait for the next frame. False while the disk refuses.
    bool Save();
    bool isSaved() const { return !m_hasChanged; }

private:
    const std::filesystem::path m_path;
    const std::string m_name;
    const Content m_content;
    bool m_hasChanged = false;
};

class AutosavedFiles : public Singleton<AutosavedFiles> {
public:
    // Once a frame. It saves once a second at most, since the disk may take a while.
    void Update();
    void Save();
    // From the first refusal, which is logged, until all is saved again.
    bool isRefused() const { return m_isRefused || (isRefusedBeside && isRefusedBeside()); }

    // Of whoever else in this program keeps files, such as servers that run beside the game.
    std::function<bool()> isRefusedBeside;

private:
    friend class AutosavedFile;

    std::vector<AutosavedFile*> m_files;
    Clock::Duration m_next{};
    bool m_isRefused = false;
};

}  // namespace hc
