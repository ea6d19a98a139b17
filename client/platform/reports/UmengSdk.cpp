/*
 * Passes events to the phone's "Analytics" service, and remembers when events happened, in one map
 * keyed by event id. The counting methods lead into each other: countEventTime() wraps a time as
 * JSON for countWithProperty(), which falls back to count() if there are no properties. Reach()
 * joins counting and timing, so a measured step needs an earlier call that stored the first
 * event's time.
 */
#include "client/platform/reports/UmengSdk.h"

#include "base/Debug.h"
#include "client/common/PhoneServices.h"
#include "client/platform/JsonText.h"
#include "stage/objects/World.h"

namespace SDKManager {

using namespace hc;

namespace {

void Call(std::string_view function, const std::vector<PhoneValue>& arguments) {
    CallPhoneService("Analytics", function, arguments);
}

}  // namespace

void UmengSdk::count(const std::string& eventId, const Text& label) const {
    if (!label || label->empty()) return Call("count", {eventId});
    Call("count", {eventId, *label});
}

void UmengSdk::countWithProperty(const std::string& eventId, const Text& jsonStr) const {
    if (!jsonStr || jsonStr->empty()) return count(eventId);
    Call("countWithProperty", {eventId, *jsonStr});
}

void UmengSdk::countEventTime(const std::string& eventId, const std::string& time) const {
    countWithProperty(eventId, JsonDump(nlohmann::json{{"deltaTime", time}}));
}

void UmengSdk::setBeginTime(const std::string& eventId, float time) {
    // kNoTime is the default argument and stands for "now" here, so -1 itself can't be stored.
    // Storing an event again replaces its time, and later differences count from the newest one.
    if (time == kNoTime) time = static_cast<float>(World::Instance().time().now);
    eventsTime.InsertOrAssign(eventId, time);
    Debug::LogFormat("eventId is {0} time is {1}", eventId, time);
}

float UmengSdk::getBeginTime(const std::string& eventId) const {
    const float* const time = eventsTime.Find(eventId);
    return time ? *time : kNoTime;
}

float UmengSdk::getDeltaTime(const std::string& endEventId, const std::string& beginEventId) const {
    const float* const end = eventsTime.Find(endEventId);
    const float* const begin = eventsTime.Find(beginEventId);
    // Begin 12.5 and end 20 give 7.5. If either event has no time, or the end lies before the
    // beginning, the result is kNoTime.
    return end && begin && *end >= *begin ? *end - *begin : kNoTime;
}

void UmengSdk::Reach(const std::string& eventId) {
    count(eventId);
    setBeginTime(eventId);
}

void UmengSdk::Reach(const std::string& eventId, const std::string& earlierEventId, const std::string& timeEventId) {
    // Must come first, because getDeltaTime() reads the time that this call stores.
    Reach(eventId);
    const float seconds = getDeltaTime(eventId, earlierEventId);
    // A difference of 0 is a real result and is sent. Only kNoTime, which is -1, is held back.
    if (seconds > kNoTime) countEventTime(timeEventId, Format("{0:f0}", seconds));
}

void UmengSdk::signIn(const std::string& accountId) const {
    Call("signIn", {accountId});
}

void UmengSdk::signOff() const {
    Call("signOff", {});
}

void UmengSdk::pay(double amount, int source, int virtualCurrency) const {
    Call("pay", {amount, source, virtualCurrency});
}

void UmengSdk::use(const std::string& item, int amount, double price) const {
    Call("use", {item, amount, price});
}

void UmengSdk::buy(const std::string& item, int amount, double price) const {
    Call("buy", {item, amount, price});
}

}  // namespace SDKManager
