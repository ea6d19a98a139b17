// The store's receipts that the platform server hasn't confirmed yet. They are worth money, so each change is
// immediately saved to disk, in a file that only the user can read.
#pragma once

#include <cstdint>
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
    std::string pf;              // "google" for any store on Android, "iap" for iOS
    int unanswered = 0;          // how often it was sent to the platform since the last response
    int invalidDays = 0;         // on how many days the platform has called it invalid, with no other response between
    int64_t lastInvalidDay = 0;  // the last of these days, counted from 1970
};

class Receipts : public Singleton<Receipts> {
public:
    Receipts();

    // Returns the account's receipts and those whose buyer is unknown, the oldest first. A receipt to which the platform
    // didn't respond comes last, so that it doesn't keep the others waiting.
    std::vector<Receipt> Of(std::string_view account) const;
    // Returns whether there is a receipt that the platform may still credit. A receipt doesn't count any more after the
    // platform has called it invalid on five days. But it is kept, and still sent after each login.
    bool hasOpenReceipt() const;
    bool hasOpenOrder() const { return !m_buyers.empty(); }
    // Adds a receipt, unless it is already stored.
    void Add(Receipt receipt);
    void Remove(std::string_view account, std::string_view token);
    void Clear(std::string_view account);
    // These two record a request, and a response that doesn't confirm the receipt.
    void NoteRequest(std::string_view token);
    void NoteResponse(std::string_view token, bool isInvalid);

    // Records that the account `buyer` has ordered something. The receipt will belong to this account, even if it
    // arrives days later, while another player is logged in.
    void NoteOrder(const std::string& buyer);
    // Removes the latest order, because the buyer has cancelled it, or the store has refused it.
    void CancelOrder();
    // Removes an order, because the store reports a failure. It doesn't say which order has failed: that may be an older
    // one, whose payment was pending. So for a few minutes, the next receipt still belongs to the latest buyer.
    void FailOrder();
    // Adds a receipt from the store. A new one completes the latest open order, and belongs to its buyer. Without an
    // open order, it belongs to `receipt.account`. Returns false for a receipt that has arrived before, which completes
    // no order.
    bool AddFromStore(Receipt receipt);

    // Returns false if the last changes couldn't be saved, for example because the disk is full. They are lost if the
    // program ends before they can be saved.
    bool isSaved() const { return m_file.isSaved(); }

private:
    struct Failure {
        std::string latestBuyer;
        int64_t time = 0;  // in Unix seconds
    };

    bool HasRecentFailure() const;
    void RemoveOrder();
    Receipt* Find(std::string_view token);
    void Read(const std::string& text);
    std::string Text() const;
    void Save();

    std::vector<Receipt> m_receipts;
    std::set<std::string> m_seenTokens;  // all receipts of this run, also those that were confirmed
    std::vector<std::string> m_buyers;   // the account of each order without a receipt, the oldest first
    Failure m_failure;                   // the first one since the latest order or receipt
    AutosavedFile m_file;
};

}  // namespace hc
