/*
 * Drives team voice chat through VoiceSdk, where each action is a call by name and the answer goes
 * to a handler. InitSDK() has to be answered first: its handler sets init, which the room, speaker
 * and microphone calls check. The speaker and microphone setters store their flag, tell the
 * service and set the game's own volume from both flags. QuitRoom() puts flags and volume back
 * once the service answers. Recorded messages take another path: three handlers receive the stages
 * of a recording, and the first two store its results in the fields.
 */
#include "client/platform/voice/YaYaYunVoiceManager.h"

#include "base/Clock.h"
#include "client/platform/JsonText.h"
#include "client/platform/voice/VoiceSdk.h"
#include "client/ui/audio/AudioManager.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"

namespace hc {

namespace {

using nlohmann::json;

constexpr float kQuieterBy = 0.4f;

VoiceSdk& Service() {
    return VoiceSdk::Instance();
}

// The handler keeps only the pointer, so `words` must outlive the call to the service. String
// literals do.
VoiceSdk::Handler LogAfter(const char* words) {
    return [words](const std::string& answer) { Debug::LogFormat("{0}{1}", words, answer); };
}

bool MayUseMicrophone() {
    return Service().Call("MyRequetPermission") == PhoneValue(true);
}

// Returns the current time, in steps of 100 ns since the year 1601.
int64_t FileTime() {
    // The 100 ns steps from the start of 1601 to the start of 1970. One second after the Unix
    // epoch, 1'000'000'000 ns / 100 adds 10'000'000 to it.
    constexpr int64_t kAtUnixEpoch = 116'444'736'000'000'000;
    return kAtUnixEpoch + std::chrono::nanoseconds(Clock::SystemTime().time_since_epoch()).count() / 100;
}

}  // namespace

void YaYaYunVoiceManager::InitSDK(Text appId, int voiceMode, std::function<void(Text)> callBack) {
    Service().Call("ChatSDKInit", {environment, appId, voiceMode}, [this, callBack](Text answer) {
        // Set before callBack runs, so that a callBack which calls JoinRoom() gets past its check
        // of init.
        init = true;
        if (callBack) callBack(answer);
        Debug::Log(answer);
    });
}

// --- the voice room

std::string YaYaYunVoiceManager::GetVoiceRoomId(Text baseRoomId, int side, int ltype, int mType) {
    // In a normal match that was started from a room of the hall (LT_ROOM), both sides share one voice room. In all
    // other matches, each side has its own.
    const bool isOneForAll =
        ltype == static_cast<int>(msg::LeagueType::LT_ROOM) && mType == static_cast<int>(msg::MatchType::MT_NORMAL);
    // With the base id "room7" and side 1, the result is "room71", or just "room7" if both sides
    // share the room.
    const std::string id = isOneForAll ? baseRoomId : baseRoomId + std::to_string(side);
    Debug::LogFormat("RoomID------->{0}", id);
    return id;
}

std::string YaYaYunVoiceManager::GetVoiceUserId(Text accId, Text baseRoomId) {
    Debug::LogFormat("UserId--->{0}{1}", accId, baseRoomId);
    return accId + baseRoomId;
}

void YaYaYunVoiceManager::JoinRoom(std::string userId, Text roomId) {
    // The failure is passed on before JoinRoom() returns, so listeners must be added before the
    // call.
    if (!init) return joinRoomCallBack(kJoinFailed);
    // Without an id of his own, the player gets the current time as a substitute.
    if (userId.empty()) userId = std::to_string(FileTime());
    Service().Call("ChatSDKLogin", {userId, roomId}, [this](Text answer) {
        joinRoomCallBack(answer);
        Debug::LogFormat("登录队伍{0}", answer);
        isJoinedVoice = true;
    });
}

void YaYaYunVoiceManager::QuitRoom() {
    if (!init) return;
    Service().Call("Logout", {}, [this](Text answer) {
        isJoinedVoice = false;
        Debug::LogFormat("登出队伍{0}", answer);
        // The fields are set directly, because the setters would call the service again for a room
        // that the player has left.
        speakerEnable = true;
        microEnable = false;
        SetVolume(1);
    });
}

// --- speaker and microphone

void YaYaYunVoiceManager::set_SpeakerEnable(bool isOn) {
    speakerEnable = isOn;
    // Does nothing before init, but the flag and the game's volume change all the same.
    PausePlayRealVoice(!isOn);
    SetGameAudio(microEnable, speakerEnable, kQuieterBy);
}

void YaYaYunVoiceManager::set_MicroEnable(bool isOn) {
    microEnable = isOn;
    SetGameAudio(microEnable, speakerEnable, kQuieterBy);
    isOn ? StartRealRecordVoice() : StopRealRecrdVoice();
}

void YaYaYunVoiceManager::PausePlayRealVoice(bool isPause) const {
    if (!init) return;
    Service().Call("SetPausePlayRealAudio", {isPause});
    Debug::LogFormat("PausePlayRealVoice {0}", isPause);
}

void YaYaYunVoiceManager::StartRealRecordVoice() const {
    // The permission is asked for only after init, because && stops at the first false.
    if (init && MayUseMicrophone()) Service().Call("ChatMic", {true}, LogAfter("上麦"));
}

void YaYaYunVoiceManager::StopRealRecrdVoice() const {
    if (init) Service().Call("ChatMic", {false}, LogAfter("下麦"));
}

void YaYaYunVoiceManager::PauseRealVoiceByUserId(Text userId) const {
    if (init) Service().Call("PausePlayRealAudioWithUserId", {userId});
}

void YaYaYunVoiceManager::PlayRealVoiceByUserId(Text userId) const {
    if (init) Service().Call("StartPlayRealAudioWithUserId", {userId});
}

void YaYaYunVoiceManager::SetVolume(float volum) {
    AudioManager::Instance().set_volume(volum);
}

void YaYaYunVoiceManager::SetGameAudio(bool micEnable, bool speakerEnable, float scale) {
    // One switch is enough, and two don't add up: with a scale of 0.4 the volume is 0.6 in either
    // case, and 1 when both are off.
    SetVolume(micEnable || speakerEnable ? 1 - scale : 1);
}

// --- recorded messages

void YaYaYunVoiceManager::StartRecordVoice() {
    constexpr int kRecordUploadAndRecognise = 2;
    Debug::Log("StartRecordVoice");
    if (!MayUseMicrophone()) return;
    // The handlers are registered before the recording starts, so that no stage can arrive without
    // one. filePathUrl changes only at the "Uploaded" stage, so until then it still holds the
    // address of the message before.
    Service().RegisterHandler("Recorded", [this](Text answer) {
        Debug::LogFormat("录音完成:{0}", answer);
        const json message = json::parse(answer);
        filePath = JsonText(message, "filePath");
        duration = JsonNumber(message, "voiceDuration");
    });
    Service().RegisterHandler("Uploaded", [this](Text answer) {
        Debug::LogFormat("上传完成:{0}", answer);
        filePathUrl = JsonText(json::parse(answer), "voiceUrl");
    });
    Service().RegisterHandler("Recognised", [](Text answer) {
        Debug::LogFormat("识别完成:{0}", answer);
        Service().Call("AudioToolsPlayOnlineAudio", {JsonText(json::parse(answer), "voiceUrl")},
                       LogAfter("播放url完成:"));
    });
    Service().Call("AudioToolsStartRecord", {kRecordUploadAndRecognise, std::string("ext")});
}

void YaYaYunVoiceManager::StopRecordVoice() const {
    Debug::Log("StopRecordVoice");
    Service().Call("AudioToolsStopRecord");
}

}  // namespace hc
