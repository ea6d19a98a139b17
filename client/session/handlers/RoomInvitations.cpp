#include "client/session/handlers/RoomInvitations.h"

#include <utility>

#include "base/Find.h"
#include "base/ParseNumber.h"
#include "client/account/MainPlayer.h"
#include "client/common/ClientStatus.h"
#include "client/common/GlobalConst.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/halltables/FunctionConditionConfig.h"
#include "client/net/Links.h"
#include "client/session/Prompts.h"
#include "client/session/handlers/AppointMsgHandle.h"
#include "client/session/handlers/TellScreens.h"
#include "client/session/login/PlatNetwork.h"
#include "client/session/match/MatchMsgCenter.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "stage/objects/World.h"
#include "stage/play/Scenes.h"

namespace hc {

namespace {

using CommonFunction::GetConstString;
using enum msg::LeagueType;

// A player who has the result of his match is no longer busy: he will soon be in the hall, and a friend who is already
// there may invite him.
bool IsPlayerBusy() {
    const MatchPhase match = MatchMsgCenter::Instance().phase();
    return (match != MatchPhase::none && match != MatchPhase::answered) ||
           World::Instance().Find("UISelectRole(Clone)");
}

// While the wait spinner is shown, the player may have requested a match. The spinner and the wait screen also hide a
// guide for a moment.
bool MustWait() {
    const ClientStatus& status = ClientStatus::Instance();
    const UIManager* const screens = UIManager::Current();
    const std::string& scene = Scenes::Instance().active();
    const bool isInHall = scene == GlobalConst::SCENE_HALL || scene == GlobalConst::SCENE_MATCH;
    return status.CurrentSceneState == LoadSceneState::Loading || status.isGuideRunning || !isInHall ||
           World::Instance().Find("UISwitchLoading(Clone)") || (screens && screens->IsReconnecting());
}

std::string TextOf(msg::LeagueType league, const std::string& hostName) {
    const std::string pattern = GetConstString("STR_Invitation_Match");
    const std::string host = CommonFunction::FilterDirtyWordFilter(hostName, false);
    const auto coloured = [](std::string_view key) { return Format("[FFAE00]{0}[-]", GetConstString(key)); };
    switch (league) {
        case LT_REGULAR:
            return Format(pattern, coloured("STR_REGULAR_MATCH"), "");
        case LT_QUALIFYING:
            return Format(pattern, coloured("STR_LABBER"), "");
        case LT_CLONEFIGHT:
            return Format(pattern, host, coloured("STR_CLONEFIGHT"));
        case LT_WEEKMATCH:
        case LT_TEMPMATCH:
        case LT_MONTHMATCH:
            return Format(pattern, host, coloured("STR_MATCH"));
        default:
            return Format(pattern, host, coloured("STR_ROOM"));
    }
}

// Returns whether the player has reached the level that unlocks the feature. If not, shows `tip`.
bool HasLevelFor(const std::string& feature, std::string_view tip) {
    const FuncCondition* const row = ConfigManager::GetConfig<FunctionConditionConfig>()->GetFuncCondition(feature);
    const uint32_t least = row && !row->conditionParams.empty() ? ParseOr<uint32_t>(row->conditionParams[0]) : 0;
    if (MainPlayer::Instance().Level() >= least) return true;
    CommonFunction::ShowTip(GetConstString(tip));
    return false;
}

void TellOfRefusal(const msg::JoinRoomResp& resp) {
    using enum msg::ErrorID;
    const auto result = static_cast<msg::ErrorID>(resp.result);
    if (result == INVITE_OUT_DUE) {
        CommonFunction::ShowTip(GetConstString("STR_INVITE_OUT_DUE_CANNOT_JOIN_ROOM"));
    } else if (result == JOIN_ROOM_FAILEDWITHPOSLIMIT) {
        CommonFunction::ShowTip(GetConstString("YOUR_POS_NOT_ALLOW"));
    } else if (result == BAN_JOIN_ROOM) {
        CommonFunction::ShowTip(Format(GetConstString("STR_BAN_JOIN"), (uint64_t{resp.remain_time} + 59) / 60));
    } else {
        CommonFunction::ShowErrorMsg(result);
    }
}

}  // namespace

RoomInvitations::RoomInvitations() {
    m_reentry = PlatNetwork::Instance().onEnteringGame.Add([this] {
        // The player has accepted an invitation, but the connection was lost before the platform's answer arrived. The
        // platform may have given him a seat. The hall looks for it if its scripts have this function.
        const std::optional<std::string> room = std::exchange(m_joining, {});
        if (!room) return;
        const bool isSought =
            CatchAndLog([&] { return FirstOf(CallScript("GameProcessUtil.OnJoinLost", *room)).isTrue(); });
        if (!isSought) CommonFunction::ShowTip(GetConstString("STR_INVITE_OUT_DUE_CANNOT_JOIN_ROOM"));
    });
}

void RoomInvitations::RoomActionHandler(const Pack& pack) {
    Debug::Log("1927 RoomAction Resp --> Handler");
    const auto action = pack.Deserialize<msg::RoomActionResp>();
    Debug::LogFormat("1927 resp.result= {0}", action.result);
    if (action.result != 0) return Debug::LogFormat("Room Action Type:{0} Error:{1} ", action.type, action.result);
    if (action.type == msg::RoomActionType::RAT_NOTIFY_INVITE) {
        if (!action.user_info || IsPlayerBusy() || !Add(action)) return;
        const bool mustWait = MustWait();
        if (m_waiting.done()) m_waiting = Scheduler::Instance().StartRoutine(ShowWhenHeCanSee());
        if (mustWait) return;
    }
    AppointMsgHandle::Instance().appointorQueue.clear();
}

bool RoomInvitations::Add(const msg::RoomActionResp& invitation) {
    const std::string& host = invitation.user_info->acc_id;
    const auto isHers = [&](const msg::RoomActionResp& each) { return each.user_info->acc_id == host; };
    if (msg::RoomActionResp* const earlier = FindIf(m_invitesList, isHers)) {
        *earlier = invitation;
        return true;
    }
    const uint32_t limit = ConfigManager::GetConfig<CommonConfig>()->GetUInt("gPVPLadderMaxInviteTimes");
    if (m_invitesList.size() >= limit) return false;
    m_invitesList.push_back(invitation);
    return true;
}

// Waits until the player is in the hall, and then shows the oldest invitation. If he has just arrived there, waits for
// ten more frames, because the popup would otherwise disappear with the old scene. A match may begin meanwhile, since
// the newcomers' first guide leads to one. Then waits for its end.
Routine RoomInvitations::ShowWhenHeCanSee() {
    constexpr int kQuietFrames = 10;
    const auto isEarly = [] { return MustWait() || IsPlayerBusy(); };
    for (int frame = isEarly() ? 0 : kQuietFrames; frame < kQuietFrames; frame = isEarly() ? 0 : frame + 1)
        co_await NextFrame();
    if (!empty()) PopupNext();
}

void RoomInvitations::Forget() {
    Clear();
    StopJoining();
}

void RoomInvitations::OnMatchAnnounced() {
    if (m_waiting.done()) Clear();
    StopJoining();
}

void RoomInvitations::StopJoining() {
    if (std::exchange(m_joining, {})) CommonFunction::StopWaitUI();
}

// Shows a popup with the oldest invitation. Its click handlers can capture `this`, because the popup is destroyed with
// the screens, before this object.
void RoomInvitations::PopupNext() {
    const msg::RoomActionResp invitation = m_invitesList.front();
    const msg::UserInfo& host = *invitation.user_info;
    CommonFunction::ShowInviteMsg(host.acc_id, host.icon, host.name, TextOf(invitation.league_type, host.name), nullptr,
                                  Prompts::ClickHandlerOf([this, invitation] { Accept(invitation); }),
                                  Prompts::ClickHandlerOf([this] { Clear(); }), GetConstString("STR_ACCEPT"),
                                  GetConstString("STR_REFUSE"));
}

void RoomInvitations::Accept(const msg::RoomActionResp& invitation) {
    Clear();  // the invitations are dropped even if the player's level is too low to accept this one
    const msg::LeagueType league = invitation.league_type;
    if (league == LT_CLONEFIGHT && !HasLevelFor("Clone", "STR_LEVEL_NOT_OK_TO_JOIN_CLONE")) return;
    if (league == LT_QUALIFYING && !HasLevelFor("UIQualifyingNewer", "STR_LEVEL_NOT_OK_TO_JOIN_QUALIFYINGNEWER"))
        return;
    Links::Instance().SendToPlatform(msg::MsgID::JoinRoomReqID,
                                     msg::JoinRoomReq{.acc_id = MainPlayer::Instance().AccountID(),
                                                      .match_type = invitation.match_type,
                                                      .league_type = league,
                                                      .room_id = invitation.room_id,
                                                      .room_acc_id = invitation.user_info->acc_id,
                                                      .match_id = invitation.match_id,
                                                      .invite_source = invitation.invite_source});
    // Blocks input until the answer arrives. Otherwise, the answer could interrupt what the player does by then.
    CommonFunction::ShowWaitUI();
    m_joining = invitation.room_id;
}

void RoomInvitations::JoinRoomHandler(const Pack& pack) {
    Debug::Log("1927  Join Room RoomAction --> Handler");
    const auto resp = pack.Deserialize<msg::JoinRoomResp>();
    Debug::LogFormat("1927 resp.result= {0}", resp.result);
    Clear();
    StopJoining();
    if (resp.result != 0) return TellOfRefusal(resp);
    if (const auto& room = resp.room_info) {
        Debug::LogFormat("1927 roomInfo.id ={0}roomInfo.type={1}roomInfo.master={2}", room->id.value_or(""),
                         resp.league_type, room->master_acc_id);
    }
    TellScreens::Script("GameProcessUtil.JoinGameProcess", pack.BodyBuffer.GetByteBuffer());
}

}  // namespace hc
