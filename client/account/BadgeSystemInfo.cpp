/*
 * Reads and edits the badge books, and counts the badges, levels and attributes in them. The
 * methods reach the books through GetAllBadgeBooks, which picks either the role's record or the
 * list kept here, so an edit goes straight into whichever is in use. A badge ID of 0 marks an
 * empty slot. Levels and attributes come from unlocked, filled slots, while the use counts go by
 * the badge ID alone. RefreshTrainRedDot doesn't touch the books, but looks at the account's store
 * offers and purchases.
 */
#include "client/account/BadgeSystemInfo.h"

#include <algorithm>
#include <memory>
#include <set>

#include "base/Debug.h"
#include "base/Find.h"
#include "client/account/Goods.h"
#include "client/account/MainPlayer.h"
#include "client/account/Role.h"
#include "client/halltables/BadgeSlotConfig.h"
#include "matchcore/config/BadgeAttrConfig.h"
#include "matchcore/config/ConfigManager.h"
#include "schema/msg/Account.h"
#include "schema/msg/Items.h"
#include "schema/msg/Roles.h"
#include "schema/msg/Stores.h"

namespace hc {

namespace {

bool IsUnlocked(const msg::BadgeSlot& slot) {
    return slot.status == msg::BadgeSlotStatus::UNLOCK;
}

// Returns the unlocked slots that hold a badge.
std::vector<msg::BadgeSlot> FilledSlots(const msg::BadgeBook* book) {
    std::vector<msg::BadgeSlot> slots = book ? book->slot_list : std::vector<msg::BadgeSlot>();
    std::erase_if(slots, [](const msg::BadgeSlot& slot) { return !IsUnlocked(slot) || slot.badge_id == 0; });
    return slots;
}

// Without the check for 0, this would count the empty slots. The slot's status isn't looked at, so
// a badge in a locked slot counts as used.
int32_t UseCount(const msg::BadgeBook& book, uint32_t badgeId) {
    return badgeId == 0 ? 0
                        : static_cast<int32_t>(std::ranges::count(book.slot_list, badgeId, &msg::BadgeSlot::badge_id));
}

}  // namespace

// Also drops the books that were kept here without a record, even if `role` is nullptr.
void BadgeSystemInfo::UseBooksOf(SharedRecord<msg::RoleInfo> role) {
    m_owner = std::move(role);
    m_looseBooks.clear();
}

std::vector<msg::BadgeBook>& BadgeSystemInfo::GetAllBadgeBooks() {
    // The main role is remembered only once its record has badge data. Until then, each call looks
    // it up again, and the books kept here are used.
    if (!m_owner) {
        const Role* master = m_account.GetRole(m_account.MasterID());
        if (master && master->m_roleInfo->badge_info) m_owner = master->m_roleInfo;
    }
    // The badge data is checked again, because UseBooksOf can set a role whose record has none.
    return m_owner && m_owner->badge_info ? m_owner->badge_info->badge_book : m_looseBooks;
}

void BadgeSystemInfo::InitBadgeBookData(const std::vector<msg::BadgeBook>& list) {
    GetAllBadgeBooks() = list;
}

void BadgeSystemInfo::AddBadgeBooks(const msg::BadgeBook& book) {
    // This can move the books in memory, so pointers from GetBadgeBookByBookId and
    // GetBadgeSlotByBookIdAndSlotId must not be used afterwards.
    GetAllBadgeBooks().push_back(book);
}

void BadgeSystemInfo::RemoveBadgeBook(uint32_t id) {
    std::erase_if(GetAllBadgeBooks(), [id](const msg::BadgeBook& book) { return book.id == id; });
}

void BadgeSystemInfo::SetBadgeBook(const msg::BadgeBook& book) {
    // A book with an unknown ID is ignored, not added.
    if (msg::BadgeBook* held = GetBadgeBookByBookId(book.id)) *held = book;
}

void BadgeSystemInfo::SetBadgeBookSlot(uint32_t bookId, uint32_t id, uint32_t badgeId, uint32_t level,
                                       msg::BadgeSlotStatus status) {
    msg::BadgeBook* book = GetBadgeBookByBookId(bookId);
    msg::BadgeSlot* slot = book ? FindBy(book->slot_list, &msg::BadgeSlot::id, id) : nullptr;
    // Replaces the whole slot, not just the changed fields. If the book or the slot doesn't exist,
    // nothing happens.
    if (slot) *slot = {.id = id, .status = status, .badge_id = badgeId, .level = level};
}

msg::BadgeBook* BadgeSystemInfo::GetBadgeBookByBookId(uint32_t bookid) {
    return FindBy(GetAllBadgeBooks(), &msg::BadgeBook::id, bookid);
}

msg::BadgeSlot* BadgeSystemInfo::GetBadgeSlotByBookIdAndSlotId(uint32_t bookId, uint32_t slotid) {
    for (msg::BadgeBook& book : GetAllBadgeBooks()) {
        if (book.id != bookId) continue;
        // If the book lacks the slot, the search goes on, so a later book with the same ID can
        // still provide it.
        if (msg::BadgeSlot* slot = FindBy(book.slot_list, &msg::BadgeSlot::id, slotid)) return slot;
    }
    return nullptr;
}

int32_t BadgeSystemInfo::GetBadgeUseCountInAllSlots(uint32_t badgeId, uint32_t bookId) {
    const msg::BadgeBook* book = GetBadgeBookByBookId(bookId);
    return book ? UseCount(*book, badgeId) : 0;
}

int32_t BadgeSystemInfo::GetBadgeUseCountInAllBooks(uint32_t badgeId) {
    int32_t most = 0;
    // Takes the maximum, not the sum, because the same badge can be placed in several books at
    // once. With 2 uses in one book and 3 in another, the result is 3, and a player who owns 4 has
    // 1 left.
    for (const msg::BadgeBook& book : GetAllBadgeBooks()) most = std::max(most, UseCount(book, badgeId));
    return most;
}

int32_t BadgeSystemInfo::GetBadgeleftNumExceptUsed(uint32_t badgeId, uint32_t bookId) {
    const Goods* owned = m_account.GetBadgesGoodByID(badgeId);
    // The cast comes before the subtraction, so that the result can be negative: 5 owned and 7
    // used give -2.
    return owned ? static_cast<int32_t>(owned->GetNum()) - GetBadgeUseCountInAllSlots(badgeId, bookId) : 0;
}

int32_t BadgeSystemInfo::GetBadgeLeftNumExceptAllUsed(uint32_t badgeId) {
    const Goods* owned = m_account.GetBadgesGoodByID(badgeId);
    return owned ? std::max(0, static_cast<int32_t>(owned->GetNum()) - GetBadgeUseCountInAllBooks(badgeId)) : 0;
}

int32_t BadgeSystemInfo::GetAllOwnBadgeBooksNum() {
    int32_t count = 0;
    for (const msg::BadgeBook& book : GetAllBadgeBooks())
        count += static_cast<int32_t>(std::ranges::count_if(book.slot_list, IsUnlocked));
    return count;
}

uint32_t BadgeSystemInfo::GetBookProvideTotalBadgeLevelByBookId(uint32_t bookId) {
    uint32_t sum = 0;
    for (const msg::BadgeSlot& slot : FilledSlots(GetBadgeBookByBookId(bookId))) sum += slot.level;
    return sum;
}

uint32_t BadgeSystemInfo::GetSpecificAttrNum(uint32_t attrId) {
    uint32_t sum = 0;
    for (const msg::BadgeSlot& slot : FilledSlots(GetBadgeBookByBookId(static_cast<uint32_t>(currentUseBookId)))) {
        const auto* badge = ConfigManager::GetConfig<BadgeAttrConfig>()->GetBaseConfig(slot.badge_id);
        const auto* attributes = badge ? badge->GetAddAttrs(slot.level) : nullptr;
        // A badge adds nothing if it has no row in the table, no attributes for its level, or not
        // this attribute.
        if (const uint32_t* added = attributes ? attributes->Find(attrId) : nullptr) sum += *added;
    }
    return sum;
}

bool BadgeSystemInfo::RefreshBadgeRedDot() {
    Debug::Log("更新涂鸦红点（新）");
    const std::vector<msg::BadgeBook>& books = GetAllBadgeBooks();
    // The code below reads the first book, so there must be one.
    if (books.empty()) return false;
    std::set<msg::BadgeCG> wanted;
    for (const msg::BadgeSlot& slot : books[0].slot_list) {
        if (!IsUnlocked(slot) || slot.badge_id != 0) continue;
        if (const auto* row = ConfigManager::GetConfig<BadgeSlotConfig>()->GetConfig(slot.id))
            wanted.insert(row->category);
    }
    // A slot of this category doesn't cause a red dot by itself. If no other category is left, the
    // result is false.
    wanted.erase(msg::BadgeCG::CG_ALL);
    return std::ranges::any_of(m_account.BadgeGoodsList, [&](const auto& entry) {
        return !entry.second->IsEquip() && wanted.contains(entry.second->GetBadgeCategory());
    });
}

bool BadgeSystemInfo::RefreshTrainRedDot() const {
    constexpr uint32_t kStoreOpensAt = 5;
    if (!m_account.TrainSaleInfo || m_account.Level() < kStoreOpensAt) return false;
    const auto& limit = m_account.train_buy_limit;
    return std::ranges::any_of(m_account.TrainSaleInfo->goods_list, [&](const msg::StoreGoodsInfo& offer) {
        if (offer.discount != 0) return false;
        // Without a record of today's purchases, no limit can have been reached, so one offer with
        // a `discount` of 0 is enough.
        if (!limit || limit->daily_info.empty()) return true;
        return std::ranges::any_of(limit->daily_info, [&](const msg::KeyValueData& bought) {
            return bought.id == offer.id && bought.value < offer.daily_limit;
        });
    });
}

}  // namespace hc
