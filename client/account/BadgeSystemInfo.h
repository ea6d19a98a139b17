// The badge books of the account's main role. A book is a named set of slots for badges, and one book is in use. The
// books are part of the role's record, and are changed there. If this record has no badge data, this class keeps the
// books itself.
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

    // Uses this role's books from now on. If `role` is nullptr, the next access looks up the main role's books.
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
    int32_t GetBadgeUseCountInAllBooks(uint32_t badgeId);                  // the highest count in any one book
    int32_t GetBadgeleftNumExceptUsed(uint32_t badgeId, uint32_t bookId);  // negative if more are used than owned
    int32_t GetBadgeLeftNumExceptAllUsed(uint32_t badgeId);
    int32_t GetAllOwnBadgeBooksNum();  // number of unlocked slots in all books, not of books
    uint32_t GetBookProvideTotalBadgeLevelByBookId(uint32_t bookId);
    uint32_t GetSpecificAttrNum(uint32_t attrId);  // what the book in use adds to this attribute

    // Returns whether to show the red dot for badges: an unused badge fits into an empty slot of the first book.
    bool RefreshBadgeRedDot();
    // Returns whether to show the red dot for the training store: it has an offer that the player can still buy today.
    bool RefreshTrainRedDot() const;

    int32_t currentUseBookId = 1;

private:
    const MainPlayer& m_account;
    SharedRecord<msg::RoleInfo> m_owner;
    std::vector<msg::BadgeBook> m_looseBooks;  // books to use while the main role's record has none
};

}  // namespace hc
