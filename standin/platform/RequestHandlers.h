// What the platform answers, a file for each topic. A new one is a function here and a line in StandIns.cpp. Matches and
// Rooms, which remember things between requests, are classes of their own.
#pragma once

#include "standin/platform/Platform.h"

namespace zarn::proto::msg {
struct CareerMatchReq;
struct ExitGameReq;
struct ExitGameResp;
struct PractiseMatchReq;
}  // namespace zarn::proto::msg

namespace hc::standin {

class Matches;
struct Outcome;

// --- Newcomer.cpp: first role, name, captain, guides
void AddNewcomerAnswers(Platform& platform);
// A name and a squad, as if he had gone through the first match and the welcome.
void SkipIntroduction(RequestContext& context);

// --- Roles.cpp: squad, level, quality
void AddRoleAnswers(Platform& platform);
// Since he was last here, the tables may have got other numbers for his roles.
void FollowTables(RequestContext& context);
// The first of them is the captain.
void SetSquad(Account& account, const std::vector<uint32_t>& roles);

// --- Shop.cpp: clothes, lottery
void AddShopAnswers(Platform& platform);
// Draws what it yields. That is not given yet.
Account::Awards OpenPack(RequestContext& context, uint32_t packId);

// --- Earnings.cpp: receipts, adverts
void AddEarningAnswers(Platform& platform);
// Those that he watched before today can be watched again. Tells whether there were any.
bool ReopenAdverts(RequestContext& context);

// --- Career.cpp
// Chapters and sections that he has come to get their records.
void OpenCareer(RequestContext& context);
void StartSection(RequestContext& context, Matches& matches, const msg::CareerMatchReq& request);

// --- Practice.cpp
void StartDrill(RequestContext& context, Matches& matches, const msg::PractiseMatchReq& request);
// Of a match that the client has made by itself.
void SettleOwnPractice(RequestContext& context, const msg::ExitGameReq& report, msg::ExitGameResp& answer);

// --- Appointments.cpp
void AddAppointmentAnswers(Platform& platform);
// By his id or, without one, by his name. Throws a Refusal unless he is here.
PlayerId FindOnlinePlayer(Platform& platform, const std::optional<msg::UserInfo>& user);

// --- Commands.cpp: of game masters
void AddCommandAnswers(Platform& platform);

// --- Ranked.cpp
void AddRankedAnswers(Platform& platform);
// A season begins for him when he first enters in it.
void BeginSeason(RequestContext& context);
void SettleRanked(RequestContext& context, const Outcome& outcome, msg::ExitGameResp& answer);

}  // namespace hc::standin
