#include "client/platform/DesktopKeyring.h"

#include <libsecret/secret.h>

#include <algorithm>
#include <memory>

#include "base/Debug.h"

namespace hc {

namespace {

constexpr std::chrono::seconds kTimeoutAtEnd{20};

using Schema = std::unique_ptr<SecretSchema, decltype(&secret_schema_unref)>;

// Entries are matched without the schema's name: a locked keyring doesn't know that name, and would neither
// find nor unlock them.
Schema MakeSchema() {
    return {secret_schema_new("game.halfcourt.Credential", SECRET_SCHEMA_DONT_MATCH_NAME, "folder",
                              SECRET_SCHEMA_ATTRIBUTE_STRING, "key", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr),
            secret_schema_unref};
}

// Receives the error of one request to the keyring. The destructor logs the error, and sets `hasFailed`.
//
// Requests are never cancelled. If a request is cancelled while the desktop asks the player to unlock the keyring, the
// desktop's whole keyring service can end, and then the request never returns.
struct Failure {
    explicit Failure(std::atomic<bool>& failed) : hasFailed(failed) {}
    ~Failure() {
        if (!error) return;
        Debug::LogWarningFormat("The keyring can't be used, so the login lasts for this run: {0}", error->message);
        hasFailed = true;
        g_clear_error(&error);
    }

    std::atomic<bool>& hasFailed;
    GError* error = nullptr;
};

std::string Find(const std::string& folder, const std::string& key, std::atomic<bool>& hasFailed) {
    Failure failure(hasFailed);
    const std::unique_ptr<gchar, decltype(&secret_password_free)> secret(
        secret_password_lookup_sync(MakeSchema().get(), nullptr, &failure.error, "folder", folder.c_str(), "key",
                                    key.c_str(), nullptr),
        secret_password_free);
    return secret ? secret.get() : "";
}

void Store(const std::string& folder, const std::string& key, const std::string& secret, std::atomic<bool>& hasFailed) {
    Failure failure(hasFailed);
    if (secret.empty()) {  // after a logout, nothing must be left
        secret_password_clear_sync(MakeSchema().get(), nullptr, &failure.error, "folder", folder.c_str(), "key",
                                   key.c_str(), nullptr);
        return;
    }
    secret_password_store_sync(MakeSchema().get(), SECRET_COLLECTION_DEFAULT, "Halfcourt login", secret.c_str(),
                               nullptr, &failure.error, "folder", folder.c_str(), "key", key.c_str(), nullptr);
}

}  // namespace

DesktopKeyring::~DesktopKeyring() {
    m_thread.Stop();
    Step();  // handles requests that arrived after the thread's last step
}

bool DesktopKeyring::WaitUntilStored() {
    std::unique_lock guard(m_lock);
    const auto isStored = [](const auto& entry) { return entry.second.isStored; };
    m_answered.wait_for(guard, kTimeoutAtEnd, [&] { return std::ranges::all_of(m_entries, isStored); });
    return std::ranges::all_of(m_entries, [&](const auto& entry) { return isStored(entry) && entry.second.secret; });
}

std::optional<std::string> DesktopKeyring::Read(const std::string& key) {
    const std::lock_guard guard(m_lock);
    const auto [entry, isNew] = m_entries.try_emplace(key);
    if (isNew) Begin();
    return entry->second.secret;
}

void DesktopKeyring::Write(const std::string& key, const std::string& secret) {
    const std::lock_guard guard(m_lock);
    m_entries[key] = {secret, false};
    Begin();
}

void DesktopKeyring::Begin() {
    if (m_thread.isRunning()) {
        m_thread.Wake();
    } else {
        m_thread.Start("keyring", std::chrono::hours(1), [this] { Step(); });
    }
}

void DesktopKeyring::Step() {
    secret_service_disconnect();  // the keyring may have been restarted, and then needs a new connection
    std::unique_lock guard(m_lock);
    for (auto& [key, entry] : m_entries) {
        if (!entry.secret) {
            guard.unlock();
            const std::string found = Find(m_folder, key, m_hasFailed);
            guard.lock();
            if (!entry.secret) entry.secret = found;  // a login may have set it in the meantime
        }
        if (!entry.isStored) {
            const std::string secret = *entry.secret;
            guard.unlock();
            Store(m_folder, key, secret, m_hasFailed);
            guard.lock();
            entry.isStored = entry.secret == secret;
        }
    }
    m_answered.notify_all();
}

}  // namespace hc
