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

void Receipts::set_buyer(std::string account) {
    m_buyer = std::move(account);
    Save();
}

void Receipts::Read() {
    const std::optional<std::string> text = ReadFile(m_file);
    if (!text) return;
    const json kept = json::parse(*text);
    m_buyer = JsonText(kept, "buyer");
    for (const json& each : kept.at("receipts")) {
        m_receipts.push_back({JsonText(each, "account"), JsonText(each, "token"), JsonText(each, "pf")});
    }
}

void Receipts::Save() {
    json receipts = json::array();
    for (const Receipt& each : m_receipts) {
        receipts.push_back({{"account", each.account}, {"token", each.token}, {"pf", each.pf}});
    }
    try {
        ReplacePrivateFile(m_file, JsonDump(json{{"buyer", m_buyer}, {"receipts", receipts}}));
        m_isSaved = true;
    } catch (const std::exception& exception) {
        Debug::LogErrorFormat("The receipts can't be saved: {0}", exception.what());
        m_isSaved = false;
    }
}

}  // namespace hc
