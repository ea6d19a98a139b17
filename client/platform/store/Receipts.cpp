#include "client/platform/store/Receipts.h"

#include <algorithm>
#include <iterator>

#include "client/platform/JsonText.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

using nlohmann::json;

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
    return his;
}

void Receipts::Add(Receipt receipt) {
    m_seenTokens.insert(receipt.token);
    if (std::ranges::count(m_receipts, receipt.token, &Receipt::token) == 0) m_receipts.push_back(std::move(receipt));
    Save();
}

void Receipts::Remove(std::string_view account, std::string_view token) {
    std::erase_if(m_receipts, [&](const Receipt& each) { return BelongsTo(each, account) && each.token == token; });
    Save();
}

void Receipts::Clear(std::string_view account) {
    std::erase_if(m_receipts, [&](const Receipt& each) { return each.account == account; });
    Save();
}

void Receipts::NoteOrder(const std::string& buyer) {
    m_buyers.push_back(buyer);
    Save();
}

void Receipts::CancelOrder() {
    if (!m_buyers.empty()) m_buyers.pop_back();
    Save();
}

bool Receipts::AddFromStore(Receipt receipt) {
    const bool isNew = !m_seenTokens.contains(receipt.token);
    if (isNew && !m_buyers.empty()) {
        receipt.account = m_buyers.back();
        m_buyers.pop_back();
    }
    Add(std::move(receipt));
    return isNew;
}

void Receipts::Read(const std::string& text) {
    const json kept = json::parse(text);
    if (kept.contains("buyers")) {
        m_buyers = kept["buyers"].get<std::vector<std::string>>();
    } else {
        // Older versions saved only one buyer, and the number of his orders.
        m_buyers.assign(kept.value("openOrders", size_t{0}), JsonText(kept, "buyer"));
    }
    for (const json& each : kept.at("receipts")) {
        m_receipts.push_back({JsonText(each, "account"), JsonText(each, "token"), JsonText(each, "pf")});
        m_seenTokens.insert(m_receipts.back().token);
    }
}

std::string Receipts::Text() const {
    json receipts = json::array();
    for (const Receipt& each : m_receipts) {
        receipts.push_back({{"account", each.account}, {"token", each.token}, {"pf", each.pf}});
    }
    return JsonDump(json{{"buyers", m_buyers}, {"receipts", receipts}});
}

void Receipts::Save() {
    m_file.MarkChanged();
    m_file.Save();
}

}  // namespace hc
