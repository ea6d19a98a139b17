// Random values that nobody can guess, and the hashing of credentials.
#pragma once

#include <cstdint>
#include <string>
#include <string_view>

namespace hc::standin::Secrets {

// Returns a key for obfuscating messages; never 0.
uint32_t Key();
// Returns a random text of 32 hexadecimal digits, for use as a session token or as a salt.
std::string Token();
// Returns the salted hash of a credential. It is slow on purpose, in proportion to `rounds`.
std::string Hash(std::string_view credential, std::string_view salt, int rounds);
// Compares two secrets. The time doesn't depend on where they differ.
bool AreEqual(std::string_view one, std::string_view other);

}  // namespace hc::standin::Secrets
