// The phone or computer that the game runs on, as far as the game asks.
#pragma once

#include <filesystem>
#include <memory>
#include <string>
#include <utility>

#include "base/EnumNames.h"
#include "base/Singleton.h"

namespace hc {

class AutosavedFile;

enum class NetworkKind { None, Carrier, Local };  // Local: wireless or cable
HC_ENUM_NAMES(NetworkKind, None, Carrier, Local)

class Device : public Singleton<Device> {
public:
    Device();
    ~Device();

    std::string language() const;  // "en", "zh-CN": as the player has set it up
    void set_language(std::string language) { m_language = std::move(language); }
    std::string platform() const;  // "Android", "iOS", "Linux"
    std::string name() const;      // that its owner gave it
    std::string model() const;
    int memory() const;    // in megabytes
    std::string graphics;  // what draws, as it calls itself; known once there is a window
    // Always the same for this player on this device, and made by chance: it tells nothing about either.
    const std::string& id();
    // As somebody else remembers it, should the device have lost its own; empty for nobody.
    void RestoreId(const std::string& known);
    float dotsPerInch() const;
    float battery() const;  // 0 to 1; -1 without one
    NetworkKind network() const;

    // Shows a web page. Only "http" and "https": from elsewhere than the web nothing may be started this way. False
    // when it can't be opened.
    bool OpenAddress(const std::string& address) const;

    // Where the game may keep its files: the player's usual place for them, unless the program has set another.
    const std::filesystem::path& folder();
    void set_folder(std::filesystem::path folder) { m_folder = std::move(folder); }

private:
    std::filesystem::path m_folder;
    std::string m_id;
    std::unique_ptr<AutosavedFile> m_idFile;
    std::string m_language;  // empty: the desktop's
};

}  // namespace hc
