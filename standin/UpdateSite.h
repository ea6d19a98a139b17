// The web server's pages for updates. They serve a folder that `dataforge update` has filled:
//
//     /resourcelist                          the list, as the version check reads it
//     /updates/PLATFORM/VERSION/Android.zip  an archive
//
// Without such a folder, the list has no updates.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "client/net/sockets/WebPage.h"

namespace hc::standin {

inline constexpr const char* kResourceListPath = "/resourcelist";

// Returns the page for a query, or nullopt if the query isn't for one of the update pages. `origin` is the web server's
// address as clients see it: "http://127.0.0.1:8080".
std::optional<WebPage> ServeUpdates(const WebQuery& query, const std::filesystem::path& folder,
                                    const std::string& origin);

}  // namespace hc::standin
