// MainPlayer: what changes as time passes (a new day, midnight, clothes that expire).
#include "client/account/MainPlayer.h"

#include <algorithm>

#include "base/Debug.h"
#include "client/account/Chapter.h"
#include "client/account/Goods.h"
#include "client/halltables/ServerDate.h"
#include "client/script/LuaComponent.h"
#include "client/script/LuaScriptMgr.h"
#include "client/ui/UIManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Items.h"
#include "schema/msg/Newcomer.h"
#include "schema/msg/Tasks.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

// Only tasks of type DAILY start again; a task of another type is left before anything is changed,
// so its progress survives the day.
void ReopenIfDaily(msg::TaskData& task) {
    if (task.type != uint32_t(msg::TaskType::DAILY)) return;
    task.state = 1;
    task.awarded = 0;
    for (auto& condition : task.cond_info) condition.condition_cur = 0;
}

// Conditions 28 to 30, both ends included, start again from zero, while others in the same
// activity keep their progress. One such condition is enough to put the whole activity in state 2;
// an activity without any keeps its state.
void ReopenDailyConditions(msg::OperatingActivityInfo& activity) {
    constexpr uint32_t kFirstDaily = 28, kLastDaily = 30;
    for (auto& condition : activity.progress) {
        if (condition.condition_id < kFirstDaily || condition.condition_id > kLastDaily) continue;
        condition.awards_times = condition.condition_cur = 0;
        condition.state = 1;
        activity.state = 2;
    }
}

// Closes a screen if it is open. Used for the sign-in calendars, which would still show the previous day.
void CloseIfOpen(std::string_view screenName) {
    const UIManager* screens = UIManager::Current();
    if (!screens || !screens->m_uiRootBasePanel) return;
    SceneObject* screen = screens->m_uiRootBasePanel->Find(screenName);
    if (!screen || !screen->activeSelf()) return;
    if (auto* const script = screen->GetComponent<LuaComponent>()) CatchAndLog([&] { script->OnClose(); });
}

}  // namespace

// The lock is the one that FillGoods(), AddGoods() and DelGoods() hold while they change
// FashionGoodsList, so no insertion or removal there can upset this loop.
void MainPlayer::UpdateEverySecond() {
    const std::lock_guard guard(m_countdownLock);
    for (const auto& [uuid, clothing] : FashionGoodsList) {
        if (clothing->isUsed()) clothing->decreaseTimeLeft();
    }
}

void MainPlayer::OnNewDayCome() {
    for (const auto& [chapterID, chapter] : ChapterList) {
        for (const auto& [sectionID, section] : chapter->sections) section->challenge_times = 0;
    }
    if (RaceInfo) RaceInfo->run_times = RaceInfo->reset_times = 0;
    // Keeps the number of entries, since FillStores() added one for each store.
    std::ranges::fill(StoreRefreshTimes, 0);
    HpBuyTimes = GoldBuyTimes = MoonHp = EvenHp = ThirdHp = 0;
    if (QualifyingInfo) QualifyingInfo->run_times = QualifyingInfo->buy_times = 0;
    if (BullFight) BullFight->times = BullFight->bullfight_buy_times = 0;
    if (ShootInfo) ShootInfo->mass_ball_times = ShootInfo->grab_point_times = ShootInfo->grab_zone_times = 0;
    for (auto& [id, isDone] : PractiseInfo) isDone = false;
    if (activityInfo) {
        activityInfo->activity = 0;
        std::ranges::fill(activityInfo->gift, 1);
    }
    if (taskInfo) std::ranges::for_each(taskInfo->task_list, ReopenIfDaily);
    std::ranges::for_each(activeList, ReopenDailyConditions);
    // Comes last, so that listeners already read the reset values.
    Announce(NewDayComeNotify);
}

void MainPlayer::OnNewDayComeMidNight(const msg::NewDayCome& resp) {
    if (signInfo) signInfo->signed_ = 0;
    CatchAndLog([] { CallScript("UpdateRedDotHandler.MessageHandler", "Sign"); });

    const auto day = unsigned(ServerDate().day());
    Debug::LogFormat("currentDay = {0}", day);
    // The sign-in list covers a month, so it is emptied only when the date is the 1st; on the 2nd,
    // say, only signed_ is cleared. The check of ServerTime keeps a date read before the time was
    // set from wiping the list.
    if (day == 1 && signInfo && ServerTime::Instance().mTimeHasInit()) {
        signInfo->sign_list.clear();
        signInfo->append_sign_times = 0;
        CloseIfOpen("UISign(Clone)");
    }

    // An empty list leaves the newcomer calendar as it was. An existing record is updated in
    // place, so whoever shares it sees the new days.
    if (resp.info && !resp.info->sign_list.empty()) {
        if (NewComerSign) {
            NewComerSign->sign_list = resp.info->sign_list;
            NewComerSign->open_flag = resp.info->open_flag;
            CloseIfOpen("UINewSign(Clone)");
        } else {
            NewComerSign = Hold(resp.info);
        }
    }

    // The loop copies the two pointers, not the records, so the zeros land in the records that the
    // members hold. The entries stay, with value 0.
    for (const auto& limit : {SaleLimit, ActivityStoreLimit}) {
        if (!limit) continue;
        for (msg::KeyValueData& bought : limit->daily_info) bought.value = 0;
    }
    AdCoolTimes.Clear();
    AdItemInfos.clear();
    Announce(onMidNightCome);
}

}  // namespace hc
