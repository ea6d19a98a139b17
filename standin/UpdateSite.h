// The pages of the web stand-in that hand out updates, from a folder that `dataforge update` has filled:
//
//     /resourcelist                          the list, as the version check reads it
//     /updates/PLATFORM/VERSION/Android.zip  an archive
//
// Without such a folder the list says that there is nothing new.
#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "client/net/sockets/WebPage.h"

namespace hc::standin {

inline constexpr const char* kResourceListPath = "/resourcelist";

// None for a page that is none of these. `origin` is how clients reach this server: "http://127.0.0.1:8080".
std::optional<WebPage> ServeUpdates(const WebQuery& query, const std::filesystem::path& folder,
                                    const std::string& origin);

}  // namespace hc::standin
