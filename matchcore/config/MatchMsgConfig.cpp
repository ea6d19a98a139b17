/*
 * Reads the MatchMsg table into matchMsgs in row order, through the callback that the constructor
 * registers. Desc and PopText are stored as keys, and desc() and pop_text() translate them at each
 * call, so the rows don't depend on languageText being set before they are read.
 */
#include "matchcore/config/MatchMsgConfig.h"

#include "matchcore/config/TableReader.h"

namespace hc {

MatchMsgConfig::MatchMsgConfig() {
    RegisterFile("MatchMsg", [this](std::string_view text) { Read(text); });
}

void MatchMsgConfig::Read(std::string_view text) {
    static const TableReader<MatchMsg> kColumns = {
        {"ID", &MatchMsg::id},
        {"Conditions", ValidList(&MatchMsg::conds, '&')},
        {"MenuType", &MatchMsg::menu_type},
        {"CD", &MatchMsg::cd},
        {"Desc", &MatchMsg::descKey},
        {"AudioSrc", &MatchMsg::audio_src},
        {"PopText", &MatchMsg::popTextKey},
        {"RecvType", OrDefault(&MatchMsg::recvType)},
        {"ActionType", &MatchMsg::action_type},
    };
    kColumns.Read(text, [this](MatchMsg& message) { matchMsgs.push_back(std::move(message)); });
}

}  // namespace hc
