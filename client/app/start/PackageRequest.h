// Loads a package by its name for the first scenes: the downloaded copy if there is one, otherwise the program's own.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Routine.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

struct PackageRequest {
    explicit PackageRequest(std::string_view packageName);

    // Loads the package into `bundle`. If that fails, `bundle` stays empty, and the reason is logged.
    Routine Send();
    // Like Send(), but also decrypts the package.
    Routine SendForEncrypted();
    // Deletes all downloads if this package was downloaded, since a damaged download would stop every later start.
    // Returns whether this package's file is gone.
    bool DropIfDownloaded() const;

    std::string name;
    std::string address;
    std::unique_ptr<AssetBundle> bundle;
};

}  // namespace hc
