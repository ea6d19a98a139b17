/*
 * Keeps the living files in a singleton's list, which the constructor enters and the destructor
 * leaves. A save asks the owner's callback for the whole content, replaces the file, and clears
 * the changed flag only after that has succeeded. So a failed save leaves the flag set, and the
 * next pass over the list tries again.
 */
#include "base/AutosavedFile.h"

#include <unistd.h>

#include <algorithm>

#include "base/Debug.h"
#include "base/Files.h"
#include "base/Text.h"

namespace hc {

namespace fs = std::filesystem;

AutosavedFile::AutosavedFile(fs::path path, std::string name, Content content)
    : m_path(std::move(path)), m_name(std::move(name)), m_content(std::move(content)) {
    AutosavedFiles::Instance().m_files.push_back(this);
}

AutosavedFile::~AutosavedFile() {
    // If a change is pending, this calls the owner's callback, so the data it reads must still
    // exist: declare the data before the file.
    Save();
    // Unlike Instance(), Existing() doesn't create the singleton anew if it is already gone.
    if (AutosavedFiles* const all = AutosavedFiles::Existing()) std::erase(all->m_files, this);
}

std::optional<std::string> AutosavedFile::Read() {
    std::optional<std::string> content = ReadFile(m_path);
    std::error_code error;
    if (content || !fs::exists(m_path, error)) return content;
    if (eaccess(m_path.c_str(), R_OK) == 0) {
        PutAside();
    } else {
        RenameTo("unreadable", "this user may not read the file");
    }
    return content;
}

void AutosavedFile::PutAside() {
    RenameTo("damaged", "the file is damaged");
}

void AutosavedFile::RenameTo(std::string_view ending, std::string_view reason) {
    // Doesn't log the file's name, which may be the id with which a guest logs in.
    Debug::LogErrorFormat("{0}: {1}, so it is renamed to *.{2} in {3}.", m_name, reason, ending,
                          m_path.parent_path().string());
    const fs::path aside = Format("{0}.{1}", m_path.string(), ending);
    std::error_code ignored;
    MakeNameFree(aside);
    fs::rename(m_path, aside, ignored);
}

bool AutosavedFile::Save() {
    if (!m_hasChanged) return true;
    try {
        ReplaceFile(m_path, m_content(), FileAccess::Owner);
        m_hasChanged = false;
        Debug::LogFormat("{0} saved!", m_name);
    } catch (const std::exception& exception) {
        AutosavedFiles& all = AutosavedFiles::Instance();
        const std::string reason = ReplaceAll(exception.what(), m_path.filename().string(), "*");
        // Updates retry about once a second, so only the first failure is logged.
        if (!all.m_hasSaveError) Debug::LogErrorFormat("{0} can't be saved: {1}", m_name, reason);
        all.m_hasSaveError = true;
    }
    return !m_hasChanged;
}

void AutosavedFiles::Update() {
    if (Clock::Now() < m_next) return;
    Save();
    // Counted from the end of the save, so that a slow disk still leaves a pause of a second.
    m_next = Clock::Now() + std::chrono::seconds(1);
}

void AutosavedFiles::Save() {
    // Counts the failures because all_of would stop at the first one and not try the files after
    // it.
    const bool isAllSaved = std::ranges::count_if(m_files, [](AutosavedFile* file) { return !file->Save(); }) == 0;
    if (isAllSaved && m_hasSaveError) Debug::Log("The files that couldn't be saved earlier are now saved.");
    if (isAllSaved) m_hasSaveError = false;
}

}  // namespace hc
