// Voice chat during a match. Usually each side has its own voice room, but in some matches both sides share one: see
// GetVoiceRoomId(). Scripts join and leave the voice room. The HUD's buttons switch microphone and speaker, and while
// either is on, the game's own sound is quieter. Until the service has responded to InitSDK(), only the calls for
// recorded messages reach it.
#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "base/Event.h"
#include "base/Singleton.h"

namespace hc {

class YaYaYunVoiceManager : public Singleton<YaYaYunVoiceManager> {
public:
    using Text = const std::string&;
    static constexpr const char* kJoinFailed = "error";

    void InitSDK(Text appId, int voiceMode, std::function<void(Text)> callBack = {});
    bool init = false;
    int environment = 0;

    // --- the voice room
    static std::string GetVoiceRoomId(Text baseRoomId, int side, int ltype, int mType);
    static std::string GetVoiceUserId(Text accId, Text baseRoomId);
    void JoinRoom(std::string userId, Text roomId);
    void QuitRoom();
    bool isJoinedVoice = false;
    Event<Text> joinRoomCallBack;  // passes the service's response, or kJoinFailed

    // --- speaker and microphone
    bool SpeakerEnable() const { return speakerEnable; }
    void set_SpeakerEnable(bool isOn);
    bool MicroEnable() const { return microEnable; }
    void set_MicroEnable(bool isOn);
    void PausePlayRealVoice(bool isPause) const;
    void StartRealRecordVoice() const;
    void StopRealRecrdVoice() const;
    void PauseRealVoiceByUserId(Text userId) const;
    void PlayRealVoiceByUserId(Text userId) const;
    static void SetVolume(float volum);
    static void SetGameAudio(bool micEnable, bool speakerEnable, float scale);

    // --- recorded messages
    void StartRecordVoice();
    void StopRecordVoice() const;
    void QuiteRecordVoice() {}
    std::string filePath;
    int32_t duration = 0;
    std::string filePathUrl;

private:
    bool speakerEnable = true;
    bool microEnable = false;
};

}  // namespace hc
