// The receipts that a store has made out and the platform server hasn't confirmed yet. They are worth money, so each
// change goes to the disk at once, into a file that only the user can read.
#pragma once

#include <filesystem>
#include <string>
#include <string_view>
#include <vector>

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

    // Who has sent the store a wish that isn't answered yet. Its receipt may come when he is long gone.
    const std::string& buyer() const { return m_buyer; }
    void set_buyer(std::string account);

    // False while the disk refuses: what is held then lasts only as long as the run.
    bool isSaved() const { return m_isSaved; }

private:
    void Read();
    void Save();

    const std::filesystem::path m_file;
    std::vector<Receipt> m_receipts;
    std::string m_buyer;
    bool m_isSaved = true;
};

}  // namespace hc
