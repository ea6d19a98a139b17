// Commands of game masters, such as "AddGoods(2,500);". Any client can send one, so they work only for the accounts in
// Options::gmAccounts. They have no response, but the client gets the changes in its account, as always.
#include <algorithm>
#include <optional>

#include "base/Debug.h"
#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "schema/msg/Operations.h"
#include "standin/Tables.h"
#include "standin/platform/RequestHandlers.h"

namespace hc::standin {

namespace {

using enum msg::ErrorID;

// A parsed command. `name` is a view into the text given to Read(), so that text must outlive the
// order. Values that the command leaves out are 0.
struct Order {
    std::string_view name;
    uint32_t first = 0;
    uint32_t second = 0;
};

Order Read(std::string_view text) {
    const size_t open = text.find('(');
    // Without a '(', `open` is npos and this search finds nothing either, so the one check below
    // covers both brackets. Text after the ')' is ignored. In "AddGoods(2,500);" `open` is 8 and
    // `close` is 14, which leaves the 5 characters "2,500" to split.
    const size_t close = text.find(')', open);
    if (close == text.npos) throw Refusal(OP_INVALID_WITHSTATE);
    const std::vector<std::string_view> values = Split(text.substr(open + 1, close - open - 1), ',');
    const auto value = [&](size_t index) { return index < values.size() ? ParseOr<uint32_t>(values[index]) : 0; };
    return {text.substr(0, open), value(0), value(1)};
}

void SetLevel(RequestContext& context, uint32_t level) {
    // Only levels that have a row in the table are accepted, so a level below the lowest row is
    // refused with REACH_MAX too.
    if (!context.tables.teamLevels.TeamLevelDatas.Contains(level)) throw Refusal(REACH_MAX);
    context.account.info.level = level;
}

// Marks an already open section as won, without the stamina cost, stars and awards of
// SettleSection(). OpenCareer() must come afterwards, because it opens the following sections and
// chapters according to `is_complete`.
void PassCareer(RequestContext& context, uint32_t chapterId, uint32_t sectionId) {
    auto& chapter =
        OrRefuse(FindBy(context.account.extra().chapters, &msg::ChapterProto::id, chapterId), CAREER_CHAPTER_LOCK);
    OrRefuse(FindBy(chapter.sections, &msg::SectionProto::id, sectionId), CAREER_SECTION_LOCK).is_complete = 1;
    OpenCareer(context);
}

// Executes a command. There are no commands for VIP levels, tours, tasks and weekly points, which the stand-ins don't
// store.
void Execute(RequestContext& context, const Order& order) {
    msg::PlayerInfo& info = context.account.info;
    if (order.name == "SetLevel") {
        SetLevel(context, order.first);
    } else if (order.name == "SetExp") {
        info.exp = order.first;
    } else if (order.name == "SetHp") {
        info.hp = order.first;
    } else if (order.name == "AddGoods") {
        context.account.Give(order.first, order.second);
    } else if (order.name == "PassCareer") {
        PassCareer(context, order.first, order.second);
    } else if (order.name == "AddQualifingNewerScore") {
        // Adds no more than still fits, so the score stops at UINT32_MAX instead of wrapping round
        // to a small number. At 4294967290, adding 100 adds only 5.
        info.qualifying_newer_score += std::min(order.first, UINT32_MAX - info.qualifying_newer_score);
    } else {
        throw Refusal(OP_INVALID_WITHSTATE);
    }
}

bool IsGameMaster(const Options& options, PlayerId player) {
    // A single kEveryAccount entry in the list makes every player a game master.
    return std::ranges::any_of(options.gmAccounts, [&](PlayerId id) { return id == player || id == kEveryAccount; });
}

}  // namespace

void AddCommandAnswers(Platform& platform) {
    // Registered with Handle() and not Answer(), since there is no response to fill in. The
    // handler keeps a reference to `platform`, which must outlive it.
    platform.Handle<msg::GMCommondExcu>(
        msg::MsgID::GMCommondExcuID, [&platform](PlayerId player, const msg::GMCommondExcu& request) {
            if (!IsGameMaster(platform.options, player)) {
                return Debug::LogWarningFormat("Stand-in: Player {0} isn't a game master.", player);
            }
            try {
                // Read() runs inside the callback, so a malformed command ends in the same catch
                // as a refused one, and the refusal is only logged.
                platform.Change(player, [&](RequestContext& context) { Execute(context, Read(request.commond_str)); });
            } catch (const Refusal& refusal) {
                Debug::LogFormat("Stand-in: The command \"{0}\" is refused: {1}", request.commond_str, refusal.code);
            }
        });
}

}  // namespace hc::standin
