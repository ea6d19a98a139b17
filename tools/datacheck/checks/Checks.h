// Checks of the content, for everything that a match relies on and that the tables' readers don't verify. Each group of
// checks has its own file. The messages are for content authors: they say where the problem is, what it is, and why it
// matters.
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
