// The receipts that a store has made out and the platform server hasn't confirmed yet. They are worth money, so each
// change goes to the disk at once, into a file that only the user can read.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/AutosavedFile.h"
#include "base/Singleton.h"

namespace hc {

struct Receipt {
    std::string account;  // empty: nobody knows, and it is offered to whoever enters
    std::string token;
    std::string pf;  // the store
};

class Receipts : public Singleton<Receipts> {
public:
    Receipts();

    // Oldest first.
    std::vector<Receipt> Of(std::string_view account) const;
    // One that is here already stays as it is.
    void Add(Receipt receipt);
    void Remove(std::string_view account, std::string_view token);
    void Clear(std::string_view account);

    // The store has been asked for something. Its receipt may come when the buyer is long gone, and is still his.
    void NoteOrder(const std::string& buyer);
    void CancelOrder();
    // Adds what the store has sent: for who has an order open, or else for the account that it names. False for one
    // that came before, which answers no order.
    bool TakeFromStore(Receipt receipt);

    // False while the disk refuses. What is held then lasts only as long as the run, unless there is room before its end.
    bool isSaved() const { return m_file.isSaved(); }

private:
    void CloseOrder();
    void Read(const std::string& text);
    std::string Text() const;
    void Save();

    std::vector<Receipt> m_receipts;
    std::set<std::string> m_seenTokens;  // also those that were confirmed in this run
    std::string m_buyer;
    int m_openOrders = 0;  // his
    AutosavedFile m_file;
};

}  // namespace hc
