// What nobody must be able to guess, and how a credential is kept.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::standin::Secrets {

// For enciphering bodies; never 0.
uint32_t Key();
// A session or a salt: 32 hexadecimal digits.
std::string Token();
// Slow on purpose, by the number of rounds.
std::string Hash(std::string_view credential, std::string_view salt, int rounds);
// Takes as long wherever the two differ.
bool AreEqual(std::string_view one, std::string_view other);

}  // namespace hc::standin::Secrets
