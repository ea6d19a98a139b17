// What play relies on but the readers of the tables don't look at. Each group of checks stands in a file of its own
// and speaks to a content author: where, what, and why it matters.
#pragma once

namespace hc::datacheck {

class Content;

void CheckSettings(Content& content);
void CheckModes(Content& content);
void CheckTuning(Content& content);
void CheckRoles(Content& content);
void CheckSkills(Content& content);
void CheckClips(Content& content);
void CheckFlights(Content& content);
void CheckHall(Content& content);

void CheckEverything(Content& content);

}  // namespace hc::datacheck
