/*
 * Reads a package's file into memory and opens it as a bundle of texts, with or without
 * decryption. The address decides which copy is read: the constructor picks it, and
 * UseProgramsCopy() can replace it before another Send().
 */
#include "client/app/start/PackageRequest.h"

#include "base/Debug.h"
#include "client/common/GlobalConst.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/format/CryptographyHelper.h"
#include "client/resources/loader/CCommonPath.h"
#include "client/resources/update/VersionUpdateManager.h"

namespace hc {

using Loader::CCommonPath;

PackageRequest::PackageRequest(std::string_view packageName)
    : name(packageName), address(CCommonPath::GetResFullPathUrl(packageName)) {}

Routine PackageRequest::Send() {
    FileRequest file(address);
    co_await file.Send();
    if (!file.error.empty()) {
        Debug::LogErrorFormat("request.isHttpError:{0}  path :  {1}  realPath: {2}", file.error, address, name);
        VersionUpdateManager::RepairAtNextStart(address, "");
        DropIfDownloaded();
        co_return;
    }
    Debug::LogFormat("request path :  {0}  realPath: {1}", address, name);
    // A file that was read but can't be opened leaves the downloads alone. The caller decides:
    // LoadTextPackage() tries the program's copy, while LoadResouces() calls DropIfDownloaded().
    bundle = AssetBundle::LoadFromMemory(file.bytes, address, AssetKind::TextAsset);
}

Routine PackageRequest::SendAndDecrypt() {
    co_await NextFrame();
    FileRequest file(address);
    co_await file.Send();
    if (!file.error.empty()) {
        Debug::LogErrorFormat("WWW download:{0}  path :  {1}", file.error, address);
    } else if (const auto bytes = CryptographyHelper::DES::Instance().DESDecrypt(file.bytes)) {
        bundle = AssetBundle::LoadFromMemory(*bytes, address, AssetKind::TextAsset);
    }
}

void PackageRequest::DropIfDownloaded() const {
    if (address.starts_with(CCommonPath::AB_ROOT_DIR())) VersionUpdateManager::ClearDownloadedResources();
}

bool PackageRequest::UseProgramsCopy() {
    const std::string own = Format("{0}/{1}/{2}", ResourceLoadManager::streamingAssetsPath(), GlobalConst::GamePlatPath,
                                   CCommonPath::GetAbName(name));
    // Stores the new address and compares the old one with it. After a downloaded copy the first
    // call returns true, and a second call returns false, which ends the caller's loop.
    return std::exchange(address, own) != own;
}

}  // namespace hc
