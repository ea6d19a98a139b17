// Adds an object template, written in XML, to the running client. The client's loaders then find it under `path`, like
// the game's own templates.
#pragma once

#include "base/Files.h"
#include "client/resources/PackagedResources.h"
#include "tests/rig/TestClient.h"

namespace hc {

inline void AddTemplate(const TestClient& client, const std::string& path, const std::string& text) {
    const std::filesystem::path package = client.home() / "templates" / path;
    WriteFile(package / "art" / (path + ".xml"), text);
    PackagedResources::Instance().Add(package);
}

}  // namespace hc
