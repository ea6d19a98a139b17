/*
 * Converts resource paths to the paths of bundle files under two roots: the data folder on the
 * device and the folder of packaged bundles. Both roots end in "/Android/", so a bundle's name can
 * be appended directly, and the prefix test in IsBundleFile() can't match a neighbouring folder
 * such as "Android2".
 */
#include "client/resources/loader/CCommonPath.h"

#include "base/Text.h"
#include "client/resources/FileRequest.h"
#include "client/resources/PackagedResources.h"
#include "client/resources/loader/CloaderManager.h"
#include "stage/device/Device.h"

namespace hc {

// Device::folder() may end with a separator, which is removed here.
std::string ResPath::RLOCALPATH() {
    // Appending an empty part adds a separator only if there is none, and parent_path() then
    // removes it, so "data" and "data/" both give "data".
    return (Device::Instance().folder() / "").parent_path().string();
}

std::string ResPath::PersistentDataPath() {
    return RLOCALPATH() + "/Android/";
}

}  // namespace hc

namespace Loader {

using namespace hc;

namespace {

std::string PackagedBundles() {
    return PackagedResources::Instance().streamingFolder().string() + "/Android/";
}

}  // namespace

void CCommonPath::set_IS_DEV(bool isDev) {
    // exchange() returns the previous value, so the old bundles are forgotten only when the
    // setting really changes, not when it is set to the same value again.
    if (std::exchange(m_isDev, isDev) != isDev) CloaderManager::ForgetOldBundles();
}

std::string CCommonPath::AB_ROOT_DIR() {
    return ResPath::PersistentDataPath();
}

std::string CCommonPath::AB_MANIFEST_PATH() {
    return AB_ROOT_DIR() + AB_MANIFEST_NAME;
}

std::string CCommonPath::GetAbName(std::string_view path) {
    return ToLower(path) + ".ab";
}

std::string CCommonPath::GetResPathFromAbPath(std::string_view abPath) {
    const std::string extension = std::filesystem::path(abPath).extension().string();
    // Any extension is removed, not just ".ab". A path without one is returned unchanged.
    return extension.empty() ? std::string(abPath) : ReplaceAll(abPath, extension, "");
}

std::string CCommonPath::GetResName(std::string_view path) {
    return GetResPathFromAbPath(FileNameOf(path));
}

std::string CCommonPath::GetBundlePath(std::string_view name) {
    const std::string downloaded = AB_ROOT_DIR().append(name);
    if (Exists(downloaded)) return downloaded;
    // This path is returned without a check that the file exists. A caller that needs to know must
    // pass the result to Exists().
    return PackagedBundles().append(name);
}

std::string CCommonPath::GetAbFullPath(std::string_view path) {
    return GetBundlePath(GetAbName(path));
}

std::string CCommonPath::GetResFullPath(std::string_view path) {
    return Instance().IS_DEV() ? std::string(path) : AB_ROOT_DIR() + GetAbName(path);
}

bool CCommonPath::Exists(std::string_view path) {
    // The error code makes a missing file give false instead of an exception.
    std::error_code missing;
    return std::filesystem::is_regular_file(FileOfAddress(path), missing);
}

bool CCommonPath::IsBundleFile(std::string_view address) {
    const std::string file = FileOfAddress(address).string();
    return file.starts_with(AB_ROOT_DIR()) || file.starts_with(PackagedBundles());
}

}  // namespace Loader
