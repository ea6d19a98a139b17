/*
 * Asks the system about the machine and falls back to a usable value where it gets no answer. Most
 * properties are read afresh at each call, but the folder and the id are determined at first use
 * and then kept. The id is stored in the folder, so set_folder() has to come before the first use
 * of id(), WithoutId() or RestoreId(). A stored id takes precedence over the phone's own, and that
 * over a random one.
 */
#include "stage/device/Device.h"

#include <SDL.h>
#include <ifaddrs.h>
#include <net/if.h>
#include <sys/utsname.h>

#include <algorithm>
#include <cstdlib>
#include <memory>
#include <random>
#include <set>

#include "base/AutosavedFile.h"
#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Format.h"
#include "base/Text.h"
#include "stage/device/PhoneBridge.h"
#include "stage/text/Utf8.h"

namespace hc {

namespace {

template <class T>
using SdlPointer = std::unique_ptr<T, decltype(&SDL_free)>;

// Phones without an id of their own return a placeholder, such as "unknown" or only zeros. Other phones return the same
// one, so their guests would share an account.
bool IsPlaceholder(std::string_view id) {
    // "unknown" has only seven characters. "00000000" has eight, but just one different, so it
    // fails the second test.
    constexpr size_t kFewestCharacters = 8, kFewestDifferent = 4;
    std::set<char32_t> different;
    for (size_t next = 0; next < id.size();) different.insert(ReadCharacter(id, next));
    return CountCharacters(id) < kFewestCharacters || different.size() < kFewestDifferent;
}

// Returns the phone's own id. Empty if the phone has none, or if there is no phone, as on a computer.
std::string IdOfPhone() {
    try {
        std::string id(Trim(PhoneText(PhoneBridge::Instance().Call("Activity", "getDeviceId"))));
        // An empty answer, as without a phone, is returned before the check, so it causes no
        // warning.
        if (id.empty() || !IsPlaceholder(id)) return id;
        Debug::LogWarningFormat("Other phones may have the same id as this one, so it isn't used: \"{0}\"", id);
        return {};
    } catch (const std::exception& exception) {
        Debug::LogWarningFormat("The phone has no id: {0}", exception.what());
        return {};
    }
}

// Joins four random 32-bit numbers, each as eight hexadecimal digits, to 32 characters.
std::string MakeId() {
    std::random_device random;
    std::string id;
    for (int i = 0; i < 4; ++i) FormatTo(id, "{0:x8}", static_cast<uint32_t>(random()));
    return id;
}

// Returns the player's data folder, whether it exists or not. Throws Error if none is set: an empty path would mean the
// folder from which the game was started.
std::filesystem::path DataFolder() {
    // A variable that isn't set gives an empty path. That isn't absolute, so it is passed over
    // below just like a relative one.
    const auto named = [](const char* variable) {
        const char* const value = std::getenv(variable);
        return std::filesystem::path(value ? value : "");
    };
    const std::filesystem::path data = named("XDG_DATA_HOME"), home = named("HOME");
    if (data.is_absolute()) return data;
    if (home.is_absolute()) return home / ".local/share";
    throw Error("There is no home folder for accounts and settings. Choose a folder with --home.");
}

}  // namespace

Device::Device() = default;
Device::~Device() = default;

const std::filesystem::path& Device::folder() {
    if (m_folder.empty()) {
        m_folder = DataFolder() / "Halfcourt/";
        std::error_code ignored;
        // The permissions are set only for a folder that was created just now; an existing one
        // keeps those it has. An error isn't reported here, but the path is returned all the same.
        if (std::filesystem::create_directories(m_folder, ignored))
            std::filesystem::permissions(m_folder, std::filesystem::perms::owner_all, ignored);
    }
    return m_folder;
}

std::string Device::language() const {
    if (!m_language.empty()) return m_language;
    const SdlPointer<SDL_Locale> locales(SDL_GetPreferredLocales(), &SDL_free);
    // SDL lists the languages by preference, and only the first is used. Its country may be null:
    // "zh" with "CN" gives "zh-CN", and "en" alone stays "en".
    if (!locales || !locales.get()->language) return "en";
    const std::string language = locales.get()->language;
    return locales.get()->country ? language + "-" + locales.get()->country : language;
}

std::string Device::platform() const {
    return SDL_GetPlatform();
}

std::string Device::name() const {
    // Cleared first, so that the name is empty if uname fails.
    utsname system = {};
    uname(&system);
    return system.nodename;
}

int Device::memory() const {
    return SDL_GetSystemRAM();
}

std::string Device::model() const {
    utsname system = {};
    uname(&system);
    return Format("{0} {1}", std::string_view(system.sysname), std::string_view(system.machine));
}

const std::string& Device::id() {
    if (!m_id.empty()) return m_id;
    // The file asks for its content through the function, so it writes the m_id of that moment,
    // including one that RestoreId() has set later.
    m_idFile = std::make_unique<AutosavedFile>(folder() / "device-id", "The device's id", [this] { return m_id; });
    m_id = Trim(m_idFile->Read().value_or(""));
    if (m_id.empty()) {
        m_id = IdOfPhone();
        if (m_id.empty()) m_id = MakeId();
        m_idFile->MarkChanged();
        m_idFile->Save();
    }
    return m_id;
}

std::string Device::WithoutId(std::string_view text) {
    // Shows an eighth of the id, but at most four characters: four of 32, two of 16, and none of
    // fewer than eight.
    return ReplaceAll(text, id(), Format("{0}...", id().substr(0, std::min<size_t>(4, id().size() / 8))));
}

void Device::RestoreId(const std::string& known) {
    // Calling id() also ensures that m_idFile exists for the lines below. An empty text and the id
    // itself end here, too, since every text starts with both.
    if (id().starts_with(known)) return;  // a damaged file may contain only the beginning
    m_id = known;
    m_idFile->MarkChanged();
}

float Device::dotsPerInch() const {
    constexpr float kUsual = 96;
    float dots = 0;
    return SDL_GetDisplayDPI(0, &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : kUsual;
}

float Device::battery() const {
    int percent = -1;
    SDL_GetPowerInfo(nullptr, &percent);
    return percent < 0 ? -1 : static_cast<float>(percent) / 100;
}

NetworkKind Device::network() const {
    ifaddrs* first = nullptr;
    if (getifaddrs(&first) != 0) return NetworkKind::None;
    // Frees the list on each way out, including the early return inside the loop.
    const std::unique_ptr<ifaddrs, decltype(&freeifaddrs)> owner(first, &freeifaddrs);
    auto best = NetworkKind::None;
    for (const ifaddrs* link = first; link; link = link->ifa_next) {
        const bool isUp = link->ifa_flags & IFF_RUNNING && !(link->ifa_flags & IFF_LOOPBACK);
        const int family = link->ifa_addr ? link->ifa_addr->sa_family : AF_UNSPEC;
        if (!isUp || (family != AF_INET && family != AF_INET6)) continue;
        const std::string_view name = link->ifa_name;
        const bool isCarrier = name.starts_with("ww") || name.starts_with("rmnet") || name.starts_with("ppp");
        // One local connection decides the result at once. A carrier is only remembered, because a
        // local link may still follow in the list.
        if (!isCarrier) return NetworkKind::Local;
        best = NetworkKind::Carrier;
    }
    return best;
}

bool Device::OpenAddress(const std::string& address) const {
    const std::string start = ToLower(address.substr(0, 8));
    if (!start.starts_with("http://") && !start.starts_with("https://")) {
        Debug::LogWarningFormat("Not the address of a web page: {0}", address);
        return false;
    }
    return SDL_OpenURL(address.c_str()) == 0;
}

}  // namespace hc
