// What the lessons tell others of a newcomer's way: the platform hears of each step that he passes, and the statistics
// service counts steps and how long they took. Nothing comes back from either.
#pragma once

#include <cstdint>
#include <string>
#include <utility>
#include <vector>

namespace hc::LessonStatistics {

using Facts = std::vector<std::pair<std::string, std::string>>;

void SendStep(uint32_t sub_id);

void Count(const std::string& event);
// These two also note the time: under the event's name, and under that with the step's number after it.
void CountAndMark(const std::string& event);
void CountStep(const std::string& event, uint32_t step, const Facts& facts);
// Both count nothing unless the times were noted.
void CountTimeBetween(const std::string& from, const std::string& to, const std::string& event);
void CountDuration(const std::string& event, const std::string& since, uint32_t step, Facts facts);

}  // namespace hc::LessonStatistics
