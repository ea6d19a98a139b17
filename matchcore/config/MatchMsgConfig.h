// The quick messages that a player can send during a match. The match screen offers only those of menu 3. When a
// message is broadcast, the views find it by its id.
#pragma once

#include <functional>
#include <string>
#include <vector>

#include "matchcore/config/ConfigBase.h"

namespace hc {

enum class MatchMsgRecvType : int32_t { self, oppo, all };
HC_ENUM_NAMES(MatchMsgRecvType, self, oppo, all)

class MatchMsg {
public:
    // Texts to show, in the user's language.
    std::string desc() const { return TextOf(descKey); }
    std::string pop_text() const { return TextOf(popTextKey); }

    // Translates a key into the text to show. The client sets it; without it, the key is shown.
    static inline std::function<std::string(const std::string& key)> languageText;

    uint32_t playerId = 0;  // index of the player who sent the message; set by the views
    uint32_t id = 0;
    std::vector<uint32_t> conds;  // values of QuickMessages::Possession for which the message is offered
    uint32_t menu_type = 0;       // menus 1 to 4
    uint32_t cd = 0;
    std::string descKey;
    std::string audio_src;
    std::string popTextKey;
    MatchMsgRecvType recvType = MatchMsgRecvType::self;
    int32_t action_type = 0;

private:
    static std::string TextOf(const std::string& key) { return languageText ? languageText(key) : key; }
};

class MatchMsgConfig : public ConfigBase {
public:
    MatchMsgConfig();

    std::vector<MatchMsg> matchMsgs;

private:
    void Read(std::string_view text);
};

}  // namespace hc
