// The badge books of the account's main role: named sets of slots, of which one is in use. The books stand in that
// role's record and are changed there. A main role without badges has no books.
#pragma once

#include <cstdint>
#include <vector>

#include "base/Ref.h"
#include "client/account/AccountRecords.h"
#include "schema/msg/Enums.h"
#include "schema/msg/Items.h"

namespace hc {

class MainPlayer;

class BadgeSystemInfo : public Referable {
public:
    explicit BadgeSystemInfo(const MainPlayer& account) : m_account(account) {}

    // From now on the books are those of this role; with none, the main role's are taken when they are next needed.
    void UseBooksOf(SharedRecord<msg::RoleInfo> role);
    void InitBadgeBookData(const std::vector<msg::BadgeBook>& list);

    // Books
    void AddBadgeBooks(const msg::BadgeBook& book);
    void RemoveBadgeBook(uint32_t id);
    void SetBadgeBook(const msg::BadgeBook& book);
    void SetBadgeBookSlot(uint32_t bookId, uint32_t id, uint32_t badgeId, uint32_t level, msg::BadgeSlotStatus status);
    std::vector<msg::BadgeBook>& GetAllBadgeBooks();
    msg::BadgeBook* GetBadgeBookByBookId(uint32_t bookid);
    msg::BadgeSlot* GetBadgeSlotByBookIdAndSlotId(uint32_t bookId, uint32_t slotid);
    void SavePlayerUseBadgeBookId(int32_t bookId) { currentUseBookId = bookId; }
    int32_t GetPlayerUserBadgeBookdId() const { return currentUseBookId; }

    // Counts
    int32_t GetBadgeUseCountInAllSlots(uint32_t badgeId, uint32_t bookId);
    int32_t GetBadgeUseCountInAllBooks(uint32_t badgeId);                  // in the book that uses most
    int32_t GetBadgeleftNumExceptUsed(uint32_t badgeId, uint32_t bookId);  // may be below 0
    int32_t GetBadgeLeftNumExceptAllUsed(uint32_t badgeId);
    int32_t GetAllOwnBadgeBooksNum();  // unlocked slots
    uint32_t GetBookProvideTotalBadgeLevelByBookId(uint32_t bookId);
    uint32_t GetSpecificAttrNum(uint32_t attrId);  // what the book in use adds

    // Whether a free badge fits an empty slot, and whether the training store has something to buy.
    bool RefreshBadgeRedDot();
    bool RefreshTrainRedDot() const;

    int32_t currentUseBookId = 1;

private:
    const MainPlayer& m_account;
    SharedRecord<msg::RoleInfo> m_owner;
    std::vector<msg::BadgeBook> m_looseBooks;  // stand in while no role has any: a look must not change his record
};

}  // namespace hc
