/*
 * Brings the account up to date with the player's progress: day changes, swept sections, standings
 * and finished tasks. Most handlers here only store the message or pass it to MainPlayer. A
 * finished task may also raise a red dot, and the news about the first box goes straight to a
 * script without touching the account.
 */
#include "base/Find.h"
#include "client/account/MainPlayer.h"
#include "client/script/LuaTool.h"
#include "client/session/handlers/Handlers.h"
#include "client/session/handlers/TellScreens.h"
#include "schema/ids/ErrorID.h"
#include "schema/msg/Account.h"
#include "schema/msg/Awards.h"
#include "schema/msg/Career.h"
#include "schema/msg/Connection.h"
#include "schema/msg/Leagues.h"
#include "schema/msg/Standings.h"
#include "schema/msg/Tasks.h"

namespace hc::Handlers {

void Take(const msg::OnNewDayCome& message) {
    MainPlayer::Instance().OnNewDayCome();
}

void Take(const msg::NewDayCome& message) {
    MainPlayer::Instance().OnNewDayComeMidNight(message);
}

// If a sweep runs out of stamina or attempts, the sections before that still count.
void Take(const msg::SweepSectionResp& message) {
    using enum msg::ErrorID;
    Debug::Log("---------------------SweepSectionRespHandle");
    const auto result = static_cast<msg::ErrorID>(message.result);
    // After any other result, the chapters in the account stay as they are.
    if (result != SUCCESS && result != NOT_ENOUGH_HP2 && result != NOT_ENOUGH_CHALLENGE_TIMES2) return;
    MainPlayer::Instance().ChangeChaptersData(message.chapters);
}

void Take(const msg::QualifyingNewInfo& message) {
    MainPlayer::Instance().qualifying_new = Hold(message);
}

void Take(const msg::PvpLadderInfo& message) {
    MainPlayer::Instance().pvpLadderInfo = Hold(message);
}

// The message may bring only the new score.
void Take(const msg::RefreshQualifyingNewerInfo& message) {
    MainPlayer& account = MainPlayer::Instance();
    account.QualifyingNewerScore = message.qualifying_newer_score;
    if (!message.info) return;
    account.QualifyingNewerInfo = Hold(message.info);
    account.QualifyingNewerScreamScore = message.info->scream_score;
}

void Take(const msg::NotifyTaskFinish& message) {
    constexpr uint32_t kFinished = 2;
    constexpr uint32_t kMainTask = 2, kDailyTask = 3;
    const SharedRecord<msg::TaskInfo> tasks = MainPlayer::Instance().taskInfo;
    // Without a task list in the account there is nothing to update, so the message is dropped and
    // no red dot appears.
    if (!tasks || !message.task_info) return;
    const msg::TaskData& task = *message.task_info;
    // A known task only has its state set to 2; its other stored fields stay. An unknown one is
    // appended as the message describes it, and then also gets state 2.
    msg::TaskData* const known = FindBy(tasks->task_list, &msg::TaskData::id, task.id);
    (known ? *known : tasks->task_list.emplace_back(task)).state = kFinished;
    // The type comes from the message, not from the stored task. Types other than 2 and 3 raise no
    // red dot.
    if (task.type == kMainTask) TellScreens::RedDot("Task");
    if (task.type == kDailyTask) TellScreens::RedDot("Daily");
}

void Take(const msg::FirstBoxWinInfo& message) {
    Debug::LogWarningFormat("FirstBoxWinInfo win_count:{0}", message.win_count);
    // The script looks the values up by these string keys, so changing one here means changing the
    // script too.
    const LuaTable box = LuaTool::CreateLuaTable();
    box.Set("last_time", message.last_time);
    box.Set("win_count", message.win_count);
    box.Set("award_win_count", message.award_win_count);
    box.Set("awards", message.awards);
    TellScreens::Script("FirstBoxAwardManager.MessageHandler", box);
}

}  // namespace hc::Handlers
