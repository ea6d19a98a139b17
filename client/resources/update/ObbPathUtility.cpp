/*
 * Decides whether the expansion file is usable, and acts on the result in a later update. Check()
 * gets the folder from Android, stores the result in `m_isReady` and enables the component.
 * OnUpdate() then starts the version check or shows the tip, and disables the component again.
 * Only the length and the end tag are compared, not the content between them.
 */
#include "client/resources/update/ObbPathUtility.h"

#include <array>
#include <fstream>

#include "base/Debug.h"
#include "client/common/PhoneServices.h"
#include "client/resources/update/VersionUpdateManager.h"

namespace hc {

namespace {

using FourBytes = std::array<uint8_t, 4>;
constexpr FourBytes kEndTag = {0x55, 0xAA, 0xAA, 0x55};

FourBytes ReadAt(std::ifstream& file, int64_t place) {
    FourBytes bytes = {};
    file.seekg(place).read(reinterpret_cast<char*>(bytes.data()), bytes.size());
    return bytes;
}

// Returns what is wrong with the file, or "" if it is complete.
std::string FaultOf(const std::string& path) {
    // Opening at the end makes tellg() return the length.
    std::ifstream file(path, std::ios::binary | std::ios::ate);
    if (!file) return "Failed to Find Obb File From : " + path;
    const int64_t length = file.tellg();
    // Eight bytes are the least that hold both the length and the tag without overlap.
    if (length < 2 * std::ssize(kEndTag)) return "Error: Obb File Size is Too Small : " + path;

    // Each step shifts by one byte: 00 00 01 02 gives 258. In 64 bits, a length above 2 GiB
    // doesn't turn negative.
    int64_t announced = 0;
    for (const uint8_t byte : ReadAt(file, 0)) announced = announced << 8 | byte;
    if (announced != length) {
        return Format("Error: Obb File TotalLength doesn't Match, FileSize: {0}HeaderSize: {1}", length, announced);
    }

    const FourBytes end = ReadAt(file, length - std::ssize(kEndTag));
    if (end == kEndTag) return {};
    std::string fault = "Error: Obb File EndTag doesn't Match,File End Tag is:";
    for (size_t i = 0; i < end.size(); ++i) FormatTo(fault, "\nPos:{0},Value: {1}", i, end[i]);
    return fault;
}

}  // namespace

void ObbPathUtility::Check() {
    set_enabled(true);
    // Reset first, because an empty folder name ends the method early.
    m_isReady = false;
    const std::string folder = PhoneText(CallPhoneService("Activity", "getObbPath"));
    Debug::LogFormat("obbPathFromAndroid: {0}", folder);
    if (folder.empty()) return;
    m_path = folder + ObbName;
    const std::string fault = FaultOf(m_path);
    m_isReady = fault.empty();
    if (!m_isReady) Debug::LogError(fault);
}

void ObbPathUtility::OnUpdate(const StageTime& time) {
    if (!isGooglePackage) return;
    // Disabled before acting, so the result is handled once per Check().
    set_enabled(false);
    if (m_isReady) return VersionUpdateManager::Instance().UpdateStep(UpdateStepType::CheckAppDataInfo);
    Debug::LogError("检测OBB出问题");
    VersionUpdateManager::Instance().CallUpdateTips(TipsMessage::OBB_BREAK_NEED_DOWNLOAD);
}

}  // namespace hc
