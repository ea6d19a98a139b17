/*
 * Puts mail and chat from the platform into the account. Mail then raises a red dot. A chat line
 * from a channel with its own field replaces the line in that field and fires the channel's event,
 * so only the latest one stays. Lines from the remaining channels collect in WorldChatList.
 */
#include "base/Clock.h"
#include "client/account/MainPlayer.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/TellScreens.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Chat.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Mail.h"

namespace hc::Handlers {

// On an error, the earlier list stays and no red dot appears.
void Take(const msg::MailInfoNotify& message) {
    if (message.result != 0) {
        return Debug::LogErrorFormat("MailInfoNotify returns error: {0}", static_cast<msg::ErrorID>(message.result));
    }
    MainPlayer::Instance().MailList = Hold(message.mail_list);
    TellScreens::RedDot("Mail");
}

// A mail that arrives before the list of all mails is ignored, because the list contains it.
void Take(const msg::NewMailNotify& message) {
    MainPlayer& account = MainPlayer::Instance();
    if (!account.MailList || !message.mail) return;
    account.AddNewMail(*message.mail);
    TellScreens::RedDot("Mail");
}

void Take(const msg::ChatBroadcast& message) {
    using enum msg::ChatChannelType;
    constexpr size_t kMostWorldLines = 100;
    if (!message.info || message.info->content.empty()) return;
    // The message is const, so a copy takes the client's time in hundredths of a second: 12345 ms
    // becomes 1234. The cast keeps the low 32 bits.
    msg::ChatBroadcast line = message;
    line.time = static_cast<uint32_t>(Clock::Milliseconds() / 10);

    MainPlayer& account = MainPlayer::Instance();
    // Stores before it fires, so a listener that reads the account finds the new line.
    const auto keep = [&line](SharedRecord<msg::ChatBroadcast>& last, const Event<>& news) {
        last = Hold(line);
        news();
    };
    switch (static_cast<msg::ChatChannelType>(line.type)) {
        case CCT_LEAGUE:
            return keep(account.LeagueChatMessage, account.OnLeagueChatMessage);
        case CCT_TEAM:
            return keep(account.TeamChatMessage, account.OnTeamChatMessage);
        case CCT_ROOM:
            return keep(account.RoomChatMessage, account.OnRoomChatMessage);
        case CCT_PRIVATE:
            return keep(account.FriendChatMessage, account.onFriendChatMessage);
        case CCT_CORPS:
            return keep(account.CorpsChatMessage, account.OnCorpsChatMessage);
        default:
            account.WorldChatList.push_back(line);
            // With 100 lines stored, the next one pushes out the oldest.
            if (account.WorldChatList.size() > kMostWorldLines)
                account.WorldChatList.erase(account.WorldChatList.begin());
            account.onNewChatMessage();
    }
}

// Appends to the lines already there, without setting a time or firing an event.
void Take(const msg::ChatLatestInfoResp& message) {
    constexpr auto kWorld = static_cast<uint32_t>(msg::ChatChannelType::CCT_WORLD);
    for (const msg::ChatContent& line : message.info) {
        MainPlayer::Instance().WorldChatList.push_back({.type = kWorld, .info = line});
    }
}

}  // namespace hc::Handlers
