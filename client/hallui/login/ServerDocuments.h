// The two JSON documents that the web server hands out before a login: which server areas there are, and whether they
// take players now. Both readers throw for a text that isn't what it should be.
#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

namespace hc {

struct AreaInfo;
struct BigAreaInfo;

using Regions = std::vector<std::shared_ptr<BigAreaInfo>>;

// At least one region.
Regions ReadServerList(const std::string& document);
// The area that the account chose last, else the last that is marked as the default, else the first. None without any.
std::shared_ptr<AreaInfo> FirstOffer(const Regions& regions, int rememberedId);

struct ServerState {
    bool showsNotice = false;  // without being asked for
    bool isOpen = true;
    std::string closedText;
    std::string notice;

    // The notice is the address of the page that has it.
    bool hasNoticePage() const;
};

// None for a document without members.
std::optional<ServerState> ReadServerState(const std::string& document);

}  // namespace hc
