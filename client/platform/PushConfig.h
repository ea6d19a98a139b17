// The reminders that the phone shows while the game is closed: every day, on a date, or after a delay that the hall
// sets. The loading screen passes them to the notification service, one per frame.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "base/Event.h"
#include "base/OrderedMap.h"
#include "base/Routine.h"
#include "matchcore/config/ConfigBase.h"

namespace hc {

struct PushItem {
    enum Type : uint32_t { kDaily = 1, kDated = 3, kDelayed = 5 };

    uint32_t id = 0;
    uint32_t type = 0;
    std::string date;     // "0" if there is none
    std::string time;     // time of day; for kDelayed, seconds from now
    uint32_t online = 0;  // 1: should also be shown while the game runs, which isn't supported
    std::string content;
};

class PushConfig : public ConfigBase {
public:
    PushConfig();

    Routine SetConfigForPhoneSys();
    int32_t GetPushConfigFrameCount() const { return static_cast<int32_t>(_items.size()) + 1; }
    bool ProcessOver() const { return _processOver; }
    // Schedules a reminder whose time is only known at run time. If the table of reminders hasn't been read yet, the
    // first call only stores the reminder. SetConfigForPhoneSys() schedules it later. After that, SetPushInfo()
    // schedules nothing.
    void SetPushInfo(int32_t id, int32_t type, int32_t online, int32_t date, int32_t time, const std::string& content);

    // Raised for each reminder that the notification service should schedule.
    Event<const PushItem&> onSetPush;

private:
    void Read(std::string_view text);

    OrderedMap<uint32_t, PushItem> _items;      // by id
    OrderedMap<uint32_t, PushItem> _pushInfos;  // by type
    bool _processOver = false;
    // Whether SetConfigForPhoneSys() has scheduled a reminder that SetPushInfo() had stored.
    bool pushSended = false;
};

namespace CommonFunction {
// Calls PushConfig::SetPushInfo(), unless `time` is negative or `content` is empty.
void SetPushInfo(int32_t id, int32_t type, int32_t online, int32_t date, int32_t time, const std::string& content);
}  // namespace CommonFunction

}  // namespace hc
