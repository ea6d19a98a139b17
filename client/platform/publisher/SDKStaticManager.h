// This module's functions for the hall's scripts: who is logged in, purchases, screenshots and shares. A share is
// checked against the share tables, but never sent: PlatformSDK's functions for sharing send nothing.
#pragma once

#include <cstdint>
#include <functional>
#include <optional>
#include <string>

namespace hc {

class Camera;
struct ShareRes;

class SDKStaticManager {
public:
    using Text = const std::string&;
    using Path = std::optional<std::string>;
    using ShareCallback = std::function<void(bool success, Text text)>;

    // --- the login
    static std::string GetOpenID();
    static std::string UserOpenID() { return GetOpenID(); }
    static std::string GetAccesskey();
    static uint32_t GetAreaId();  // the login channel (LoginPlat), not a server area
    static uint32_t GetZoneId();
    static std::string GetPfKey();
    static std::string GetAppId();
    static void LoginOut();

    static bool Pay(uint32_t payid, std::function<void(Text)> call);
    static void OpenUrl(Text url);
    static std::string GetStringToBase64(Text str);

    // --- screenshots. Both functions provide the path of the saved file.
    static void Screenshot(std::function<void(const Path&)> callback);
    // Saves a part of the view: `w` and `h` are its size, `x` and `y` its offset from the view's centre, in UI units.
    static Path ScreenShotArea(Camera& camera, float x, float y, float w, float h);

    // --- shares
    static const ShareRes* GetShareResRandom(uint32_t shareid);
    static uint32_t GetShareType(uint32_t id);
    // For a share to a friend, `info` is the friend's id. After the id, it may have "|" and a text, which replaces {0}
    // in the share's description.
    static void Share(uint32_t id, Text info, ShareCallback callback);
    static void ShareURL(uint32_t id, int32_t sharePlat, Text titleinfo, Text descinfo, ShareCallback callback);
    static void SharePhoto(uint32_t shareid, int32_t plat, Text path, ShareCallback callback);
    static void ShareAnnounceToGroup(Text announce, Text unionId, uint32_t id, ShareCallback callback);
    static void FB_Friend_Invitation(uint32_t shareid, Text title, Text msg, Text fbId, ShareCallback callback);
};

}  // namespace hc
