// Makes the game's shot flights: for every sector of the court, and for jump shots and layups, some that drop in
// clean, some that bounce, bank or roll in, and misses whose rebounds rise low, middling and high and come down in
// different places. Balls are thrown at the hoop with slightly different aims until each kind has been seen often
// enough. Nothing here depends on the machine: the files are the same everywhere.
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

// The texts of the files, as the shot-flight table reads them.
std::string FlightSetText();
std::string SectorText(const SectorFlights& flights);

// Writes "shootsolutionset" and "shoot_0" to "shoot_35" into a folder.
void WriteFlights(const std::filesystem::path& folder);

}  // namespace hc
