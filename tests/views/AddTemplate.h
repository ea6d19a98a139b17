// Adds a template to the running client, whose loaders then find it like one of the game's own.
#pragma once

#include "base/Files.h"
#include "client/resources/PackagedResources.h"
#include "tests/rig/TestClient.h"

namespace hc {

inline void AddTemplate(const TestClient& client, const std::string& path, const std::string& text) {
    const std::filesystem::path package = client.home() / "templates" / path;
    WriteFile(package / "art" / (path + ".xml"), text);
    PackagedResources::Instance().Open(package);
}

}  // namespace hc
