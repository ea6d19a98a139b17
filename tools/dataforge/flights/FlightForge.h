// Makes the game's shot flights. Each sector of the court has its own, for jump shots and for layups. Some drop in
// clean, some bounce, bank or roll in, and the rebounds of misses differ in height and direction. Balls are thrown at
// the hoop with slightly different aims until there are enough flights of each kind. The files are the same on every
// machine.
#pragma once

#include <filesystem>
#include <string>
#include <vector>

#include "matchcore/flights/ShootSolution.h"

namespace hc {

struct SectorFlights {
    std::vector<ShootSolution> success;
    std::vector<ShootSolution> fail;
};

SectorFlights ForgeSector(int32_t sector);

// These return the texts of the files that WriteFlights() writes.
std::string FlightSetText();
std::string SectorText(const SectorFlights& flights);

// Writes "shootsolutionset" and "shoot_0" to "shoot_35" into a folder.
void WriteFlights(const std::filesystem::path& folder);

}  // namespace hc
