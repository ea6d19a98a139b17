/*
 * Keeps the player's social lists in step with the platform's responses and tells listeners,
 * including Lua functions, which list to read again. A successful response first updates the gift
 * counters, then goes to ApplyToLists(), which replaces a whole list, settles claimed gifts, or
 * passes a change about one player to ApplyToOne(). Notifications are queued for the next frame,
 * so listeners run after the response has been applied in full. They carry only the list's type;
 * the content is fetched with GetList().
 */
#include "client/account/FriendData.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "base/Format.h"
#include "client/common/Scheduler.h"
#include "client/common/Texts.h"
#include "client/script/LuaTool.h"
#include "client/ui/Popups.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/ids/ErrorID.h"

namespace hc {

namespace {

using enum msg::FriendOperationType;

// Compares account ids only, so an entry is found even if its name or online state has changed
// since. If there is no match, the list stays as it is.
void Remove(FriendData::Friends& list, const msg::FriendInfo& other) {
    std::erase_if(list, [&](const msg::FriendInfo& each) { return each.acc_id == other.acc_id; });
}

template <class T>
void ShowTip(std::string_view key, const T& value) {
    CommonFunction::ShowTip(Format(CommonFunction::GetConstString(key), value));
}

// Tips on the screen show this filtered name, while the log lines use the name as received.
std::string MaskedNameOf(const msg::FriendInfo& other) {
    return CommonFunction::FilterDirtyWordFilter(other.name, false);
}

}  // namespace

void FriendData::Init() {
    // Listeners aren't notified of this reset.
    friend_list = apply_list = black_list = gift_list = {};
    present_times = get_gift_times = 0;
    maxFriendsApply = ConfigManager::GetConfig<CommonConfig>()->GetUInt("gFriendsApplyMax");
}

void FriendData::OnFriendOperationResp(const msg::FriendOperationResp& resp) {
    // A failed operation changes neither counters nor lists; the player only sees the error
    // message.
    if (resp.result != 0) {
        Debug::LogFormat("好友操作 Type:{0} Error:{1} ", resp.type, resp.result);
        CommonFunction::ShowErrorMsg(static_cast<msg::ErrorID>(resp.result));
        return;
    }
    get_gift_times = resp.get_gift_times;
    present_times = resp.present_times;
    ApplyToLists(resp);
}

void FriendData::ApplyToLists(const msg::FriendOperationResp& resp) {
    switch (resp.type) {
        case FOT_QUERY:
            return TellNextFrame(&FriendData::ListQueryChanged);
        case FOT_QUERY_BLACK:
            black_list = resp.friend_;
            Debug::LogFormat("获取到{0}位黑名单信息！", black_list.size());
            return TellNextFrame(&FriendData::ListQueryBlackChanged);
        case FOT_QUERY_APPLY:
            apply_list = resp.friend_;
            Debug::LogFormat("获取到{0}位好友申请信息！", apply_list.size());
            for (const msg::FriendInfo& applicant : apply_list) Debug::LogFormat("好友申请信息{0}", applicant.name);
            return TellNextFrame(&FriendData::ListQueryApplyChanged);
        case FOT_QUERY_GIFT:
            gift_list = resp.friend_;
            Debug::LogFormat("获取到{0}位礼物信息！", gift_list.size());
            return TellNextFrame(&FriendData::ListQueryGiftChanged);
        case FOT_GETAWARDS:
            return OnGiftsClaimed(resp.friend_);
        default:
            // FOT_PRESEND has two meanings, told apart by `op_friend`: with it, that player has
            // sent a gift; without it, the player's own gift was accepted for sending.
            if (resp.op_friend) return ApplyToOne(resp.type, *resp.op_friend);
            // The response to a gift that the player has sent.
            if (resp.type == FOT_PRESEND) TellNextFrame(&FriendData::ListQueryChanged);
    }
}

void FriendData::ApplyToOne(Type type, const msg::FriendInfo& other) {
    const auto tell = [&](News news, std::string_view line) {
        TellNextFrame(news);
        Debug::LogFormat(line, other.name);
    };
    // The three outcomes of an application share this step: the applicant leaves the list, and
    // only the log line differs.
    const auto settleApplication = [&](std::string_view line) {
        Remove(apply_list, other);
        tell(&FriendData::ListQueryApplyChanged, line);
    };
    switch (type) {
        case FOT_PRESEND:
            gift_list.push_back(other);
            return tell(&FriendData::ListQueryGiftChanged, "{0}送的礼物已收到！");
        case FOT_ADD:
            TellNextFrame(&FriendData::ListQueryChanged);
            return tell(&FriendData::ListQueryApplyChanged, "{0}已加入好友列表！");
        case FOT_DIRECT_ADD:
            return tell(&FriendData::ListQueryChanged, "{0}已加入好友列表！");
        case FOT_DEL_FRIEND:
            return tell(&FriendData::ListQueryChanged, "{0}已从好友列表中移除！");
        case FOT_BLACK:
            // Removing the old entry first keeps a player from being listed twice. Blocking also
            // discards an application from the same player.
            Remove(black_list, other);
            black_list.push_back(other);
            Remove(apply_list, other);
            tell(&FriendData::ListQueryBlackChanged, "{0}已被加入黑名单！");
            return ShowTip("STR_FRIENDS_TIPS_BLACK_ADD", MaskedNameOf(other));
        case FOT_DEL_BLACK:
            Remove(black_list, other);
            tell(&FriendData::ListQueryBlackChanged, "{0}已从黑名单中移除！");
            return ShowTip("STR_FRIENDS_TIPS_BLACK_DEL", MaskedNameOf(other));
        case FOT_APPLY:
            Remove(apply_list, other);
            // The oldest application makes room for the new one. With a limit of 3 and A, B, C in
            // the list, D leaves B, C, D. If B applies again instead, the old entry is already
            // gone, so nobody is dropped and the result is A, C, B. The check for an empty list
            // protects erase() when the limit is 0.
            if (!apply_list.empty() && apply_list.size() >= maxFriendsApply) apply_list.erase(apply_list.begin());
            apply_list.push_back(other);
            return tell(&FriendData::ListQueryApplyChanged, "{0}申请加您为好友！");
        case FOT_AGREE_APPLY:
            return settleApplication("你同意{0}已加入好友列表！");
        case FOT_IGNORE_APPLY:
            return settleApplication("已忽略[{0}]好友申请信息！");
        case FOT_APPLY_AGREE:
            return settleApplication("{0}已同意你的好友申请！");
        default:
            return;
    }
}

void FriendData::OnGiftsClaimed(const Friends& senders) {
    for (const msg::FriendInfo& sender : senders) {
        // Takes out one gift for each entry in `senders`, not all gifts of that sender as Remove()
        // would, because the list can hold several from one player. With A, A, B in the list and
        // one A claimed, A, B remain.
        const auto gift = std::ranges::find(gift_list, sender.acc_id, &msg::FriendInfo::acc_id);
        if (gift != gift_list.end()) gift_list.erase(gift);
    }
    TellNextFrame(&FriendData::ListQueryGiftChanged);
    Debug::Log("你已查收领取礼物！");
    // The amount is the gold per gift times the number of senders, so 100 gold and 3 senders show
    // 300. It is widened to 64 bits before multiplying, so it can't wrap at 32 bits.
    ShowTip("GET_FRIEND_GOLD",
            uint64_t{ConfigManager::GetConfig<CommonConfig>()->GetUInt("gFriendGold")} * senders.size());
}

void FriendData::TellNextFrame(News news) {
    // The task holds no pointer to this object. It looks the singleton up when it runs, and does
    // nothing if there is none by then.
    Scheduler::Instance().AddFrame(1, false, {.run = [news] {
                                       if (const FriendData* friends = Existing()) (friends->*news)();
                                   }});
}

void FriendData::ListChanged(Type t) const {
    if (onListChanged.empty()) return;
    onListChanged(t);
    Debug::LogFormat("ListChanged:{0}", t);
}

FriendData::OnListChanged FriendData::FriendListChangedDelegate(LuaFunction function) {
    // The callback owns the Lua function, so it stays available for as long as the callback
    // exists. Lua receives the type as a plain number.
    return [function = std::move(function)](Type type) { function.Call(static_cast<int32_t>(type)); };
}

FriendData::Friends* FriendData::ListOf(Type type) {
    if (type == FOT_QUERY) return &friend_list;
    if (type == FOT_QUERY_BLACK) return &black_list;
    if (type == FOT_QUERY_APPLY) return &apply_list;
    return type == FOT_QUERY_GIFT ? &gift_list : nullptr;
}

LuaTable FriendData::GetList(Type type) {
    constexpr uint32_t kOffline = 5;
    if (type == FOT_QUERY) {
        // Sorts the list: friends who are online come first, and within each group the closest (`shinwakan`).
        std::ranges::stable_sort(friend_list, {}, [](const msg::FriendInfo& each) {
            // Smaller tuples come first, and false sorts before true, so online friends lead.
            // Negating the closeness puts larger values first: online 10, offline 90, online 50
            // become online 50, online 10, offline 90. The account id settles ties, so the order
            // doesn't depend on how the list was arranged before.
            return std::tuple(each.online == kOffline, -int64_t{each.shinwakan}, std::string_view(each.acc_id));
        });
    }
    // The other lists are returned in their stored order, with the newest applicant, blocked
    // player or gift last.
    const Friends* list = ListOf(type);
    return list ? LuaTool::toLuaTable(*list) : LuaTable();
}

int32_t FriendData::GetListCount(Type type) {
    const Friends* list = ListOf(type);
    return list ? static_cast<int32_t>(list->size()) : 0;
}

bool FriendData::IsFriend(const std::string& acc_id) const {
    return FindBy(friend_list, &msg::FriendInfo::acc_id, acc_id);
}

}  // namespace hc
