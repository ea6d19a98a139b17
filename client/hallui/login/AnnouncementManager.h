// The platform's short notices. While the player is in the hall each scrolls once across a bar at the top, and then
// goes into the world chat; what comes at any other time is dropped.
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

    // From now on it hears the platform.
    AnnouncementManager();

    bool isShow = false;
    Event<> onStateChange;

    // "{1001}" stands for the name of those goods; throws FormatError when braces hold no number.
    void AnnouncementHandler(const std::string& content);
    // Plays the next one, unless one is running.
    void AnmtMsgHander();
    void OnScrolled();
    // With the one that scrolls.
    size_t GetCount() const { return announcementQueue.size(); }

private:
    static void AddAnmtToChat(std::string text);

    std::deque<std::string> announcementQueue;
    Subscription m_states;
    Subscription m_notices;
};

}  // namespace hc
