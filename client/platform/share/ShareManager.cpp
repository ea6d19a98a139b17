/*
 * Loads a texture from a file or from the game's resources, encodes it as PNG, and hands the bytes
 * to a callback. The loaders are routines, so results come only through the callback, with nullopt
 * for a texture that couldn't be loaded. CopyTextureToPath() builds on LoadTexture() and adds the
 * writing of the file.
 */
#include "client/platform/share/ShareManager.h"

#include "base/Debug.h"
#include "base/Files.h"
#include "client/common/Scheduler.h"
#include "client/platform/LoginManager.h"
#include "client/platform/share/ScreenShotUtil.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/ui/CatchAndLog.h"
#include "stage/draw/Texture.h"

namespace SDKManager {

using namespace hc;

namespace {

std::optional<std::string> PngOf(const Loaded<Texture>& texture) {
    return texture ? std::optional(ScreenShotUtil::EncodeToPng(*texture)) : std::nullopt;
}

std::string SavePicture(const std::string& file, const std::string& png) {
    const std::string path = ScreenShotUtil::GetPictureCachePath(true).value() + "/" + file;
    WriteFile(path, png);
    return path;
}

}  // namespace

void ShareManager::SendToFriendWithUrl(const ShareToFriendData& share, const ShareCallBack& callback) const {
    // In this state the callback isn't called at all, so a caller mustn't wait for it.
    if (LoginManager::Instance().iOS_Raeview_State) return;
    Debug::LogFormat("SendToFriendWithUrl {0}", static_cast<int>(share.plat));
    if (callback) callback(false, {});
}

// The parameters are values, because the routine outlives the call that starts it, and references
// to the caller's strings would dangle.
Routine ShareManager::LoadFileTexture(std::string path, LoadFinish callback) {
    if (!callback) {
        Debug::LogErrorFormat("LoadTexture with no callback for : {0}", path);
        co_return;
    }
    if (!std::filesystem::exists(path)) {
        Debug::LogErrorFormat("LoadTexture with no path for : {0}", path);
        callback(std::nullopt);
        co_return;
    }
    FileRequest request("file:///" + path);
    co_await request.Send();
    const Loaded<Texture> texture = request.error.empty() ? request.ReadTexture() : nullptr;
    if (!texture) Debug::LogError(request.error);
    callback(PngOf(texture));
}

Routine ShareManager::LoadTexture(std::string path, LoadFinish callback) {
    if (!callback) {
        Debug::LogError("LoadTexture with no callback for ");
        co_return;
    }
    // With the wait after loading, the callback comes only after two frame changes.
    co_await NextFrame();
    Debug::LogFormat("texture path is {0}", path);
    const Asset asset = ResourceLoadManager::Instance().GetResources(path, false, ResourceTag::etDefault);
    co_await NextFrame();
    callback(PngOf(asset.As<Texture>()));
}

void ShareManager::CopyTextureToPath(const std::string& texture, const std::string& file,
                                     std::function<void(const std::string&)> callBack) {
    // Stands in for a missing callback, because calling an empty std::function throws.
    if (!callBack) callBack = [](const std::string&) {};
    if (texture.empty() || file.empty()) {
        Debug::LogErrorFormat("Error Path : texture => {0}\n path => {1}", texture, file);
        return callBack({});
    }
    // Copies the file name and the callback, because it runs after this function has returned. A
    // texture that wasn't loaded and a file that couldn't be written both end in an empty text.
    const auto save = [file, callBack](const std::optional<std::string>& png) {
        callBack(png ? CatchAndLog([&] { return SavePicture(file, *png); }) : std::string());
    };
    Scheduler::Instance().StartRoutine(LoadTexture(texture, save));
}

}  // namespace SDKManager
