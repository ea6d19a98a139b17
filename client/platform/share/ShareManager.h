// Prepares images for sharing, as PNG bytes or as files in the folder "Picture". No service can send a share to a
// friend, so SendToFriendWithUrl() only reports a failure. Kept for code outside this repository: here, only tests use
// it.
#pragma once

#include <functional>
#include <optional>
#include <string>

#include "base/Event.h"
#include "base/Routine.h"
#include "base/Singleton.h"
#include "client/platform/share/ShareConfig.h"

namespace SDKManager {

enum class ShareTag {
    MSG_INVITE,
    MSG_SHARE_MOMENT_HIGH_SCORE,
    MSG_SHARE_MOMENT_BEST_SCORE,
    MSG_SHARE_MOMENT_CROWN,
    MSG_SHARE_FRIEND_HIGH_SCORE,
    MSG_SHARE_FRIEND_BEST_SCORE,
    MSG_SHARE_FRIEND_CROWN,
    MSG_FRIEND_EXCEED,
    MSG_HEART_SEND,
    NONE,
};
enum class ShareAction { MALVO_SNS_JUMP_SHOWRANK, MALVO_SNS_JUMP_URL, MALVO_SNS_JUMP_APP };

struct ShareToFriendData {
    eSharePlat plat{};
    int act = 0;
    std::string openid, title, summary, url, imageUrl, mediaId, preview;
    ShareTag tag{};
    std::string ext;
};

class ShareManager : public hc::Singleton<ShareManager> {
public:
    using ShareCallBack = std::function<void(bool suc, const std::string& extInfo)>;
    using LoadFinish = std::function<void(const std::optional<std::string>& png)>;

    hc::Event<bool, const std::string&> OnShare;
    hc::Event<int, int> OnGroupInfo;  // the result, and the error

    void SendToFriendWithUrl(const ShareToFriendData& share, const ShareCallBack& callback) const;

    // LoadFileTexture() loads an image file on the device, and LoadTexture() a texture of the game's resources.
    static hc::Routine LoadFileTexture(std::string path, LoadFinish callback);
    static hc::Routine LoadTexture(std::string path, LoadFinish callback);
    // Saves a texture as a file in the folder "Picture". Calls back with the file's full path or, after an error, with
    // an empty text.
    static void CopyTextureToPath(const std::string& texture, const std::string& file,
                                  std::function<void(const std::string&)> callBack);
};

}  // namespace SDKManager
