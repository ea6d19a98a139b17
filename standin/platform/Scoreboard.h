// The data for the result screen, made from a client's report: the score, a row for each player, and who was the best.
#pragma once

#include "schema/msg/MatchData.h"
#include "schema/msg/MatchResults.h"
#include "standin/wire/Line.h"

namespace hc::standin {

void FillScoreboard(msg::ExitGameResp& board, const msg::MatchDetailData& match, const msg::ExitGameReq& report);
// Returns whether the best player belongs to this account.
bool IsBest(const msg::ExitGameResp& board, PlayerId player);

}  // namespace hc::standin
