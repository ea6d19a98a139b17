// How the first scenes fetch a package by its name: the downloaded copy if there is one, else the program's own.
#pragma once

#include <memory>
#include <string>
#include <string_view>

#include "base/Routine.h"
#include "client/resources/bundles/AssetBundle.h"

namespace hc {

struct PackageRequest {
    explicit PackageRequest(std::string_view packageName);

    // Afterwards the bundle is there, or the log says why not.
    Routine Send();
    Routine SendForEncrypted();
    // A downloaded copy that is no good would stop every start from now on: so all downloads go. True when this
    // copy is gone with them.
    bool DropIfDownloaded() const;

    std::string name;
    std::string address;
    std::unique_ptr<AssetBundle> bundle;
};

}  // namespace hc
