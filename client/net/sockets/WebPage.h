// A web request and its response, independent of how they are transported. Ranges are handled by the transport.
#pragma once

#include <filesystem>
#include <functional>
#include <map>
#include <string>

namespace hc {

struct WebQuery {
    std::string host;  // as the client named it, without the port
    std::string path;
    std::map<std::string, std::string> parameters{};
};

struct WebPage {
    int status = 200;
    std::string body{};
    std::filesystem::path file{};  // sent instead of `body`, for large content
};

using WebSite = std::function<WebPage(const WebQuery& query)>;

}  // namespace hc
