#include "standin/accounts/AccountStore.h"

#include <sqlite3.h>

#include "base/Errors.h"
#include "base/Format.h"

namespace hc::standin {

namespace {

constexpr const char* kLayout = R"(
    PRAGMA busy_timeout = 2000;
    PRAGMA journal_mode = WAL;
    PRAGMA synchronous = NORMAL;
    CREATE TABLE IF NOT EXISTS logins (
        account INTEGER PRIMARY KEY AUTOINCREMENT, open_id TEXT UNIQUE, salt TEXT, rounds INTEGER, hash TEXT);
    CREATE TABLE IF NOT EXISTS players (id INTEGER PRIMARY KEY, name TEXT COLLATE NOCASE, record BLOB);
    CREATE INDEX IF NOT EXISTS players_by_name ON players (name);
    CREATE TABLE IF NOT EXISTS guide_steps (player INTEGER PRIMARY KEY, step INTEGER);
    CREATE TABLE IF NOT EXISTS receipts (token TEXT PRIMARY KEY, player INTEGER);
)";

struct Blob {
    std::string bytes;
};

void Check(sqlite3* file, int result) {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    throw Error(Format("The file of accounts fails: {0}", sqlite3_errmsg(file)));
}

}  // namespace

// One statement, run up to its first row. Values reach it as parameters only. It holds the store's lock.
class AccountStore::Query {
public:
    template <class... Values>
    Query(AccountStore& store, const char* text, const Values&... values)
        : m_lock(store.m_lock), m_file(store.m_file.get()) {
        sqlite3_stmt* statement = nullptr;
        Check(m_file, sqlite3_prepare_v2(m_file, text, -1, &statement, nullptr));
        m_statement.reset(statement);
        [[maybe_unused]] int place = 0;
        (Check(m_file, Bind(++place, values)), ...);
        const int result = sqlite3_step(statement);
        Check(m_file, result);
        hasRow = result == SQLITE_ROW;
    }

    uint64_t Number(int column) const { return static_cast<uint64_t>(sqlite3_column_int64(m_statement.get(), column)); }
    std::string Bytes(int column) const {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement.get(), column));
        return {bytes, bytes + sqlite3_column_bytes(m_statement.get(), column)};
    }
    uint64_t newRow() const { return static_cast<uint64_t>(sqlite3_last_insert_rowid(m_file)); }

    bool hasRow = false;

private:
    int Bind(int place, uint64_t number) {
        return sqlite3_bind_int64(m_statement.get(), place, static_cast<int64_t>(number));
    }
    int Bind(int place, const std::string& text) {
        return sqlite3_bind_text64(m_statement.get(), place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
    }
    int Bind(int place, const Blob& blob) {
        return sqlite3_bind_blob64(m_statement.get(), place, blob.bytes.data(), blob.bytes.size(), SQLITE_TRANSIENT);
    }

    const std::lock_guard<std::recursive_mutex> m_lock;
    sqlite3* const m_file;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> m_statement{nullptr, sqlite3_finalize};
};

AccountStore::AccountStore(const std::filesystem::path& file) : m_file(nullptr, sqlite3_close) {
    if (file.has_parent_path()) std::filesystem::create_directories(file.parent_path());
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(file.empty() ? ":memory:" : file.c_str(), &opened);
    m_file.reset(opened);
    Check(opened, result);
    Check(opened, sqlite3_exec(opened, kLayout, nullptr, nullptr, nullptr));
}

std::optional<AccountStore::Login> AccountStore::FindLogin(const std::string& openId) {
    const Query query(*this, "SELECT account, salt, rounds, hash FROM logins WHERE open_id = ?", openId);
    if (!query.hasRow) return std::nullopt;
    return Login{query.Number(0), query.Bytes(1), static_cast<int>(query.Number(2)), query.Bytes(3)};
}

uint64_t AccountStore::AddLogin(const std::string& openId, const Login& login) {
    const Query query(*this, "INSERT INTO logins (open_id, salt, rounds, hash) VALUES (?, ?, ?, ?)", openId, login.salt,
                      static_cast<uint64_t>(login.rounds), login.hash);
    return query.newRow();
}

std::optional<msg::PlayerInfo> AccountStore::Load(PlayerId player) {
    const Query query(*this, "SELECT record FROM players WHERE id = ?", player);
    if (!query.hasRow) return std::nullopt;
    return Decode<msg::PlayerInfo>(query.Bytes(0));
}

void AccountStore::Save(const msg::PlayerInfo& info) {
    Query(*this, "REPLACE INTO players VALUES (?, ?, ?)", info.acc_id, info.name, Blob{Encode(info)});
}

void AccountStore::SaveCredited(const msg::PlayerInfo& info, const std::string& receipt) {
    const std::lock_guard lock(m_lock);
    Query(*this, "BEGIN");
    try {
        Query(*this, "INSERT INTO receipts VALUES (?, ?)", receipt, info.acc_id);
        Save(info);
        Query(*this, "COMMIT");
    } catch (const Error&) {
        sqlite3_exec(m_file.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        throw;
    }
}

bool AccountStore::IsCredited(const std::string& receipt) {
    return Query(*this, "SELECT 1 FROM receipts WHERE token = ?", receipt).hasRow;
}

PlayerId AccountStore::FindByName(const std::string& name) {
    const Query query(*this, "SELECT id FROM players WHERE name = ? AND name != ''", name);
    return query.hasRow ? query.Number(0) : 0;
}

void AccountStore::NoteGuideStep(PlayerId player, uint32_t step) {
    Query(*this, "REPLACE INTO guide_steps VALUES (?, ?)", player, uint64_t{step});
}

uint32_t AccountStore::LastGuideStep(PlayerId player) {
    const Query query(*this, "SELECT step FROM guide_steps WHERE player = ?", player);
    return query.hasRow ? static_cast<uint32_t>(query.Number(0)) : 0;
}

}  // namespace hc::standin
