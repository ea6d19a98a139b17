// The platform's short notices. While the player is in the hall, each notice scrolls once across a bar at the top, and
// is then added to the world chat. All other notices are dropped, even those that arrive in the hall while he searches
// for a match or chooses his role.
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

    // Subscribes to the platform's notices.
    AnnouncementManager();

    bool isShow = false;
    Event<> onStateChange;

    // Adds a notice. A placeholder such as "{1001}" is replaced by the name of the goods with that id. Throws
    // FormatError if braces contain no number.
    void AnnouncementHandler(const std::string& content);
    // Scrolls the next notice, unless one is scrolling.
    void AnmtMsgHander();
    void OnScrolled();
    // Returns the number of waiting notices, including the one that is scrolling.
    size_t GetCount() const { return announcementQueue.size(); }

private:
    static void AddAnmtToChat(std::string text);

    std::deque<std::string> announcementQueue;
    Subscription m_states;
    Subscription m_notices;
};

}  // namespace hc
