#include "client/platform/store/Receipts.h"

#include <fcntl.h>
#include <unistd.h>

#include <algorithm>
#include <iterator>

#include "base/Debug.h"
#include "base/Files.h"
#include "client/platform/JsonText.h"
#include "stage/device/Device.h"

namespace hc {

namespace {

namespace fs = std::filesystem;
using nlohmann::json;

bool BelongsTo(const Receipt& receipt, std::string_view account) {
    return receipt.account.empty() || receipt.account == account;
}

// A new name is part of its folder: until that is on the disk too, a power cut brings the old file back.
void SyncFolder(const fs::path& path) {
    const int folder = open(path.c_str(), O_RDONLY | O_DIRECTORY | O_CLOEXEC);
    if (folder < 0) return;
    fsync(folder);  // not every file system can
    close(folder);
}

// Nobody else can open it at any moment, and it is on the disk before it takes the old one's place.
void ReplacePrivateFile(const fs::path& path, std::string_view content) {
    const fs::path next = path.string() + ".new";
    fs::create_directories(path.parent_path());
    fs::remove(next);
    const int file = open(next.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (file < 0) throw Error("Can't make the file " + next.string());
    const bool isWritten = write(file, content.data(), content.size()) == std::ssize(content) && fsync(file) == 0;
    close(file);
    if (!isWritten) throw Error("Can't write the file " + next.string());
    fs::rename(next, path);
    SyncFolder(path.parent_path());
}

}  // namespace

Receipts::Receipts() : m_file(Device::Instance().folder() / "receipts.json") {
    try {
        Read();
    } catch (const std::exception&) {
        // A person may still make something of it. The parser's own words would quote a receipt.
        Debug::LogErrorFormat("{0} is damaged, and is put aside.", m_file.string());
        std::error_code ignored;
        fs::rename(m_file, m_file.string() + ".damaged", ignored);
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
    m_openOrders = buyer == m_buyer ? m_openOrders + 1 : 1;
    m_buyer = buyer;
    Save();
}

void Receipts::CancelOrder() {
    CloseOrder();
    Save();
}

bool Receipts::TakeFromStore(Receipt receipt) {
    const bool isNew = !m_seenTokens.contains(receipt.token);
    if (m_openOrders > 0) receipt.account = m_buyer;
    if (isNew) CloseOrder();
    Add(std::move(receipt));
    return isNew;
}

void Receipts::CloseOrder() {
    if (m_openOrders > 0) --m_openOrders;
}

void Receipts::Read() {
    if (!fs::exists(m_file)) return;
    // One that can't be opened is not an empty one: the next save would write over it.
    const json kept = json::parse(ReadFile(m_file).value());
    m_buyer = JsonText(kept, "buyer");
    m_openOrders = kept.value("openOrders", 0);
    for (const json& each : kept.at("receipts")) {
        m_receipts.push_back({JsonText(each, "account"), JsonText(each, "token"), JsonText(each, "pf")});
        m_seenTokens.insert(m_receipts.back().token);
    }
}

void Receipts::Save() {
    json receipts = json::array();
    for (const Receipt& each : m_receipts) {
        receipts.push_back({{"account", each.account}, {"token", each.token}, {"pf", each.pf}});
    }
    try {
        ReplacePrivateFile(m_file,
                           JsonDump(json{{"buyer", m_buyer}, {"openOrders", m_openOrders}, {"receipts", receipts}}));
        m_isSaved = true;
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("The receipts can't be saved: {0}", exception.what());
        m_isSaved = false;
    }
}

}  // namespace hc
