#include "client/platform/Credentials.h"

namespace hc {

std::string Credentials::Get(const std::string& key) {
    if (!m_known.Contains(key)) m_known.InsertLast(key, keyring ? keyring->Read(key).value_or("") : "");
    return *m_known.Find(key);
}

void Credentials::Set(const std::string& key, std::string_view secret) {
    if (const std::string* const known = m_known.Find(key); known && *known == secret) return;
    m_known.InsertLast(key, std::string(secret));
    if (keyring) keyring->Write(key, std::string(secret));
}

}  // namespace hc
