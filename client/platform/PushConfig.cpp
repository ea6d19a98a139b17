/*
 * Collects the reminders from the table "Push" and from calls at run time, and raises onSetPush
 * for those to be scheduled. Read() fills `_items`; SetConfigForPhoneSys() then walks through
 * them, one reminder per frame, and reports the end through `_processOver`. The delay of a
 * kDelayed row comes from `_pushInfos`, where SetPushInfo() keeps what it was given while no row
 * of that type existed. Both methods check `pushSended`, so a stored reminder that the routine has
 * scheduled isn't scheduled again.
 */
#include "client/platform/PushConfig.h"

#include "base/Debug.h"
#include "base/Find.h"
#include "client/common/Texts.h"
#include "client/halltables/TableCells.h"
#include "matchcore/config/ConfigManager.h"

namespace hc {

namespace {

void ReadDate(PushItem& item, std::string_view cell) {
    ReadLocalDate(cell);  // throws if the cell is no date
    item.date = cell;
}

}  // namespace

PushConfig::PushConfig() {
    RegisterFile("Push", [this](std::string_view text) { Read(text); });
}

void PushConfig::Read(std::string_view text) {
    using Row = PushItem;
    static const TableReader<Row> kColumns = {
        {"id", &Row::id},     {"type", &Row::type},     {"date", ReadDate},
        {"time", &Row::time}, {"online", &Row::online}, {"content", &Row::content},
    };
    _items.Clear();
    kColumns.Read(text, [this](Row& item) {
        // The cell contains the text itself, or the key of a translated text.
        item.content = CommonFunction::GetConstString(item.content);
        _items.InsertIfAbsent(item.id, item);
    });
}

Routine PushConfig::SetConfigForPhoneSys() {
    for (size_t i = 0; i < _items.size(); ++i) {
        // A copy, because the date and time are replaced below while the row in the table must
        // stay as it was read.
        PushItem item = _items.At(i).second;
        if (item.type == PushItem::kDelayed) {
            const PushItem* known = _pushInfos.Find(item.type);
            // Without a stored delay there is nothing to schedule yet; a later SetPushInfo() finds
            // the row and raises the event itself. A skipped row takes no frame.
            if (!known || pushSended) continue;
            item.date.clear();
            item.time = known->time;
            pushSended = true;
        }
        onSetPush(item);
        co_await NextFrame();
    }
    _processOver = true;
}

void PushConfig::SetPushInfo(int32_t id, int32_t type, int32_t online, int32_t date, int32_t time,
                             const std::string& content) {
    const PushItem given = {static_cast<uint32_t>(id), static_cast<uint32_t>(type),   std::to_string(date),
                            std::to_string(time),      static_cast<uint32_t>(online), content};
    // Rows are matched by type, not by id. If the table has a row with id 7 and type 5, a call
    // with id 9, type 5 and time 3600 raises a reminder with id 7, the row's text and the time
    // "3600".
    const auto* row = FindIf(_items, [&](const auto& entry) { return entry.second.type == given.type; });
    PushItem* kept = _pushInfos.Find(given.type);
    if (!row && !kept) {
        _pushInfos.InsertIfAbsent(given.type, given);
        return Debug::Log("send push info after config read.");
    }
    if (!row) kept->time = given.time;
    Debug::Log("send push info directly.");
    if (pushSended) return;
    PushItem item = row ? row->second : *kept;
    item.date = given.date;
    item.time = given.time;
    onSetPush(item);
}

void CommonFunction::SetPushInfo(int32_t id, int32_t type, int32_t online, int32_t date, int32_t time,
                                 const std::string& content) {
    if (time >= 0 && !content.empty())
        ConfigManager::GetConfig<PushConfig>()->SetPushInfo(id, type, online, date, time, content);
}

}  // namespace hc
