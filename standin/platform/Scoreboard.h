// What the result screen shows of a match, made from a client's report: the score, a line for each player, and who was
// the best.
#pragma once

#include "schema/msg/MatchData.h"
#include "schema/msg/MatchResults.h"
#include "standin/wire/Line.h"

namespace hc::standin {

void FillScoreboard(msg::ExitGameResp& board, const msg::MatchDetailData& match, const msg::ExitGameReq& report);
// Whether the best player was one of his.
bool IsBest(const msg::ExitGameResp& board, PlayerId player);

}  // namespace hc::standin
