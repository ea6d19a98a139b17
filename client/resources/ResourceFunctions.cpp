/*
 * Finds the roles' portraits through the table of roles, and fetches pictures and bundles from the
 * web. A portrait's entry is split at "/": PortraitAtlas() loads the atlas from the first part,
 * and PortraitName() returns the second. StartWWWCoroutine() decides whether a download may start
 * and who runs it. Fetch() then waits for the answer, converts it according to `objectType` and
 * passes it to the callback.
 */
#include "client/resources/ResourceFunctions.h"

#include "base/Debug.h"
#include "base/Text.h"
#include "client/common/ClientStatus.h"
#include "client/common/SDKDefine.h"
#include "client/common/Scheduler.h"
#include "client/net/HttpHelper.h"
#include "client/resources/FileRequest.h"
#include "client/resources/ResourceLoadManager.h"
#include "client/resources/bundles/AssetBundle.h"
#include "matchcore/config/BaseDataConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/draw/Texture.h"
#include "stage/objects/Component.h"

namespace hc {

namespace {

using CommonFunction::Fetched;
using SDKManager::LoginPlat;

const RoleBaseData& RoleRow(uint32_t roleId) {
    const RoleBaseData* const row = ConfigManager::GetConfig<BaseDataConfig>()->GetConfigData(roleId);
    // Callers get a reference and needn't test for null. PortraitAtlas() catches this error, while
    // the functions that return a name pass it on.
    if (!row) throw MissingError(Format("There is no role {0}.", roleId));
    return *row;
}

// `column` selects the field of the row, so that icons and busts share this code. With the entry
// "team/anna", the atlas is "Atlas/icon/team".
Loaded<Atlas> PortraitAtlas(uint32_t roleId, std::string RoleBaseData::*column) {
    try {
        return ResourceLoadManager::Instance().GetAtlas(
            Format("Atlas/icon/{0}", Split(RoleRow(roleId).*column, '/').front()));
    } catch (const Error& error) {
        // GetAtlas() logs failed loads itself and returns nullptr, so what arrives here is mainly
        // a missing role.
        Debug::LogException(error);
        return nullptr;
    }
}

std::string PortraitName(std::string_view portrait) {
    const auto parts = Split(portrait, '/');
    // "team/anna" has two parts and gives "anna". Further parts would be ignored.
    if (parts.size() < 2) throw RangeError(Format("The portrait \"{0}\" names no sprite.", portrait));
    return std::string(parts[1]);
}

bool HasLoginOf(LoginPlat channel) {
    return ClientStatus::Instance().channel_id == static_cast<int32_t>(channel);
}

// Decodes a portrait in its original size. Only the first frame of an animated image is shown.
Loaded<Texture> ReadPortrait(const std::string& url, std::string_view bytes) {
    try {
        return DecodeTexture(url, bytes);
    } catch (const FormatError& error) {
        // The error ends here, so that Fetch() still reaches its callback, with an empty texture.
        Debug::LogWarningFormat("{0} can't be shown: {1}", url, error.what());
        return nullptr;
    }
}

Routine Fetch(std::string url, std::function<void(const Fetched&)> callback, int objectType) {
    constexpr int kPicture = 0;
    constexpr int kBundle = 1;
    // An empty address ends the routine without calling the callback, so a caller can't rely on an
    // answer in this case.
    if (url.empty()) co_return;
    // This is only logged. The download still takes place, and its result is dropped.
    if (!callback) Debug::LogFormat("No CallBack for path {0} to call!", url);
    HttpHelper http;
    const auto answer = http.GetResponseBufferAsync(url);
    while (!answer->IsCompleted) co_await NextFrame();

    Fetched fetched;
    // Owns the bundle until the routine ends. `fetched` has only a plain pointer to it, so this
    // variable must outlive the callback.
    std::unique_ptr<AssetBundle> bundle;
    if (!answer->Error.empty()) {
        Debug::LogWarningFormat("Download www assets fail!type:{0},path:{1},error:{2}", objectType, url, answer->Error);
    } else if (objectType == kBundle) {
        bundle = AssetBundle::LoadFromMemory(answer->Buffer, url);
        fetched.bundle = bundle.get();
    } else if (objectType == kPicture) {
        fetched.texture = ReadPortrait(url, answer->Buffer);
    }
    // Is also reached after an error, or with an `objectType` other than 0 and 1. Both members of
    // `fetched` are then nullptr, and the callback must test for that.
    if (callback) callback(fetched);
}

}  // namespace

Loaded<Atlas> CommonFunction::GetRoleIconAtlas(uint32_t roleId) {
    return PortraitAtlas(roleId, &RoleBaseData::icon);
}

Loaded<Atlas> CommonFunction::GetRoleBustAtlas(uint32_t roleId) {
    return PortraitAtlas(roleId, &RoleBaseData::icon_bust);
}

std::string CommonFunction::GetRoleIconName(uint32_t roleId) {
    const std::string& icon = RoleRow(roleId).icon;
    // PortraitName() will throw for this entry, but its message contains only the portrait. This
    // one adds the role's number.
    if (icon.find('/') == icon.npos) Debug::LogErrorFormat("GetRoleIconName Failed!id:{0},icon:{1}", roleId, icon);
    return PortraitName(icon);
}

std::string CommonFunction::GetRoleBustIconName(uint32_t roleId) {
    return PortraitName(RoleRow(roleId).icon_bust);
}

void CommonFunction::StartWWWCoroutine(Component* component, std::string url,
                                       std::function<void(const Fetched&)> callback, int objectType) {
    const bool hasPortraits = HasLoginOf(LoginPlat::PlatML) || HasLoginOf(LoginPlat::PlatDovra);
    if (!hasPortraits && !ClientStatus::Instance().isDeveloper) return;
    Routine fetch = Fetch(std::move(url), std::move(callback), objectType);
    if (component) {
        component->StartRoutine(std::move(fetch));
    } else {
        Scheduler::Instance().StartRoutine(std::move(fetch));
    }
}

ImageFormat CommonFunction::GetImageType(std::string_view bytes) {
    using namespace std::string_view_literals;
    // The suffix "sv" keeps the zero byte in "II*\0", which therefore has four bytes. A view made
    // from a plain literal would end before it and have three.
    constexpr std::pair<std::string_view, ImageFormat> kBeginnings[] = {{"\xFF\xD8\xFF"sv, ImageFormat::Jpg},
                                                                        {"GIF8"sv, ImageFormat::Gif},
                                                                        {"II*\0"sv, ImageFormat::Tiff},
                                                                        {"\x89PNG"sv, ImageFormat::Png}};
    for (const auto& [beginning, format] : kBeginnings) {
        if (ByteArrayContais(bytes, beginning)) return format;
    }
    return ImageFormat::Unknown;
}

bool CommonFunction::ByteArrayContais(std::string_view data, std::string_view prefix) {
    // Data shorter than the prefix gives false, so a truncated or empty image is no special case.
    return data.starts_with(prefix);
}

void GameUtils::LoadTextureByWWW(std::string_view path, Component& component,
                                 std::function<void(Loaded<Texture>)> callback) {
    // Goes through the load manager, so the login test in StartWWWCoroutine() doesn't apply on
    // this way.
    ResourceLoadManager::Instance().LoadTextureByUrl(path, component, std::move(callback));
}

}  // namespace hc
