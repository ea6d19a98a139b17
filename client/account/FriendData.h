// Four lists of other players: friends, applicants, blocked players, and senders of gifts. OnFriendOperationResp()
// applies the platform's responses to the last three, but no message handler calls it yet. So in the game, all four
// lists are always empty. Listeners are notified one frame after a change.
#pragma once

#include <cstdint>
#include <functional>
#include <string>
#include <vector>

#include "base/Event.h"
#include "base/Singleton.h"
#include "client/script/LuaValue.h"
#include "schema/Namespaces.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Friends.h"

namespace hc {

class FriendData : public Singleton<FriendData> {
public:
    // A list is identified by the operation that requests it.
    using Type = msg::FriendOperationType;
    using Friends = std::vector<msg::FriendInfo>;
    using OnListChanged = std::function<void(Type)>;

    void Init();
    void OnFriendOperationResp(const msg::FriendOperationResp& resp);

    Subscription RegisterOnListChanged(OnListChanged callback) { return onListChanged.Add(std::move(callback)); }
    static void UnRegisterOnListChanged(Subscription& callback) { callback.Remove(); }
    static OnListChanged FriendListChangedDelegate(LuaFunction function);
    void ListChanged(Type t) const;
    void ListQueryChanged() const { ListChanged(Type::FOT_QUERY); }
    void ListQueryApplyChanged() const { ListChanged(Type::FOT_QUERY_APPLY); }
    void ListQueryGiftChanged() const { ListChanged(Type::FOT_QUERY_GIFT); }
    void ListQueryBlackChanged() const { ListChanged(Type::FOT_QUERY_BLACK); }

    // GetList() returns friends in the order in which they are shown. If `type` has no list, GetList() returns an empty
    // LuaTable, and GetListCount() returns 0.
    LuaTable GetList(Type type);
    int32_t GetListCount(Type type);
    bool IsFriend(const std::string& acc_id) const;

    Friends friend_list, apply_list, black_list, gift_list;
    uint32_t present_times = 0, get_gift_times = 0;  // gifts that the player has sent and accepted today
    uint32_t maxFriendsApply = 0;

private:
    using News = void (FriendData::*)() const;

    Friends* ListOf(Type type);
    void ApplyToLists(const msg::FriendOperationResp& resp);
    void ApplyToOne(Type type, const msg::FriendInfo& other);
    void OnGiftsClaimed(const Friends& senders);
    static void TellNextFrame(News news);

    Event<Type> onListChanged;
};

}  // namespace hc
