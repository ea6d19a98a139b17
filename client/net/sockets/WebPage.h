// What a web server is asked and what it answers, apart from how that travels. Ranges are the business of whoever
// carries it.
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
    std::filesystem::path file{};  // in place of a body, for what is large
};

using WebSite = std::function<WebPage(const WebQuery& query)>;

}  // namespace hc
