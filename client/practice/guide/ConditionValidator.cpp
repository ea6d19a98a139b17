/*
 * Decides whether conditions hold, by finding each condition's type in one table and calling the
 * function stored there with the parameter's text. Each function parses that text itself and
 * compares it with the current state of the account, the guide or a visible screen's script;
 * nothing is remembered between calls. A list of conditions is joined by "all" or "any", and the
 * feature locks at the end use "all". Logging doesn't affect the results.
 */
#include "client/practice/guide/ConditionValidator.h"

#include <algorithm>

#include "base/Debug.h"
#include "base/Find.h"
#include "base/ParseNumber.h"
#include "base/Text.h"
#include "client/account/BadgeSystemInfo.h"
#include "client/account/Chapter.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/common/GlobalConst.h"
#include "client/halltables/FunctionConditionConfig.h"
#include "client/practice/guide/GuideSystem.h"
#include "client/script/LuaComponent.h"
#include "client/ui/CatchAndLog.h"
#include "client/ui/UIManager.h"
#include "matchcore/config/CommonConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "matchcore/config/XmlUtils.h"
#include "schema/msg/Account.h"
#include "stage/objects/SceneObject.h"

namespace hc {

namespace {

using Param = const std::string&;
using std::ranges::any_of;

constexpr const char* kCareer = "UICareer(Clone)";

MainPlayer& Account() {
    return MainPlayer::Instance();
}

uint32_t ParseUint(Param param) {
    return ParseStrict<uint32_t>(param);
}

// "3,2" gives 3 and 2. Parts after the second are ignored, and a text without a comma throws
// ArgumentError.
std::pair<uint32_t, uint32_t> ParsePair(Param param) {
    const auto parts = Split(param, ',');
    if (parts.size() < 2) throw ArgumentError(Format("\"{0}\" is no pair of numbers.", param));
    return {ParseStrict<uint32_t>(parts[0]), ParseStrict<uint32_t>(parts[1])};
}

// Hands the result through unchanged, so that a check can log and return in one statement.
bool LogResult(bool holds, std::string_view check, uint32_t id) {
    Debug::LogFormat("ConditionValidator, {0} {1}. {2}", check, holds ? "succeed" : "failed", id);
    return holds;
}

bool LogIfFailed(bool holds, std::string_view check) {
    if (!holds) Debug::LogFormat("ConditionValidator, {0} failed.", check);
    return holds;
}

// False if the account has no roles. Each entry's m_roleInfo is dereferenced, so it must be set.
template <class Fits>
bool AnyRole(Fits fits) {
    return any_of(Account().RoleList, [&](const auto& role) { return fits(*role->m_roleInfo); });
}

bool IsGuideRunning(Param) {
    const GuideSystem& guide = GuideSystem::Instance();
    // A guide counts as running even before it has a module or step, as long as its request is
    // pending.
    return guide.curModule() || guide.curStep() || guide.requestingBeingGuide();
}

// ---- screens

// Returns the script of a screen. If the screen isn't visible, logs that and returns nullptr.
const LuaComponent* ScriptOf(std::string_view path, std::string_view check) {
    const SceneObject* const screen = UIManager::Current()->BasePanel().Find(path);
    // A screen inside a hidden parent counts as not visible. A visible screen without a script
    // also gives nullptr, but without the log entry, so callers must check the result in either
    // case.
    if (screen && screen->activeInHierarchy()) return screen->GetComponent<LuaComponent>();
    Debug::LogFormat("Validate {0}, false, UI not visible", check);
    return nullptr;
}

// A field that the script doesn't set reads as 0, so a parameter of 0 would match it.
uint32_t Field(const LuaComponent& script, const char* name) {
    return script.Get(name).Or<uint32_t>(0);
}

bool ShowsSection(Param param) {
    const auto [chapter, section] = ParsePair(param);
    // The section screen is looked up as a child of the career screen, so it is found only while
    // that one exists.
    const LuaComponent* const script = ScriptOf("UICareer(Clone)/UICareerSection(Clone)", "career section UI");
    if (!script) return false;
    const bool holds = Field(*script, "chapterID") == chapter && Field(*script, "sectionID") == section;
    Debug::LogFormat("Validate career section UI, {0}, Chapter: {1} Section: {2}", holds ? "true" : "false", chapter,
                     section);
    return holds;
}

bool ShowsChapter(Param param) {
    const uint32_t chapter = ParseUint(param);
    const LuaComponent* const script = ScriptOf(kCareer, "career chapter UI");
    if (!script) return false;
    // Chapter 0 stands for any chapter: the check then asks only whether the career screen is
    // visible.
    if (chapter == 0 || Field(*script, "chapterID") == chapter) return true;
    Debug::LogFormat("Validate career chapter UI, false, Chapter: {0}", chapter);
    return false;
}

bool ShownChapterHasStars(Param param) {
    const uint32_t stars = ParseUint(param);
    const LuaComponent* const script = ScriptOf(kCareer, "cur career star num");
    if (!script) return false;
    // The chapter comes from the screen, the stars from the account. With a parameter of 6, a
    // shown chapter with 6 or 7 stars passes and one with 5 doesn't. A chapter that the account
    // lacks fails even for 0 stars.
    const uint32_t id = Field(*script, "chapterID");
    const Chapter* const chapter = Account().GetChapter(id);
    const bool holds = chapter && chapter->star_num >= stars;
    Debug::LogFormat("Validate cur career star num, {0}, Chapter: {1} Star num:{2}", holds ? "true" : "false", id,
                     stars);
    return holds;
}

bool ShowsNewGoods(Param param) {
    const uint32_t goods = ParseUint(param);
    const LuaComponent* const script = ScriptOf("GoodsAcquirePopup(Clone)", "goods acquire");
    if (!script) return false;
    // Asks the popup's own script, as only that knows which goods it displays. An error in the
    // script is caught here and doesn't reach the caller.
    const bool holds = CatchAndLog([&] { return FirstOf(script->CallMethod("HasGoods", goods)).isTrue(); });
    Debug::LogFormat("Validate goods acquire, {0}, GoodsID: {1}", holds ? "true" : "false", goods);
    return holds;
}

bool ShowsLostSection(Param param) {
    const LuaComponent* const script = ScriptOf("UIMatchResult(Clone)", "failed at section");
    if (!script) return false;
    // The parameter is parsed inside this block, so malformed text is logged here too, whereas
    // most other checks let that error through.
    return CatchAndLog([&] {
        // The section is a global of the scripts and not a field of the result screen, so it is
        // compared only after the screen has shown a lost career match.
        const uint32_t section = LuaValue::Global("CurSectionID").Or<uint32_t>(0);
        if (script->Get("isWin").isTrue()) {
            Debug::Log("Validate failed at section, false, match win.");
        } else if (Field(*script, "leagueType") != static_cast<uint32_t>(msg::LeagueType::LT_CAREER)) {
            Debug::Log("Validate failed at section, false, match is not career.");
        } else if (section != ParseUint(param)) {
            Debug::LogFormat("Validate failed at section, false, cur section ID:{0}", section);
        } else {
            return true;
        }
        return false;
    });
}

// ---- progress

bool IsSectionComplete(Param param) {
    const auto [chapter, section] = ParsePair(param);
    return Account().CheckSectionComplete(chapter, section);
}

bool IsGuideComplete(Param param) {
    const bool holds = Account().IsGuideCompleted(ParseUint(param));
    Debug::LogFormat("Validate guide module complete, {0}, ID: {1}", holds, param);
    return holds;
}

bool IsTaskComplete(Param param) {
    const bool holds = Account().IsTaskCompleted(ParseUint(param));
    Debug::LogFormat("Validate task complete, {0}, ID: {1}", holds, param);
    return holds;
}

bool HasTaskAward(Param param) {
    constexpr uint32_t kHandedIn = 3;
    const uint32_t id = ParseUint(param);
    const auto& tasks = Account().taskInfo;
    const msg::TaskData* const task = tasks ? FindBy(tasks->task_list, &msg::TaskData::id, id) : nullptr;
    // A task that isn't in the list counts as awarded, and so does every task while there is no
    // list. A listed one needs both values: state 3 with awarded 0 fails, and so does state 2 with
    // awarded 1.
    return !task || (task->state == kHandedIn && task->awarded == 1);
}

bool HasStarAward(Param param) {
    // The second number picks the award: "4,2" asks for the silver one of chapter 4. Grades other
    // than 1 to 3 never hold.
    const auto [id, grade] = ParsePair(param);
    const Chapter* const chapter = Account().GetChapter(id);
    return chapter && ((grade == 1 && chapter->is_bronze_awarded) || (grade == 2 && chapter->is_silver_awarded) ||
                       (grade == 3 && chapter->is_gold_awarded));
}

bool IsAtCreateStep(Param param) {
    // The step must match exactly; having gone past it isn't enough.
    if (Account().CreateStep == ParseUint(param)) return true;
    Debug::LogFormat("Validate create step failed, Cur step: {0} Expected step: {1}", Account().CreateStep, param);
    return false;
}

bool HasFreeDraw(Param param) {
    const uint32_t currency = ParseUint(param);
    const auto isFree = [](std::string_view setting, uint32_t msg::LotteryInfo::*used) {
        const auto& lottery = Account().LotteryInfo;
        // A draw is free only if the setting allows free draws at all and none has been used. With
        // a setting of 3 and one draw used, the result is false. Without lottery data, nothing
        // counts as used.
        return ConfigManager::GetConfig<CommonConfig>()->GetUInt(setting) != 0 && (!lottery || (*lottery).*used == 0);
    };
    // Stays true for a currency that is neither diamonds nor gold.
    bool holds = true;
    if (currency == GlobalConst::Instance().DIAMOND_ID) {
        holds = isFree("gSpecialLotteryFreeTimes", &msg::LotteryInfo::free_times2);
    } else if (currency == GlobalConst::Instance().GOLD_ID) {
        holds = isFree("gNormalLotteryFreeTimes", &msg::LotteryInfo::free_times1);
    }
    return LogResult(holds, "LotteryFree", currency);
}

// ---- roles

bool IsSkillEquipped(Param param) {
    const uint32_t id = ParseUint(param);
    // One role with the skill in any of its slots is enough, whether or not that role is in the
    // squad.
    const auto hasIt = [id](const msg::RoleInfo& role) {
        return FindBy(role.skill_slot_info, &msg::SkillSlotProto::skill_id, id) != nullptr;
    };
    return LogResult(AnyRole(hasIt), "SkillEquip", id);
}

bool WearsHeadGear(Param param) {
    // Parsed as a signed number so that a negative place reaches the range check and throws
    // ArgumentError. Places count from 0: a squad of three has 0, 1 and 2.
    const auto place = ParseStrict<int32_t>(param);
    const std::vector<msg::FightRole>& squad = Account().SquadInfo;
    if (place < 0 || place >= std::ssize(squad)) throw ArgumentError(Format("The squad has no place {0}.", place));
    for (const msg::EquipInfo& worn : Account().EquipInfo) {
        // Equipment is matched by the status value of the squad's entry, not by the index from the
        // parameter.
        if (worn.pos != squad[static_cast<size_t>(place)].status) continue;
        const auto* const head = FindBy(worn.slot_info, &msg::EquipmentSlot::id, msg::EquipmentSlotID::ESID_HEAD);
        // The first head slot found for this position decides, even if it is empty. Equipment
        // without a head slot is passed over and the search goes on.
        if (head) return IsValidID(head->equipment_uuid.value_or(""));
    }
    return false;
}

bool IsAnyRoleImproved(Param) {
    return LogIfFailed(AnyRole([](const msg::RoleInfo& role) { return role.star != 0; }), "AnyRoleImproved");
}

bool IsAnyRoleUpgraded(Param) {
    return LogIfFailed(AnyRole([](const msg::RoleInfo& role) { return role.level >= 2; }), "AnyRoleUpgraded");
}

bool MainRoleHasLevel(Param param) {
    const uint32_t level = ParseUint(param);
    // Looks only at the role whose ID is the account's MasterID. If the account has no such role,
    // the check fails for every level, even 0.
    const msg::RoleInfo* const role = Account().GetRoleInfo(Account().MasterID());
    return role && role->level >= level;
}

bool FirstRoleHasLevel(Param param) {
    const uint32_t level = ParseUint(param);
    const auto* const first =
        FindIf(Account().RoleList, [](const auto& role) { return role->m_roleInfo->invite_order == 1; });
    // FindIf() returns a pointer to the list's element, which is itself a pointer, hence the
    // double access. If no role has invite order 1, the result is false.
    return first && (*first)->m_roleInfo->level >= level;
}

// ---- goods and badges

bool IsAnyEquipmentUpgraded(Param) {
    // The list maps keys to goods, so the item itself is the second half of each pair. Level 2 is
    // the lowest that counts as upgraded.
    const auto isUpgraded = [](const auto& item) { return item.second->GetLevel() >= 2; };
    return LogIfFailed(any_of(Account().EquipmentGoodsList, isUpgraded), "AnyEquipmentUpgraded");
}

bool HasNoExpGoods(Param) {
    // True for an empty list. Only the subcategory is compared, not how many pieces an entry
    // holds.
    return !any_of(Account().ConsumeGoodsList,
                   [](const auto& item) { return item.second->GetSubCategory() == msg::GoodsSubCategory::GSC_1; });
}

bool OwnsSkill(Param param) {
    const bool holds = Account().GetGoodsCount(ParseUint(param)) != 0;
    Debug::LogFormat("ConditionValidator, SkillOwned {0}", holds ? "succeed" : "failed");
    return holds;
}

bool IsSkillUpgraded(Param param) {
    const uint32_t id = ParseUint(param);
    // The account may own several items with this ID; one of level 2 or higher is enough.
    const std::vector<Goods*> items = Account().GetGoodsList(msg::GoodsCategory::GC_SKILL, id);
    return LogResult(any_of(items, [](const Goods* item) { return item->GetLevel() >= 2; }), "SkillUpgraded", id);
}

bool IsBadgeWorn(Param param) {
    const uint32_t id = ParseUint(param);
    const auto holdsIt = [id](const msg::BadgeSlot& slot) {
        // A badge ID in a slot that isn't unlocked doesn't count as worn.
        return slot.status == msg::BadgeSlotStatus::UNLOCK && slot.badge_id == id;
    };
    // Searches every slot of every badge book, unlike IsBadgeSlotFilled(), which looks at one
    // given slot.
    const auto hasIt = [&](const msg::BadgeBook& book) { return any_of(book.slot_list, holdsIt); };
    return LogResult(any_of(Account().badgeSystemInfo->GetAllBadgeBooks(), hasIt), "BadgeEquiped", id);
}

bool IsBadgeSlotFilled(Param param) {
    const auto [bookId, slotId] = ParsePair(param);
    const msg::BadgeBook* const book = Account().badgeSystemInfo->GetBadgeBookByBookId(bookId);
    if (!book) {
        Debug::LogErrorFormat("ValidateBadgeSlotEquiped, error book ID:{0}", bookId);
        return false;
    }
    const msg::BadgeSlot* const slot = FindBy(book->slot_list, &msg::BadgeSlot::id, slotId);
    if (!slot) Debug::LogErrorFormat("ValidateBadgeSlotEquiped, error slot ID:{0} {1}", bookId, slotId);
    // Any badge will do: an ID of 0 means that the slot is empty. An unknown slot has been logged
    // above and gives false, as an unknown book does.
    return slot && slot->status == msg::BadgeSlotStatus::UNLOCK && slot->badge_id != 0;
}

void TellOfMissingArguments(const std::vector<ConditionType>& conditions, const std::vector<std::string>& args) {
    // Prints both lists in full, so that the log shows which condition has no partner.
    Debug::Log("ConditionValidator, wrong arg count.");
    for (const ConditionType condition : conditions) Debug::LogFormat("ConditionValidator, Condition: {0}", condition);
    for (const std::string& arg : args) Debug::LogFormat("ConditionValidator, Argument: {0}", arg);
}

}  // namespace

// The table is built at the first call and then shared. A new condition type needs an entry here;
// without one, Validate() logs an error and returns false. TattooEquip has an entry, but never
// holds.
const std::vector<ConditionValidator::Check>& ConditionValidator::checks() {
    using enum ConditionType;
    static const std::vector<Check> kChecks = {
        {None, [](Param) { return true; }},
        {CaptainLevel, [](Param level) { return Account().Level() >= ParseUint(level); }},
        {CareerSectionComplete, IsSectionComplete},
        {CareerSectionUI, ShowsSection},
        {GuideModuleComplete, IsGuideComplete},
        {TaskComplete, IsTaskComplete},
        {CareerChapterUI, ShowsChapter},
        {StarAwardReceive, HasStarAward},
        {SkillEquip, IsSkillEquipped},
        {TattooEquip, [](Param) { return false; }},
        {CreateStep, IsAtCreateStep},
        {CurCareerStar, ShownChapterHasStars},
        {SquadRoleHeadEquiped, WearsHeadGear},
        {AnyEquipmentUpgraded, IsAnyEquipmentUpgraded},
        {TaskAwardReceived, HasTaskAward},
        {NoExpGoods, HasNoExpGoods},
        {RoleNotInSquad, [](Param role) { return !Account().IsInSquad(ParseUint(role)); }},
        {AnyRoleImproved, IsAnyRoleImproved},
        {AcquiringGoods, ShowsNewGoods},
        {FailedAtSection, ShowsLostSection},
        {AnyRoleUpgraded, IsAnyRoleUpgraded},
        {SkillOwned, OwnsSkill},
        {SkillUpgraded, IsSkillUpgraded},
        {BadgeEquiped, IsBadgeWorn},
        {LotteryFree, HasFreeDraw},
        {GuideRunning, IsGuideRunning},
        {BadgeSlotEquiped, IsBadgeSlotFilled},
        {RoleLevelAchieve, MainRoleHasLevel},
        {FirstRoleLevelAchieve, FirstRoleHasLevel},
    };
    return kChecks;
}

bool ConditionValidator::Validate(ConditionType condition, const std::string& param) const {
    const Check* const check = FindBy(checks(), &Check::type, condition);
    if (!check) Debug::LogErrorFormat("Error condition type: {0}", condition);
    // The parameter goes to the check unparsed, so an error thrown while parsing it passes through
    // to the caller.
    return check && check->holds(param);
}

bool ConditionValidator::Validate(const std::vector<ConditionType>& conditions, const std::vector<std::string>& args,
                                  bool matchAnyOne) const {
    for (size_t i = 0; i < conditions.size(); ++i) {
        // Conditions and arguments are paired by index, so even a condition that ignores its
        // argument needs one. The shortage matters only when the loop gets there: with three
        // conditions and two arguments, an earlier result can still settle the answer. Surplus
        // arguments are ignored.
        if (i >= args.size()) {
            TellOfMissingArguments(conditions, args);
            return false;
        }
        // One comparison serves both modes. With matchAnyOne false, the first condition that fails
        // returns false; with it true, the first that holds returns true.
        if (Validate(conditions[i], args[i]) == matchAnyOne) return matchAnyOne;
    }
    // Reached when no condition has settled the answer: all held in the "all" mode, or none did in
    // the "any" mode. An empty list therefore gives true for "all" and false for "any".
    return !matchAnyOne;
}

bool FeatureLocks::ValidateFunc(const FuncCondition& feature) {
    // All conditions must hold, so a feature without conditions is open.
    return ConditionValidator::Instance().Validate(feature.conditionTypes, feature.conditionParams, false);
}

bool FeatureLocks::ValidateFunc(const FunctionConditionConfig& table, const std::string& name) {
    const FuncCondition* const feature = table.GetFuncCondition(name);
    // A feature that the table doesn't list counts as open, so only listed ones can be locked.
    return !feature || ValidateFunc(*feature);
}

bool FeatureLocks::ValidateFuncByName(const FunctionConditionConfig& table, const std::string& name) {
    const FuncCondition* const feature = table.GetFuncCondition(name);
    if (!feature) Debug::LogFormat("【配置问题】没有找到name: {0}对应数据, 配置文件[FunctionCondition]", name);
    // Unlike ValidateFunc() with the same arguments, this treats an unlisted name as locked, after
    // logging it. Swapping one for the other changes the result for such names.
    return feature && ValidateFunc(*feature);
}

}  // namespace hc
