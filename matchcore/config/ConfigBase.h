// The base of every table. A table registers its files in its constructor, each with the function that reads it;
// the registry loads and parses them, at once or one file a frame. An error in a file ends the reading of that
// file only: rows read before it stay, it is logged, and the next file goes on.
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

// A table file as it comes from the game's package. Text is UTF-8, bytes are kept as they are.
struct ConfigContent {
    std::optional<std::string> content;  // none when there is no such file
    std::string md5;
};

enum class ConfigState { Initial, Loaded, Parsed };
HC_ENUM_NAMES(ConfigState, Initial, Loaded, Parsed)

class ConfigBase {
public:
    using State = ConfigState;
    using Reader = std::function<void(std::string_view content)>;
    static inline const std::string kNoText;  // what a getter returns for a row that isn't there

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
    // The same, one file a frame.
    Routine ParseCo();

    State state() const { return m_state; }
    bool isReady() const { return m_state == State::Parsed; }
    size_t fileCount() const { return m_files.size(); }
    std::vector<std::string> fileNames() const;
    // For the log: a table class's bare name.
    static std::string NameOf(std::type_index type);
    std::string typeName() const { return NameOf(typeid(*this)); }
    // Files that are still known. A table parsed at once forgets its files.
    std::vector<core::FileMD5> GetMD5Map() const;
    int32_t memorySize() const { return 0; }

    IConfigLoader* loader = nullptr;
    Event<> onFileParsed;  // after each file, also after one with an error

protected:
    void RegisterFile(std::string name, Reader reader) { Register(std::move(name), std::move(reader), false); }
    void RegisterBytesFile(std::string name, Reader reader) { Register(std::move(name), std::move(reader), true); }
    // Look-ups that may come before the table is parsed say so in the log, and find nothing.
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
