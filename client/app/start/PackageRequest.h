// Loads a package by its name for the first scenes: the downloaded copy if there is one, otherwise the program's own.
// These packages contain only texts. Their files may be in any folder.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Routine.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

struct PackageRequest {
    explicit PackageRequest(std::string_view packageName);

    // Loads the package into `bundle`. If that fails, `bundle` stays empty, and the reason is logged. If a downloaded
    // copy can't even be read, also deletes all downloads.
    Routine Send();
    // Like Send(), but also decrypts the package.
    Routine SendAndDecrypt();
    // Call this if the package is damaged. If it is a downloaded copy, deletes all downloads, since otherwise every
    // later start would fail, too.
    void DropIfDownloaded() const;
    // Makes the next Send() load the program's own copy. Returns false if the last one has already done so.
    bool UseProgramsCopy();

    std::string name;
    std::string address;
    std::unique_ptr<AssetBundle> bundle;
};

}  // namespace hc
