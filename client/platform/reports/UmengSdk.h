// Sends events to the analytics service, and measures how long the player took from one event to another.
#pragma once

#include <optional>
#include <string>

#include "base/OrderedMap.h"
#include "base/Singleton.h"

namespace SDKManager {

class UmengSdk : public hc::Singleton<UmengSdk> {
public:
    using Text = std::optional<std::string>;
    static constexpr float kNoTime = -1;

    // --- events
    void count(const std::string& eventId, const Text& label = {}) const;
    void countWithProperty(const std::string& eventId, const Text& jsonStr) const;
    void countEventTime(const std::string& eventId, const std::string& time) const;

    // --- times of events, in seconds of scaled game time
    void setBeginTime(const std::string& eventId, float time = kNoTime);  // default: now
    float getBeginTime(const std::string& eventId) const;
    float getDeltaTime(const std::string& endEventId, const std::string& beginEventId) const;

    // --- the player's steps from the start into the game
    // Counts the event, and stores its time.
    void Reach(const std::string& eventId);
    // Counts the event, and stores its time. If the earlier event was reached, also sends the whole seconds since then,
    // as the event `timeEventId`.
    void Reach(const std::string& eventId, const std::string& earlierEventId, const std::string& timeEventId);

    // --- the service's special events for games
    void signIn(const std::string& accountId) const;
    void signOff() const;
    void pay(double amount, int source, int virtualCurrency) const;
    void use(const std::string& item, int amount, double price) const;
    void buy(const std::string& item, int amount, double price) const;

private:
    hc::OrderedMap<std::string, float> eventsTime;
};

}  // namespace SDKManager
