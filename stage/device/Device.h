// Properties of the phone or computer on which the game runs.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>

#include "base/EnumNames.h"
#include "base/Singleton.h"

namespace hc {

class AutosavedFile;

enum class NetworkKind { None, Carrier, Local };  // Carrier: mobile network; Local: Wi-Fi or cable
HC_ENUM_NAMES(NetworkKind, None, Carrier, Local)

class Device : public Singleton<Device> {
public:
    Device();
    ~Device();

    std::string language() const;  // the player's setting, such as "en" or "zh-CN"
    void set_language(std::string language) { m_language = std::move(language); }
    std::string platform() const;  // "Android", "iOS", "Linux"
    std::string name() const;      // the name that its owner gave it
    std::string model() const;
    int memory() const;    // in megabytes
    std::string graphics;  // name of the OpenGL renderer; empty before there is a window
    // An id that stays the same for this player on this device. It is the one that is stored on the device. Without
    // one, it is the phone's own id (PhoneBridge.h), or random on a computer and on a phone that has none. It is also
    // the name of his guest account, and enough to log in to that account. So write it to a log only through
    // WithoutId().
    const std::string& id();
    // Returns `text` with this id cut to its first characters.
    std::string WithoutId(std::string_view text);
    // Replaces the id by a copy that was kept elsewhere, in case the device has lost its own. Ignores an empty text, and
    // one that is only the beginning of the id.
    void RestoreId(const std::string& known);
    float dotsPerInch() const;
    float battery() const;  // 0 to 1; -1 without one
    NetworkKind network() const;

    // Opens a web page, and returns false if that fails. Only "http" and "https" are allowed, so that an address can't
    // start anything else.
    bool OpenAddress(const std::string& address) const;

    // The folder for the game's files. It is in the player's data folder, unless the program has set another.
    const std::filesystem::path& folder();
    void set_folder(std::filesystem::path folder) { m_folder = std::move(folder); }

private:
    std::filesystem::path m_folder;
    std::string m_id;
    std::unique_ptr<AutosavedFile> m_idFile;
    std::string m_language;  // empty: the system's language
};

}  // namespace hc
