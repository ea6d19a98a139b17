#include "client/platform/DesktopKeyring.h"

#include <libsecret/secret.h>

#include <algorithm>
#include <functional>
#include <memory>
#include <utility>

#include "base/Debug.h"

namespace hc {

namespace {

constexpr std::chrono::seconds kPatienceAtEnd{20};

using Schema = std::unique_ptr<SecretSchema, decltype(&secret_schema_unref)>;

Schema MakeSchema() {
    return {secret_schema_new("game.halfcourt.Credential", SECRET_SCHEMA_NONE, "folder", SECRET_SCHEMA_ATTRIBUTE_STRING,
                              "key", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr),
            secret_schema_unref};
}

// One question to the keyring. Breaking it off also takes its dialog away.
class Question {
public:
    explicit Question(std::stop_token stop) : m_stop(std::move(stop), [this] { g_cancellable_cancel(cancel.get()); }) {}
    ~Question() {
        if (error && !g_cancellable_is_cancelled(cancel.get()))
            Debug::LogWarningFormat("The keyring can't be used, so the login lasts for this run: {0}", error->message);
        g_clear_error(&error);
    }

    const std::unique_ptr<GCancellable, decltype(&g_object_unref)> cancel{g_cancellable_new(), g_object_unref};
    GError* error = nullptr;

private:
    const std::stop_callback<std::function<void()>> m_stop;
};

std::string Find(const std::string& folder, const std::string& key, const std::stop_token& stop) {
    Question question(stop);
    const std::unique_ptr<gchar, decltype(&secret_password_free)> secret(
        secret_password_lookup_sync(MakeSchema().get(), question.cancel.get(), &question.error, "folder",
                                    folder.c_str(), "key", key.c_str(), nullptr),
        secret_password_free);
    return secret ? secret.get() : "";
}

void Store(const std::string& folder, const std::string& key, const std::string& secret, const std::stop_token& stop) {
    Question question(stop);
    secret_password_store_sync(MakeSchema().get(), SECRET_COLLECTION_DEFAULT, "Halfcourt login", secret.c_str(),
                               question.cancel.get(), &question.error, "folder", folder.c_str(), "key", key.c_str(),
                               nullptr);
}

}  // namespace

DesktopKeyring::~DesktopKeyring() {
    StepThread patience;
    patience.Start("the keyring's end", kPatienceAtEnd, [this, isOver = isAllKept()]() mutable {
        if (std::exchange(isOver, true)) m_stop.request_stop();
    });
    m_thread.Stop();
    Step();  // for what came since the last one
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
    std::unique_lock guard(m_lock);
    for (auto& [key, entry] : m_entries) {
        if (!entry.secret) {
            guard.unlock();
            const std::string found = Find(m_folder, key, m_stop.get_token());
            guard.lock();
            if (!entry.secret) entry.secret = found;  // he may have logged in meanwhile
        }
        if (!entry.isKept) {
            const std::string secret = *entry.secret;
            guard.unlock();
            Store(m_folder, key, secret, m_stop.get_token());
            guard.lock();
            entry.isKept = entry.secret == secret;
        }
    }
}

bool DesktopKeyring::isAllKept() {
    const std::lock_guard guard(m_lock);
    return std::ranges::all_of(m_entries, [](const auto& entry) { return entry.second.isKept; });
}

}  // namespace hc
