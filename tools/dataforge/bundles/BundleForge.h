// Packs a package's files into bundles, as a client loads them: the packages from which it starts, and a bundle for
// each template, image and sound. The same files always give the same bytes, so an unchanged bundle is never downloaded
// again.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>

namespace hc {

// Contents of bundles by their file names, which are relative to the folder "Android".
using Bundles = std::map<std::string, std::string>;

// Makes the packages from which a client starts: "lua", "proto" and "config", and one for each text file that the
// version check reads.
Bundles MakeStartPackages(const std::filesystem::path& package);
// Makes only "lua", "proto" and "config", encrypted with the key of CryptographyHelper::DES. Throws Error if no key is
// set.
Bundles MakeEncryptedPackages(const std::filesystem::path& package);
// Makes a bundle for each asset that isn't in "lua", "proto" or "config", and the manifest and the map of these
// bundles. If a folder contains only clips, there is also one bundle with the whole folder.
Bundles MakeAssetBundles(const std::filesystem::path& package);

// Writes the bundles to `streamingFolder`/Android, except for files that haven't changed.
void WriteBundles(const Bundles& bundles, const std::filesystem::path& streamingFolder);

}  // namespace hc
