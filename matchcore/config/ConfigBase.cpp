/*
 * Takes a table through its states: Initial, Loaded when its files' contents are in memory, and
 * Parsed when each reader has had its content. Parse() and ParseCo() share the same steps and
 * differ in whether they wait a frame after each file. Both load the files themselves if nobody
 * called Load() before.
 */
#include "matchcore/config/ConfigBase.h"

#include <chrono>
#include <cstdlib>

#include "base/Debug.h"
#include "base/TypeName.h"
#include "matchcore/config/TableCursor.h"

namespace hc {

ConfigBase::ConfigBase() = default;
ConfigBase::~ConfigBase() = default;

std::string ConfigBase::NameOf(std::type_index type) {
    return BareTypeName(type);
}

std::vector<std::string> ConfigBase::fileNames() const {
    std::vector<std::string> names;
    for (const File& file : m_files) names.push_back(file.name);
    return names;
}

std::vector<core::FileMD5> ConfigBase::GetMD5Map() const {
    std::vector<core::FileMD5> list;
    for (const File& file : m_files) list.push_back({file.name, file.loaded.md5});
    return list;
}

void ConfigBase::Register(std::string name, Reader reader, bool isBytes) {
    // Load() goes through the list once, so a file added later would never get its content.
    Debug::Assert(m_state == State::Initial, "Illegal config state when RegisterFile.");
    m_files.push_back({std::move(name), std::move(reader), isBytes, {}});
}

void ConfigBase::CheckState() const {
    if (!isReady()) Debug::AssertFormat(false, "Config module:{0} is not ready.", typeName());
}

void ConfigBase::Load() {
    if (m_state != State::Initial) {
        Debug::AssertFormat(false, "Config module {0}, state must be initial when load. Cur:{1}", typeName(), m_state);
    }
    for (File& file : m_files) {
        // Without a loader, the content stays nullopt, and ParseFile() then skips the reader.
        if (loader) file.loaded = file.isBytes ? loader->LoadBytes(file.name) : loader->LoadText(file.name);
    }
    if (m_state == State::Initial) m_state = State::Loaded;
}

void ConfigBase::LoadBeforeParsing(std::string_view way) {
    if (m_state == State::Initial) {
        using Clock = std::chrono::steady_clock;
        const auto start = Clock::now();
        Load();
        const std::chrono::duration<double> cost = Clock::now() - start;
        Debug::LogFormat("Auto load module {0} when parsing. Cost time:{1:f4}{2}", typeName(), cost.count(), way);
    }
    if (m_state != State::Loaded) {
        Debug::AssertFormat(false, "Config module {0}, state must be loaded when parse. Cur:{1}", typeName(), m_state);
    }
}

void ConfigBase::ParseFile(File& file) {
    // Moves the content out, so that its memory is freed after parsing. The digest stays for GetMD5Map().
    if (const auto content = std::exchange(file.loaded.content, std::nullopt)) {
        // Declared outside the try block, so that it still exists when the handler asks
        // TableCursor for its text.
        const TableCursor::File position(file.name);
        try {
            file.reader(*content);
        } catch (const std::exception& exception) {
            Debug::LogErrorFormat("{0}: {1}", TableCursor::Text(), exception.what());
        }
    }
    // Also raised if the file doesn't exist or its reader threw, because ConfigManager subtracts
    // one pending file for each event.
    onFileParsed();
}

void ConfigBase::Parse() {
    LoadBeforeParsing("");
    for (File& file : m_files) ParseFile(file);
    m_state = State::Parsed;
    // Frees the readers too. From here on, fileCount() is 0.
    m_files.clear();
}

Routine ConfigBase::ParseCo() {
    LoadBeforeParsing(" (Coroutine)");
    for (File& file : m_files) {
        ParseFile(file);
        // Also waits after the last file, so a table with three files becomes ready only in the
        // frame after the third.
        co_await NextFrame();
    }
    m_state = State::Parsed;
}

}  // namespace hc
