/*
 * Keeps the receipts and open orders in memory and mirrors them in a JSON file: the constructor
 * reads it, and each recorded change ends in Save(), for which Text() renders the whole state.
 * NoteOrder() puts a buyer on a stack. AddFromStore() gives a new receipt to the buyer on top, or
 * to the one whom FailOrder() has remembered. From then on, NoteRequest() and NoteResponse() keep
 * the counters that Of() sorts by and hasOpenReceipt() checks, until the receipt is removed.
 */
#include "client/platform/store/Receipts.h"

#include <algorithm>
#include <cstdlib>
#include <iterator>
#include <utility>

#include "base/Clock.h"
#include "base/Find.h"
#include "client/platform/JsonText.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

using nlohmann::json;

constexpr int64_t kFailureSeconds = 5 * 60;
constexpr int64_t kSecondsPerDay = 24 * 60 * 60;
constexpr int kMostInvalidDays = 5;  // a fault of the platform should be mended by then, also after a weekend

bool BelongsTo(const Receipt& receipt, std::string_view account) {
    return receipt.account.empty() || receipt.account == account;
}

}  // namespace

Receipts::Receipts()
    : m_file(Device::Instance().folder() / "receipts.json", "The receipts", [this] { return Text(); }) {
    try {
        if (const std::optional<std::string> kept = m_file.Read()) Read(*kept);
    } catch (const std::exception&) {
        // The exception isn't logged, because its message would quote a receipt.
        m_file.PutAside();
    }
}

std::vector<Receipt> Receipts::Of(std::string_view account) const {
    std::vector<Receipt> his;
    std::ranges::copy_if(m_receipts, std::back_inserter(his),
                         [&](const Receipt& each) { return BelongsTo(each, account); });
    // The sort is stable, so receipts with equal counts stay in order of arrival: the counts 0, 2,
    // 0 give the first, the third, then the second.
    std::ranges::stable_sort(his, {}, &Receipt::unanswered);
    return his;
}

bool Receipts::hasOpenReceipt() const {
    return std::ranges::any_of(m_receipts, [](const Receipt& each) { return each.invalidDays < kMostInvalidDays; });
}

void Receipts::Add(Receipt receipt) {
    // This must come before the push_back, which moves the token away. A token that is already
    // stored keeps its old entry, with its account and counters.
    m_seenTokens.insert(receipt.token);
    if (std::ranges::count(m_receipts, receipt.token, &Receipt::token) == 0) m_receipts.push_back(std::move(receipt));
    Save();
}

void Receipts::Remove(std::string_view account, std::string_view token) {
    std::erase_if(m_receipts, [&](const Receipt& each) { return BelongsTo(each, account) && each.token == token; });
    Save();
}

void Receipts::Clear(std::string_view account) {
    // Unlike Remove(), this compares the account exactly, so clearing a named account keeps the
    // receipts whose buyer is unknown.
    std::erase_if(m_receipts, [&](const Receipt& each) { return each.account == account; });
    Save();
}

Receipt* Receipts::Find(std::string_view token) {
    return FindBy(m_receipts, &Receipt::token, token);
}

void Receipts::NoteRequest(std::string_view token) {
    if (Receipt* const receipt = Find(token)) ++receipt->unanswered;
    Save();
}

// Counts days instead of comparing dates, because the player may change the device's date.
void Receipts::NoteResponse(std::string_view token, bool isInvalid) {
    if (Receipt* const receipt = Find(token)) {
        const int64_t today = Clock::UnixSeconds() / kSecondsPerDay;
        receipt->unanswered = 0;
        if (!isInvalid) receipt->invalidDays = 0;
        // Several refusals on one day count once: refusals on the days 20000, 20000 and 20001 give
        // 1, 1 and 2. The exchange runs only for a refusal, so other responses leave
        // lastInvalidDay alone.
        if (isInvalid && std::exchange(receipt->lastInvalidDay, today) != today) ++receipt->invalidDays;
    }
    Save();
}

// --- orders

void Receipts::NoteOrder(const std::string& buyer) {
    m_buyers.push_back(buyer);
    m_failure = {};
    Save();
}

// Doesn't save; the callers do that after their other changes.
void Receipts::RemoveOrder() {
    if (!m_buyers.empty()) m_buyers.pop_back();
}

void Receipts::CancelOrder() {
    RemoveOrder();
    m_failure = {};
    Save();
}

void Receipts::FailOrder() {
    // Must read the latest buyer before RemoveOrder() drops him. With the buyers A, B, a first
    // failure remembers B and leaves A. A second one within five minutes still remembers B, and
    // leaves no order.
    if (!HasRecentFailure() && !m_buyers.empty()) m_failure = {m_buyers.back(), Clock::UnixSeconds()};
    RemoveOrder();
    Save();
}

bool Receipts::HasRecentFailure() const {
    // The absolute difference also ends the period if the clock is set back by five minutes or
    // more.
    return !m_failure.latestBuyer.empty() && std::abs(Clock::UnixSeconds() - m_failure.time) < kFailureSeconds;
}

bool Receipts::AddFromStore(Receipt receipt) {
    // Must be asked before Add(), which marks every token as seen.
    const bool isNew = !m_seenTokens.contains(receipt.token);
    if (isNew) {
        // The remembered buyer goes first, because his order is no longer on the stack. With the
        // buyers A, B and one failure, the next receipt goes to B, and RemoveOrder() then drops
        // A's entry: the failure and the receipt have ended both orders.
        if (HasRecentFailure()) {
            receipt.account = m_failure.latestBuyer;
        } else if (!m_buyers.empty()) {
            receipt.account = m_buyers.back();
        }
        RemoveOrder();
        m_failure = {};
    }
    Add(std::move(receipt));
    return isNew;
}

// Throws if the text isn't valid JSON or has no "receipts"; the constructor then puts the file
// aside.
void Receipts::Read(const std::string& text) {
    const json kept = json::parse(text);
    if (kept.contains("buyers")) {
        m_buyers = kept["buyers"].get<std::vector<std::string>>();
    } else {
        // Older versions saved only one buyer, and the number of his orders.
        m_buyers.assign(kept.value("openOrders", size_t{0}), JsonText(kept, "buyer"));
    }
    for (const json& each : kept.at("receipts")) {
        m_receipts.push_back({.account = JsonText(each, "account"),
                              .token = JsonText(each, "token"),
                              .pf = JsonText(each, "pf"),
                              .unanswered = each.value("unanswered", 0),
                              .invalidDays = each.value("invalidDays", 0),
                              .lastInvalidDay = each.value("lastInvalidDay", int64_t{0})});
        // Without this, a receipt that the store repeats after a restart would count as new and
        // use up an open order.
        m_seenTokens.insert(m_receipts.back().token);
    }
    if (kept.contains("failure")) {
        const json& failure = kept["failure"];
        m_failure = {JsonText(failure, "latestBuyer"), failure.at("time").get<int64_t>()};
    }
}

std::string Receipts::Text() const {
    json receipts = json::array();
    for (const Receipt& each : m_receipts) {
        receipts.push_back({{"account", each.account},
                            {"token", each.token},
                            {"pf", each.pf},
                            {"unanswered", each.unanswered},
                            {"invalidDays", each.invalidDays},
                            {"lastInvalidDay", each.lastInvalidDay}});
    }
    json all = {{"buyers", m_buyers}, {"receipts", receipts}};
    // An expired failure isn't written, so Read() treats this key as optional.
    if (HasRecentFailure()) all["failure"] = {{"latestBuyer", m_failure.latestBuyer}, {"time", m_failure.time}};
    return JsonDump(all);
}

void Receipts::Save() {
    m_file.MarkChanged();
    m_file.Save();
}

}  // namespace hc
