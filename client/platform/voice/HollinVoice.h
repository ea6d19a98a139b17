// The functions of a second voice service. We don't have that service, so they do nothing.
#pragma once

#include <string>
#include <vector>

#include "base/Singleton.h"

namespace hc {

enum class HollinVoiceRoomType { RoomType_National = 1, RoomType_Team };

struct HollinVoiceManager : Singleton<HollinVoiceManager> {
    using Text = const std::string&;

    bool isJoinedVoice = false;
    // The one setting that outlasts a tool bar: HollinVoiceToolBar writes it at each switch and
    // reads it back when it is enabled.
    bool SpeakerEnable = false;

    // Stays false whatever set_MicEnable() was given, so the tool bar has to keep the microphone's
    // state itself.
    static bool MicEnable() { return false; }
    static void set_MicEnable(bool isOn) {}
    static void Init(Text openId, bool enableLog) {}
    // Both overloads return 0 without joining: isJoinedVoice doesn't change, and
    // OnJoinRoomComplete() isn't called.
    static int JoinRoom(Text voideId, int msTimeout) { return 0; }
    static int JoinRoom(const std::vector<std::string>& userAccountIds, int msTimeout) { return 0; }
    static void JoinRoomByCachedName(Text roomId) {}
    static int QuitRoom() { return 0; }
    static std::string GetVoiceRoomId(Text baseRoomId, bool isHome, int ltype, int mType) { return {}; }
    static void OnJoinRoomComplete() {}
    static void OnQuitRoomComplete() {}
    static void SyncCloudVoiceState() {}
    static void OnSyncCloudVoiceState(Text pack) {}
};

struct HollinVoiceMgr : Singleton<HollinVoiceMgr> {
    void Update() {}
    void PauseVoiceEngine(bool pauseStatus) {}
};

struct HollinVoiceStaticMgr {
    static void OpenMic() {}
    static void CloseMic() {}
    static void OpenSpeaker() {}
    static void CloseSpeaker() {}
    static void QuitRoomOnException(bool exception) {}
    static void SendExitNotify() {}
};

}  // namespace hc
