#include "client/platform/Credentials.h"

namespace hc {

std::string Credentials::Get(const std::string& key) {
    if (const std::string* const known = m_known.Find(key)) return *known;
    const std::optional<std::string> found = keyring ? keyring->Read(key) : std::nullopt;
    if (found) m_known.InsertOrAssign(key, *found);
    return found.value_or("");
}

void Credentials::Set(const std::string& key, std::string_view secret) {
    if (const std::string* const known = m_known.Find(key); known && *known == secret) return;
    m_known.InsertOrAssign(key, std::string(secret));
    if (keyring) keyring->Write(key, std::string(secret));
}

}  // namespace hc
