// The store's receipts that the platform server hasn't confirmed yet. They are worth money, so each change is
// immediately saved to disk, in a file that only the user can read.
#pragma once

#include <set>
#include <string>
#include <string_view>
#include <vector>

#include "base/AutosavedFile.h"
#include "base/Singleton.h"

namespace hc {

struct Receipt {
    std::string account;  // the buyer's account; if it is empty, any account can redeem the receipt
    std::string token;
    std::string pf;  // "google" for any store on Android, "iap" for iOS
};

class Receipts : public Singleton<Receipts> {
public:
    Receipts();

    // Returns the account's receipts and those whose buyer is unknown, the oldest first.
    std::vector<Receipt> Of(std::string_view account) const;
    // Adds a receipt, unless it is already stored.
    void Add(Receipt receipt);
    void Remove(std::string_view account, std::string_view token);
    void Clear(std::string_view account);

    // Records that the account `buyer` has ordered something. The receipt will belong to this account, even if it
    // arrives days later, while another player is logged in.
    void NoteOrder(const std::string& buyer);
    // Removes the latest order.
    void CancelOrder();
    // Adds a receipt from the store. A new one completes the latest open order, and belongs to its buyer. Without an
    // open order, it belongs to `receipt.account`. Returns false for a receipt that has arrived before, which completes
    // no order.
    bool AddFromStore(Receipt receipt);

    // Returns false if the last changes couldn't be saved, for example because the disk is full. They are lost if the
    // program ends before they can be saved.
    bool isSaved() const { return m_file.isSaved(); }

private:
    void Read(const std::string& text);
    std::string Text() const;
    void Save();

    std::vector<Receipt> m_receipts;
    std::set<std::string> m_seenTokens;  // all receipts of this run, also those that were confirmed
    std::vector<std::string> m_buyers;   // the account of each order without a receipt, the oldest first
    AutosavedFile m_file;
};

}  // namespace hc
