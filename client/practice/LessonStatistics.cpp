/*
 * Sends a newcomer's progress along two ways: SendStep() goes to the platform server, everything
 * else to UmengSdk. Durations need two calls: CountAndMark() or CountStep() has a begin time
 * stored under a text key, and ReportDuration() or ReportTimeBetween() later looks it up by the
 * same key.
 */
#include "client/practice/LessonStatistics.h"

#include <nlohmann/json.hpp>

#include "base/Debug.h"
#include "client/net/Links.h"
#include "client/platform/reports/UmengSdk.h"
#include "schema/msg/Newcomer.h"
#include "stage/objects/World.h"

namespace hc::LessonStatistics {

namespace {

constexpr float kUnknown = SDKManager::UmengSdk::kNoTime;

SDKManager::UmengSdk& Service() {
    return SDKManager::UmengSdk::Instance();
}

void CountWith(const std::string& event, const Facts& facts) {
    nlohmann::ordered_json object;
    // A key that occurs twice keeps its first place but gets the last value.
    for (const auto& [key, value] : facts) object[key] = value;
    // Invalid UTF-8 is replaced, because by default dump() would throw on it.
    const std::string text = object.dump(-1, ' ', false, nlohmann::json::error_handler_t::replace);
    Debug::LogFormat("{0} dataStr: {1}", event, text);
    Service().countWithProperty(event, text);
}

}  // namespace

void SendStep(uint32_t sub_id) {
    Debug::LogFormat("sub_id: {0}", sub_id);
    Links::Instance().SendToPlatform(msg::MsgID::FirstFightGuideModuleReqID,
                                     msg::FirstFightGuideModuleReq{.sub_id = sub_id});
}

void Count(const std::string& event) {
    Service().count(event);
}

void CountAndMark(const std::string& event) {
    Count(event);
    Service().setBeginTime(event);
}

void CountStep(const std::string& event, uint32_t step, const Facts& facts) {
    CountWith(event, facts);
    // For the event "step" and step 12, the key is "step12".
    Service().setBeginTime(event + std::to_string(step));
}

void ReportTimeBetween(const std::string& from, const std::string& to, const std::string& event) {
    const float seconds = Service().getDeltaTime(to, from);
    if (seconds != kUnknown) Service().countEventTime(event, Format("{0:f0}", seconds));
}

void ReportDuration(const std::string& event, const std::string& since, uint32_t step, Facts facts) {
    const float begin = Service().getBeginTime(since);
    if (begin == kUnknown) return;
    // Step 12 after 30 seconds gives "12_30".
    facts.emplace_back("deltaTime", Format("{0}_{1:f0}", step, World::Instance().time().now - begin));
    CountWith(event, facts);
}

}  // namespace hc::LessonStatistics
