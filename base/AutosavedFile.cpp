#include "base/AutosavedFile.h"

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
    Save();
    if (AutosavedFiles* const all = AutosavedFiles::Existing()) std::erase(all->m_files, this);
}

std::optional<std::string> AutosavedFile::Read() {
    std::optional<std::string> content = ReadFile(m_path);
    std::error_code error;
    if (!content && fs::exists(m_path, error)) PutAside();
    return content;
}

void AutosavedFile::PutAside() {
    // Doesn't log the file's name, which may be the id with which a guest logs in.
    Debug::LogErrorFormat("{0}: the file is damaged, so it is renamed to *.damaged in {1}.", m_name,
                          m_path.parent_path().string());
    const fs::path aside = m_path.string() + ".damaged";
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
        if (!all.m_hasSaveError) Debug::LogErrorFormat("{0} can't be saved: {1}", m_name, reason);
        all.m_hasSaveError = true;
    }
    return !m_hasChanged;
}

void AutosavedFiles::Update() {
    if (Clock::Now() < m_next) return;
    Save();
    m_next = Clock::Now() + std::chrono::seconds(1);
}

void AutosavedFiles::Save() {
    const bool isAllSaved = std::ranges::count_if(m_files, [](AutosavedFile* file) { return !file->Save(); }) == 0;
    if (isAllSaved && m_hasSaveError) Debug::Log("The files that couldn't be saved earlier are now saved.");
    if (isAllSaved) m_hasSaveError = false;
}

}  // namespace hc
