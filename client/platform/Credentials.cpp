/*
 * Answers from a cache in memory and asks the keyring only for an unknown key, so a new secret can
 * be read at once, even if the keyring stores nothing.
 */
#include "client/platform/Credentials.h"

namespace hc {

std::string Credentials::Get(const std::string& key) {
    if (const std::string* const known = m_cache.Find(key)) return *known;
    const std::optional<std::string> found = keyring ? keyring->Read(key) : std::nullopt;
    // A missing answer isn't cached, so the next call asks again.
    if (found) m_cache.InsertOrAssign(key, *found);
    return found.value_or("");
}

void Credentials::Set(const std::string& key, std::string_view secret) {
    if (const std::string* const known = m_cache.Find(key); known && *known == secret) return;
    m_cache.InsertOrAssign(key, std::string(secret));
    if (keyring) keyring->Write(key, std::string(secret));
}

}  // namespace hc
