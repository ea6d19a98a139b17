// Makes of a package's single files what a client loads as bundles: the packages that it starts from, a bundle for each
// template, picture and sound, and updates from one version of all that to the next. The same files always give the
// same bytes, so what hasn't changed is never downloaded again.
#pragma once

#include <cstdint>
#include <filesystem>
#include <map>
#include <string>

namespace hc {

// Files by their names below the folder "Android".
using Bundles = std::map<std::string, std::string>;

// "lua", "proto" and "config", and the texts that the version check reads before them.
Bundles MakeStartPackages(const std::filesystem::path& package);
// Those three alone, under the key of CryptographyHelper::DES. Throws Error when there is none.
Bundles MakeEncryptedPackages(const std::filesystem::path& package);
// With their manifest and their map. A folder of nothing but clips is also one bundle as a whole.
Bundles MakeAssetBundles(const std::filesystem::path& package);

// Into `streamingFolder`/Android; a file that is there already, unchanged, is left alone.
void WriteBundles(const Bundles& bundles, const std::filesystem::path& streamingFolder);

// What is new or changed, always with the map of all assets, and a list of what is gone.
std::string MakeUpdateArchive(const Bundles& before, const Bundles& after);
// Puts it into `updates` as VERSION/Android.zip, and into the list there ("list.json"), in the order of versions. The
// list's "Url" of each entry is left for the server that will hand it out.
void PublishUpdate(const std::string& archive, int32_t resVersion, const std::filesystem::path& updates);

}  // namespace hc
