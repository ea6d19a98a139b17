// MainPlayer: career, mails, tasks, practice and activities. The client makes some changes to this data before the
// platform confirms them.
#include "client/account/MainPlayer.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/Chapter.h"
#include "client/halltables/PractiseConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Activities.h"
#include "schema/msg/Career.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Mail.h"
#include "schema/msg/Stores.h"
#include "schema/msg/Tasks.h"

namespace hc {

namespace {

// Finds and changes the account's career, mail, task, practice and activity records in memory.
// Incoming chapters pass through AddChaptersData, which either creates a chapter with its first
// section or updates the one already held; the section methods then reach their data through
// GetChapter. A lookup that finds nothing gives null, false, 0 or an empty optional, and the
// setters built on it then change nothing. The pointers handed out refer to the held records, so a
// write through them changes the account's data directly.
constexpr uint32_t kTaskFinished = 2, kTaskAwarded = 3;

}  // namespace

// ChapterList keeps the ownership; the caller gets a plain pointer that must not outlive the
// entry.
Chapter* MainPlayer::GetChapter(uint32_t chapterID) const {
    const auto* chapter = ChapterList.Find(chapterID);
    return chapter ? chapter->get() : nullptr;
}

bool MainPlayer::CheckChapterComplete(uint32_t chapterID) const {
    const Chapter* chapter = GetChapter(chapterID);
    return chapter && chapter->is_complete;
}

// Returns true only for a chapter that wasn't held. A held one keeps its data, and the Chapter
// made for the insertion is discarded.
bool MainPlayer::AddChapter(uint32_t chapterID) {
    const auto [chapter, isNew] = ChapterList.InsertIfAbsent(chapterID, std::make_shared<Chapter>());
    if (!isNew) return false;
    chapter->id = chapterID;
    // A new chapter starts with a section, so section lookups have something to find before
    // further data comes.
    chapter->AddFirstSection();
    return true;
}

void MainPlayer::ChangeChapterData(const msg::ChapterProto& chapterProto) {
    if (Chapter* chapter = GetChapter(chapterProto.id)) chapter->ChangeData(chapterProto);
}

void MainPlayer::AddChaptersData(const msg::ChapterProto& chapter) {
    if (!AddChapter(chapter.id)) ChangeChapterData(chapter);
}

void MainPlayer::ChangeChaptersData(const std::vector<msg::ChapterProto>& chapters) {
    for (const msg::ChapterProto& chapter : chapters) AddChaptersData(chapter);
}

Section* MainPlayer::GetSection(uint32_t chapterID, uint32_t sectionID) const {
    const Chapter* chapter = GetChapter(chapterID);
    return chapter ? chapter->GetSection(sectionID) : nullptr;
}

bool MainPlayer::CheckSectionComplete(uint32_t chapterID, uint32_t sectionID) const {
    const Chapter* chapter = GetChapter(chapterID);
    return chapter && chapter->CheckSectionComplete(sectionID);
}

bool MainPlayer::CheckAllSectionComplete(uint32_t chapterID) const {
    const Chapter* chapter = GetChapter(chapterID);
    return chapter && chapter->CheckAllSectionComplete();
}

// False covers two cases: the chapter isn't held, or the chapter itself didn't add the section.
bool MainPlayer::AddSection(uint32_t chapterID, uint32_t sectionID) {
    Chapter* chapter = GetChapter(chapterID);
    return chapter && chapter->AddSection(sectionID);
}

// A result of 0 may also mean that the chapter or the section isn't held.
uint32_t MainPlayer::CheckGetRole(uint32_t chapterID, uint32_t sectionID) const {
    const Section* section = GetSection(chapterID, sectionID);
    return section ? section->get_role : 0;
}

void MainPlayer::SetGetRole(uint32_t chapterID, uint32_t sectionID) {
    if (Section* section = GetSection(chapterID, sectionID)) section->get_role = 1;
}

uint32_t MainPlayer::CheckSectionActivate(uint32_t chapterID, uint32_t sectionID) const {
    const Section* section = GetSection(chapterID, sectionID);
    return section ? section->is_activate : 0;
}

void MainPlayer::SetSectionActivate(uint32_t chapterID, uint32_t sectionID) {
    if (Section* section = GetSection(chapterID, sectionID)) section->is_activate = 1;
}

// Finds the highest id among the completed sections of all chapters, not their number: with 101,
// 102 and 201 complete it gives 201. With none complete it gives 0. Comparing across chapters
// makes sense only while later chapters have higher section ids.
uint32_t MainPlayer::GetCurCompleteSec() const {
    uint32_t highest = 0;
    for (const auto& [chapterID, chapter] : ChapterList) {
        for (const auto& [sectionID, section] : chapter->sections) {
            if (section->is_complete) highest = std::max(highest, section->id);
        }
    }
    return highest;
}

void MainPlayer::InitMailInfo(const std::vector<msg::MailInfo>& mails) {
    MailList = Hold(mails);
}

void MainPlayer::AddNewMail(const msg::MailInfo& newMail) {
    // The list may not have been set yet, so an empty one is made first to give push_back a
    // target.
    if (!MailList) InitMailInfo({});
    MailList->push_back(newMail);
}

// The pointer leads into the list's own storage. Adding or erasing a mail can move the elements,
// so don't keep it across AddNewMail or GetMailAttachment.
msg::MailInfo* MainPlayer::GetMailByID(uint32_t mailID) const {
    return MailList ? FindBy(*MailList, &msg::MailInfo::id, mailID) : nullptr;
}

msg::MailInfo* MainPlayer::GetMailByUUID(const std::string& uuid) const {
    return MailList ? FindBy(*MailList, &msg::MailInfo::uuid_str, uuid) : nullptr;
}

std::optional<std::string> MainPlayer::GetMailUUIDByID(uint32_t mailID) const {
    const msg::MailInfo* mail = GetMailByID(mailID);
    // The string is copied out, so unlike the mail pointer it stays valid when the list changes.
    return mail ? std::optional(mail->uuid_str) : std::nullopt;
}

void MainPlayer::ReadMail(const std::string& uuid) {
    msg::MailInfo* mail = GetMailByUUID(uuid);
    if (!mail) return;
    // An attachment record with an empty goods list counts as no goods. The choice matters later,
    // because GetMailAttachment moves a mail to READ_GET only from READ_NOT_GET.
    const bool hasGoods = mail->attachment && !mail->attachment->attachment.empty();
    mail->state = uint32_t(hasGoods ? msg::MailState::READ_NOT_GET : msg::MailState::READ_WITHOUT);
}

void MainPlayer::GetMailAttachment(const std::string& uuid) {
    msg::MailInfo* mail = GetMailByUUID(uuid);
    if (!mail) return;
    if (mail->get_delete == 1) {
        // Turns the pointer back into a position: for the third mail the difference is 2, so
        // begin() + 2 is erased. The pointer must not be used after this, which the else branch
        // ensures.
        MailList->erase(MailList->begin() + (mail - MailList->data()));
    } else if (mail->state == uint32_t(msg::MailState::READ_NOT_GET)) {
        mail->state = uint32_t(msg::MailState::READ_GET);
    }
}

// A task whose award was already taken still counts as completed, so state 3 passes as well as
// state 2. Without task data the answer is false.
bool MainPlayer::IsTaskCompleted(uint32_t taskID) const {
    return taskInfo && std::ranges::any_of(taskInfo->task_list, [taskID](const msg::TaskData& task) {
               return task.id == taskID && (task.state == kTaskFinished || task.state == kTaskAwarded);
           });
}

void MainPlayer::SetTaskFinished(uint32_t taskID) {
    if (!taskInfo) return;
    if (msg::TaskData* task = FindBy(taskInfo->task_list, &msg::TaskData::id, taskID)) task->state = kTaskFinished;
}

bool MainPlayer::IsMarked(const Marks& marks, uint32_t id) {
    const bool* mark = marks.Find(id);
    // Find gives a pointer to the mark, so both the pointer and the value must be tested; an id
    // stored with false is as unmarked as one that is absent.
    return mark && *mark;
}

// Counts the entries of PractiseInfo that are still unmarked and whose configuration row has
// is_activity at 1. With drills 1 and 3 unmarked, drill 2 marked and only 1 and 2 being
// activities, the result is 1. A drill with no entry in PractiseInfo isn't counted.
uint32_t MainPlayer::GetRemainTimes() const {
    const auto isOpen = [](const Marks::Entry& drill) {
        if (drill.second) return false;
        const PractiseData* row = ConfigManager::GetConfig<PractiseConfig>()->GetConfig(drill.first);
        // An id without a configuration row is left out instead of being read through null.
        return row && row->is_activity == 1;
    };
    return static_cast<uint32_t>(std::ranges::count_if(PractiseInfo, isOpen));
}

uint32_t MainPlayer::GetUncompletedGuide() const {
    // Searches by value, not by key: the first guide stored with false wins, in the order of
    // GuideInfo. 0 means that none is left.
    const Marks::Entry* guide = FindBy(GuideInfo, &Marks::Entry::second, false);
    return guide ? guide->first : 0;
}

msg::OperatingActivityInfo* MainPlayer::GetConditionInfoById(uint32_t activeId) {
    return FindBy(activeList, &msg::OperatingActivityInfo::activity_id, activeId);
}

void MainPlayer::SetConditionState(uint32_t id, int32_t pos, uint32_t state) {
    msg::OperatingActivityInfo* activity = GetConditionInfoById(id);
    // Positions count from 0, so three entries allow 0 to 2. The test is done on signed numbers
    // before the cast, because a negative pos would turn into a huge index.
    if (activity && pos >= 0 && pos < std::ssize(activity->progress))
        activity->progress[static_cast<size_t>(pos)].state = state;
}

void MainPlayer::SetActiveState(uint32_t id, uint32_t state) {
    if (msg::OperatingActivityInfo* activity = GetConditionInfoById(id)) activity->state = state;
}

// Null has two causes, and only one is logged: an absent list returns silently, while an id
// missing from an existing list leaves a line in the log.
msg::RechargeRetGoods* MainPlayer::GetRechargeInfoById(uint32_t activeId) {
    if (!rechargeList) return nullptr;
    msg::RechargeRetGoods* record = FindBy(*rechargeList, &msg::RechargeRetGoods::id, activeId);
    if (!record) Debug::LogFormat("活动id对应的记录没有找到：{0}", activeId);
    return record;
}

}  // namespace hc
