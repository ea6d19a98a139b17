// The platform's short notices. While the player is in the hall, each notice scrolls once across a bar at the top, and
// is then added to the world chat. Notices that arrive at any other time are dropped.
#pragma once

#include <deque>
#include <string>

#include "base/Event.h"
#include "base/Singleton.h"

namespace hc {

class UIAnnoucement;

class AnnouncementManager : public Singleton<AnnouncementManager> {
public:
    static constexpr size_t capacity = 50;

    // Starts to listen for the platform's notices.
    AnnouncementManager();

    bool isShow = false;
    Event<> onStateChange;

    // Adds a notice. "{1001}" in it stands for the name of those goods. Throws FormatError if braces contain no number.
    void AnnouncementHandler(const std::string& content);
    // Scrolls the next notice, unless one is scrolling.
    void AnmtMsgHander();
    void OnScrolled();
    // Includes the notice that is scrolling.
    size_t GetCount() const { return announcementQueue.size(); }

private:
    static void AddAnmtToChat(std::string text);

    std::deque<std::string> announcementQueue;
    Subscription m_states;
    Subscription m_notices;
};

}  // namespace hc
