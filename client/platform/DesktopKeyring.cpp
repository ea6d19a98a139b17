#include "client/platform/DesktopKeyring.h"

#include <libsecret/secret.h>

#include <memory>

#include "base/Debug.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

using Schema = std::unique_ptr<SecretSchema, decltype(&secret_schema_unref)>;

Schema MakeSchema() {
    return {secret_schema_new("game.halfcourt.Credential", SECRET_SCHEMA_NONE, "folder", SECRET_SCHEMA_ATTRIBUTE_STRING,
                              "key", SECRET_SCHEMA_ATTRIBUTE_STRING, nullptr),
            secret_schema_unref};
}

void Report(GError* error) {
    if (!error) return;
    Debug::LogWarningFormat("The keyring can't be used, so the login lasts for this run: {0}", error->message);
    g_error_free(error);
}

}  // namespace

std::optional<std::string> DesktopKeyring::Read(const std::string& key) {
    GError* error = nullptr;
    const std::unique_ptr<gchar, decltype(&secret_password_free)> secret(
        secret_password_lookup_sync(MakeSchema().get(), nullptr, &error, "folder", Device::Instance().folder().c_str(),
                                    "key", key.c_str(), nullptr),
        secret_password_free);
    Report(error);
    if (!secret) return std::nullopt;
    return secret.get();
}

void DesktopKeyring::Write(const std::string& key, const std::string& secret) {
    GError* error = nullptr;
    secret_password_store_sync(MakeSchema().get(), SECRET_COLLECTION_DEFAULT, "Halfcourt login", secret.c_str(),
                               nullptr, &error, "folder", Device::Instance().folder().c_str(), "key", key.c_str(),
                               nullptr);
    Report(error);
}

}  // namespace hc
