// Reads the two JSON documents that the web server provides before a login: the list of server areas, and whether
// players can log in now. Both readers throw for an invalid document. In the list, `DnsAddress` is the login server's
// "host:port". In the other document, `State` is 1 if players can log in, and `Open` is 1 if the notice opens at once.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace hc {

struct AreaInfo;
struct BigAreaInfo;

using Regions = std::vector<std::shared_ptr<BigAreaInfo>>;

// Returns the regions in the document; there is always at least one.
Regions ReadServerList(const std::string& document);
// Returns the area to offer first: the one with `rememberedId`, or else the last one marked as the default, or else the
// first in the list. nullptr if there are no areas.
std::shared_ptr<AreaInfo> PreselectedArea(const Regions& regions, int rememberedId);

struct ServerState {
    bool showsNotice = false;  // the notice opens automatically
    bool isOpen = true;
    std::string closedText;
    std::string notice;

    // Returns whether `notice` is the address of a web page with the text, instead of the text itself.
    bool hasNoticePage() const;
};

// Returns nullopt if the document is an empty JSON object.
std::optional<ServerState> ReadServerState(const std::string& document);

}  // namespace hc
