// The platform's request handlers, with a file for each topic. For a new topic, declare its function here, and call it
// in StandIns.cpp. Matches and Rooms are classes, because they keep data between requests.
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
// Lets a new player choose his captain and name next, as if he had completed the tutorial and its guides.
void SkipTutorial(RequestContext& context);
// Gives a new player a name and a squad, as if he had completed the introduction.
void SkipIntroduction(RequestContext& context);

// --- Roles.cpp: squad, level, quality
void AddRoleAnswers(Platform& platform);
// Computes the attributes of all roles again, since the tables may have changed since the player was last online.
void RecomputeAttributes(RequestContext& context);
// Sets the squad. Its first role is the captain.
void SetSquad(Account& account, const std::vector<uint32_t>& roles);

// --- Shop.cpp: clothes, lottery
void AddShopAnswers(Platform& platform);
// Picks the awards of a pack at random. The caller must then give them to the player.
Account::Awards OpenPack(RequestContext& context, uint32_t packId);

// --- Earnings.cpp: receipts, adverts
void AddEarningAnswers(Platform& platform);
// Makes the adverts that the player watched on earlier days available again. Returns whether there were any.
bool ReopenAdverts(RequestContext& context);

// --- Awards.cpp: awards for stars, levels and ranks
void AddAwardAnswers(Platform& platform);

// --- Career.cpp
// Adds records for the chapters and sections that the player has reached.
void OpenCareer(RequestContext& context);
void StartSection(RequestContext& context, Matches& matches, const msg::CareerMatchReq& request);

// --- Practice.cpp
void StartDrill(RequestContext& context, Matches& matches, const msg::PractiseMatchReq& request);
// Saves the result of a practice match that the client has started by itself.
void SettleOwnPractice(RequestContext& context, const msg::ExitGameReq& report, msg::ExitGameResp& answer);

// --- Appointments.cpp
void AddAppointmentAnswers(Platform& platform);
// Finds a player by his id or, without one, by his name. Throws a Refusal if he is unknown or offline.
PlayerId FindOnlinePlayer(Platform& platform, const std::optional<msg::UserInfo>& user);

// --- Friends.cpp: the search for a player
void AddFriendAnswers(Platform& platform);

// --- Commands.cpp: commands of game masters
void AddCommandAnswers(Platform& platform);

// --- Ranked.cpp
void AddRankedAnswers(Platform& platform);
// Moves a player to the current season, if it has begun since he was last online.
void MoveToCurrentSeason(RequestContext& context);
void SettleRanked(RequestContext& context, const Outcome& outcome, msg::ExitGameResp& answer);

}  // namespace hc::standin
