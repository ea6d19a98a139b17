// Reports a newcomer's progress: his steps and choices to the platform server, and the number and duration of steps to
// the statistics service. Neither of them responds.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace hc::LessonStatistics {

using Facts = std::vector<std::pair<std::string, std::string>>;

void SendStep(uint32_t sub_id);

void Count(const std::string& event);
// Counts the event, and stores the current time under the event's name.
void CountAndMark(const std::string& event);
// Counts the event, and stores the current time under the event's name followed by the step's id.
void CountStep(const std::string& event, uint32_t step, const Facts& facts);
// Reports the seconds between two stored times as `event`. Does nothing if one of them is missing.
void ReportTimeBetween(const std::string& from, const std::string& to, const std::string& event);
// Counts the event, and reports with it the seconds that have passed since the time stored as `since`. Does nothing if
// no such time was stored.
void ReportDuration(const std::string& event, const std::string& since, uint32_t step, Facts facts);

}  // namespace hc::LessonStatistics
