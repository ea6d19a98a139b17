// The base class of all tables. A table registers its files in its constructor, each with a function that reads it.
// ConfigManager loads and parses them, all at once or one per frame. An error in a file is logged, and ends only the
// reading of that file: rows before the error are kept, and the next file is read.
#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <typeindex>
#include <vector>

#include "base/EnumNames.h"
#include "base/Event.h"
#include "base/Routine.h"
#include "schema/Namespaces.h"
#include "schema/core/Trace.h"

namespace hc {

// The content of a table file from the game's package: UTF-8 text from LoadText(), or raw bytes from LoadBytes().
struct ConfigContent {
    std::optional<std::string> content;  // nullopt if there is no such file
    std::string md5;
};

enum class ConfigState { Initial, Loaded, Parsed };
HC_ENUM_NAMES(ConfigState, Initial, Loaded, Parsed)

class ConfigBase {
public:
    using State = ConfigState;
    using Reader = std::function<void(std::string_view content)>;
    static inline const std::string kNoText;  // returned by getters if there is no row

    class IConfigLoader {
    public:
        virtual ~IConfigLoader() = default;
        virtual ConfigContent LoadText(const std::string& fileName) = 0;
        virtual ConfigContent LoadBytes(const std::string& fileName) = 0;
        virtual void Clear() = 0;
    };

    ConfigBase();
    virtual ~ConfigBase();
    ConfigBase(const ConfigBase&) = delete;
    ConfigBase& operator=(const ConfigBase&) = delete;

    void Load();
    void Parse();
    // Does the same as Parse(), but parses only one file per frame.
    Routine ParseCo();

    State state() const { return m_state; }
    bool isReady() const { return m_state == State::Parsed; }
    size_t fileCount() const { return m_files.size(); }
    std::vector<std::string> fileNames() const;
    // Returns the class's name without namespaces, for the log.
    static std::string NameOf(std::type_index type);
    std::string typeName() const { return NameOf(typeid(*this)); }
    // Returns the files' names and MD5 digests. Empty after Parse(), but not after ParseCo().
    std::vector<core::FileMD5> GetMD5Map() const;
    int32_t memorySize() const { return 0; }

    IConfigLoader* loader = nullptr;
    Event<> onFileParsed;  // raised after each file, even if the file has an error

protected:
    void RegisterFile(std::string name, Reader reader) { Register(std::move(name), std::move(reader), false); }
    void RegisterBytesFile(std::string name, Reader reader) { Register(std::move(name), std::move(reader), true); }
    // Logs an error if the table isn't parsed yet. Look-ups call this first, so that the log shows a look-up that came
    // too early.
    void CheckState() const;

private:
    struct File {
        std::string name;
        Reader reader;
        bool isBytes = false;
        ConfigContent loaded;
    };

    void Register(std::string name, Reader reader, bool isBytes);
    void LoadBeforeParsing(std::string_view way);
    void ParseFile(File& file);

    State m_state = State::Initial;
    std::vector<File> m_files;
};

}  // namespace hc
