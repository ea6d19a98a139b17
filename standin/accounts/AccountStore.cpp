#include "standin/accounts/AccountStore.h"

#include <fcntl.h>
#include <locale.h>
#include <sqlite3.h>
#include <sys/stat.h>
#include <unistd.h>
#include <wctype.h>

#include <cerrno>

#include "base/Debug.h"
#include "base/Errors.h"
#include "base/Files.h"
#include "stage/text/Utf8.h"

namespace hc::standin {

namespace {

// All tables exist twice. Those of `disk` are in the file. Those of `main` are in memory, and hold the rows that must
// still be written to the file.
constexpr const char* kSchema = R"(
    CREATE TABLE IF NOT EXISTS {0}.logins (
        account INTEGER PRIMARY KEY, open_id TEXT UNIQUE, salt TEXT, rounds INTEGER, hash TEXT);
    CREATE TABLE IF NOT EXISTS {0}.players (id INTEGER PRIMARY KEY, name TEXT, record BLOB);
    CREATE TABLE IF NOT EXISTS {0}.guide_steps (player INTEGER PRIMARY KEY, step INTEGER);
    CREATE TABLE IF NOT EXISTS {0}.receipts (token TEXT PRIMARY KEY, player INTEGER);
)";
constexpr const char* kUnionViews = R"(
    PRAGMA temp_store = MEMORY;
    CREATE TEMP VIEW all_logins AS SELECT * FROM main.logins UNION ALL SELECT * FROM disk.logins;
    CREATE TEMP VIEW all_players AS SELECT * FROM main.players
        UNION ALL SELECT * FROM disk.players WHERE id NOT IN (SELECT id FROM main.players);
    CREATE TEMP VIEW all_guide_steps AS SELECT * FROM main.guide_steps
        UNION ALL SELECT * FROM disk.guide_steps WHERE player NOT IN (SELECT player FROM main.guide_steps);
    CREATE TEMP VIEW all_receipts AS SELECT * FROM main.receipts UNION ALL SELECT * FROM disk.receipts;
)";
constexpr const char* kWrite = R"(
    BEGIN;
    INSERT INTO disk.logins SELECT * FROM main.logins;
    REPLACE INTO disk.players SELECT * FROM main.players;
    REPLACE INTO disk.guide_steps SELECT * FROM main.guide_steps;
    INSERT INTO disk.receipts SELECT * FROM main.receipts;
    DELETE FROM main.logins;
    DELETE FROM main.players;
    DELETE FROM main.guide_steps;
    DELETE FROM main.receipts;
    COMMIT;
)";
constexpr const char* kMemory = ":memory:";
constexpr std::chrono::seconds kQuietTime{5};  // without a change, before a checkpoint

struct Blob {
    std::string bytes;
};

struct DamagedFile {};

void Check(sqlite3* database, int result) {
    if (result == SQLITE_OK || result == SQLITE_ROW || result == SQLITE_DONE) return;
    throw Error(Format("The accounts' database reports an error: {0}", sqlite3_errmsg(database)));
}

void Run(sqlite3* database, const std::string& statements) {
    Check(database, sqlite3_exec(database, statements.c_str(), nullptr, nullptr, nullptr));
}

// Reads the next letter of a name, and converts it to upper case, in every alphabet. SQLite's NOCASE knows only A to Z.
wint_t ReadCapital(std::string_view name, size_t& offset) {
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    const char32_t letter = ReadCharacter(name, offset);
    return letters ? towupper_l(letter, letters) : towupper(letter);
}

// Compares two names without regard to case, for SQLite. Stops at the first difference, so that a very long name in a
// request takes little time: it is compared with every player's name.
int CompareNames(void*, int length, const void* text, int otherLength, const void* otherText) {
    const std::string_view name(static_cast<const char*>(text), static_cast<size_t>(length));
    const std::string_view other(static_cast<const char*>(otherText), static_cast<size_t>(otherLength));
    size_t at = 0, otherAt = 0;
    while (at < name.size() && otherAt < other.size()) {
        const wint_t letter = ReadCapital(name, at), otherLetter = ReadCapital(other, otherAt);
        if (letter != otherLetter) return letter < otherLetter ? -1 : 1;
    }
    return (at < name.size()) - (otherAt < other.size());
}

void PutAside(const std::filesystem::path& path) {
    Debug::LogErrorFormat("{0} is damaged, so it is renamed to {0}.damaged.", path.string());
    std::error_code ignored;
    const std::filesystem::path aside = path.string() + ".damaged";
    MakeNameFree(aside);
    std::filesystem::rename(path, aside, ignored);
}

bool IsDamage(int result) {
    return result == SQLITE_NOTADB || result == SQLITE_CORRUPT;
}

// Detaches `disk`, but doesn't copy the journal's content into the file, which SQLite would do otherwise. They may not
// belong together.
void DetachUnchanged(sqlite3* database) {
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 1, nullptr);
    sqlite3_exec(database, "DETACH disk", nullptr, nullptr, nullptr);
    sqlite3_db_config(database, SQLITE_DBCONFIG_NO_CKPT_ON_CLOSE, 0, nullptr);
}

// Lets only the file's owner read and write it, because it identifies the players. SQLite gives its journals the same
// permissions.
void RestrictPermissions(const std::filesystem::path& path) {
    const int made = open(path.c_str(), O_WRONLY | O_CREAT | O_EXCL | O_CLOEXEC, S_IRUSR | S_IWUSR);
    if (made >= 0) close(made);
    std::error_code ignored;
    std::filesystem::permissions(path, std::filesystem::perms::owner_read | std::filesystem::perms::owner_write,
                                 ignored);
}

}  // namespace

// One SQL statement, run up to its first row. Values are passed only as parameters, never as part of the text. Holds
// the store's lock for as long as it exists.
class AccountStore::Query {
public:
    template <class... Values>
    Query(AccountStore& store, const char* text, const Values&... values)
        : m_lock(store.m_lock), m_database(store.m_database.get()) {
        sqlite3_stmt* statement = nullptr;
        Check(m_database, sqlite3_prepare_v2(m_database, text, -1, &statement, nullptr));
        m_statement.reset(statement);
        [[maybe_unused]] int place = 0;
        (Check(m_database, Bind(++place, values)), ...);
        const int result = sqlite3_step(statement);
        Check(m_database, result);
        hasRow = result == SQLITE_ROW;
    }

    uint64_t Number(int column) const { return static_cast<uint64_t>(sqlite3_column_int64(m_statement.get(), column)); }
    std::string Bytes(int column) const {
        const auto* bytes = static_cast<const char*>(sqlite3_column_blob(m_statement.get(), column));
        return {bytes, bytes + sqlite3_column_bytes(m_statement.get(), column)};
    }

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
    sqlite3* const m_database;
    std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> m_statement{nullptr, sqlite3_finalize};
};

AccountStore::AccountStore(const std::filesystem::path& file)
    : m_path(file.empty() ? kMemory : file), m_database(nullptr, sqlite3_close) {
    sqlite3* opened = nullptr;
    const int result = sqlite3_open(kMemory, &opened);
    m_database.reset(opened);
    Check(opened, result);
    sqlite3_busy_timeout(opened, 2000);
    // With exclusive locking, no other program can open the file. SQLite then needs no extra file for reading, so
    // reading works even on a full disk.
    Run(opened, "PRAGMA locking_mode = EXCLUSIVE");
    Check(opened, sqlite3_create_collation(opened, "LETTERS", SQLITE_UTF8, nullptr, CompareNames));
    Run(opened, Format(kSchema, "main"));
    OpenDisk();
    Run(opened, kUnionViews);
}

AccountStore::~AccountStore() {
    m_nextTry = {};
    Flush();
    if (m_isWaiting) Debug::LogError("The last changes to the accounts are lost, because they couldn't be saved.");
}

// ---- the file

void AccountStore::OpenDisk() {
    std::error_code ignored;
    if (m_path.has_parent_path()) std::filesystem::create_directories(m_path.parent_path(), ignored);
    if (std::filesystem::is_directory(m_path, ignored)) PutAside(m_path);
    int result = Attach(m_path);
    const std::filesystem::path journal = m_path.string() + "-wal";
    if (IsDamage(result) && std::filesystem::exists(journal, ignored)) {
        // If the file was restored after a crash, the journal belongs to the one that it has replaced.
        PutAside(journal);
        result = Attach(m_path);
    }
    if (IsDamage(result)) {
        PutAside(m_path);
        result = Attach(m_path);
    }
    m_hasDisk = result == SQLITE_OK;
    if (!m_hasDisk) Attach(kMemory);
    m_checkpoint = Clock::Now() + kQuietTime;
    // If the file has accounts, the server must not start without them: new accounts would get numbers that are taken,
    // and later overwrite those records.
    const bool hasAccounts = std::filesystem::file_size(m_path, ignored) > 0 && !ignored;
    if (m_hasDisk || !hasAccounts) return;
    const bool mayChange = eaccess(m_path.c_str(), R_OK | W_OK) == 0;
    const bool isReadOnly = !mayChange && errno == EROFS;
    throw Error(Format(mayChange    ? "{0} can't be opened, or another program uses it."
                       : isReadOnly ? "{0} can't be opened, because its storage can only be read."
                                    : "{0} can't be opened, because this user may not read and change it.",
                       m_path.string()));
}

// Attaches a file as `disk`. Returns SQLite's result; unless that is SQLITE_OK, nothing is attached.
int AccountStore::Attach(const std::string& file) {
    if (file != kMemory) RestrictPermissions(file);
    try {
        Query(*this, "ATTACH ? AS disk", file);
        Run(m_database.get(), "PRAGMA disk.journal_mode = WAL");
        if (Query(*this, "PRAGMA disk.quick_check(1)").Bytes(0) != "ok") throw DamagedFile();
        Run(m_database.get(), Format(kSchema, "disk"));
        return SQLITE_OK;
    } catch (const DamagedFile&) {
        DetachUnchanged(m_database.get());
        return SQLITE_CORRUPT;
    } catch (const Error&) {
        const int result = sqlite3_errcode(m_database.get());
        DetachUnchanged(m_database.get());
        return result;
    }
}

void AccountStore::Flush() {
    const std::lock_guard lock(m_lock);
    if (m_isWaiting && Clock::Now() >= m_nextTry) Write();
    if (m_checkpoint && Clock::Now() >= *m_checkpoint) Checkpoint();
}

void AccountStore::Write() {
    try {
        if (!m_hasDisk) {
            Run(m_database.get(), "DETACH disk");
            OpenDisk();
        }
        if (!m_hasDisk) throw Error("Their file can't be created or locked.");
        // Only a purchase is worth waiting for the disk. A power cut can undo other recent changes.
        const bool hasPurchase = Query(*this, "SELECT 1 FROM main.receipts").hasRow;
        Run(m_database.get(), Format("PRAGMA disk.synchronous = {0}", hasPurchase ? "FULL" : "NORMAL"));
        Run(m_database.get(), kWrite);
        m_isWaiting = m_hasSaveError = false;
        m_checkpoint = Clock::Now() + kQuietTime;
    } catch (const Error& error) {
        sqlite3_exec(m_database.get(), "ROLLBACK", nullptr, nullptr, nullptr);
        if (!m_hasSaveError)
            Debug::LogErrorFormat("The accounts can't be saved, so they stay in memory: {0}", error.what());
        m_hasSaveError = true;
        m_nextTry = Clock::Now() + std::chrono::seconds(1);
    }
}

// Copies the journal's content into the file, and empties the journal.
void AccountStore::Checkpoint() {
    const int result =
        sqlite3_wal_checkpoint_v2(m_database.get(), "disk", SQLITE_CHECKPOINT_TRUNCATE, nullptr, nullptr);
    m_checkpoint.reset();
    if (result != SQLITE_OK) m_checkpoint = Clock::Now() + kQuietTime;  // nothing is lost, but the disk may be full
}

template <class... Values>
void AccountStore::Keep(const char* text, const Values&... values) {
    const std::lock_guard lock(m_lock);
    Query(*this, text, values...);
    m_isWaiting = true;
    Flush();
}

// ---- queries and changes

std::optional<AccountStore::Login> AccountStore::FindLogin(const std::string& openId) {
    // E-mail addresses are compared without regard to case, because players forget how they wrote theirs. An exact
    // match comes first, since old files may have two addresses that differ only in case.
    const Query query(*this,
                      "SELECT account, salt, rounds, hash FROM all_logins WHERE open_id = ?1 OR "
                      "(?1 LIKE '%@%' AND open_id = ?1 COLLATE NOCASE) ORDER BY open_id != ?1 LIMIT 1",
                      openId);
    if (!query.hasRow) return std::nullopt;
    return Login{query.Number(0), query.Bytes(1), static_cast<int>(query.Number(2)), query.Bytes(3)};
}

uint64_t AccountStore::AddLogin(const std::string& openId, const Login& login) {
    const std::lock_guard lock(m_lock);
    // A repaired file may have clubs whose logins are lost. Their numbers are taken, too.
    const uint64_t account = Query(*this,
                                   "SELECT IFNULL(MAX(account), 0) + 1 FROM (SELECT account FROM all_logins "
                                   "UNION ALL SELECT id & ? FROM all_players)",
                                   AccountOf(~PlayerId{0}))
                                 .Number(0);
    Keep("INSERT INTO main.logins VALUES (?, ?, ?, ?, ?)", account, openId, login.salt,
         static_cast<uint64_t>(login.rounds), login.hash);
    return account;
}

std::optional<msg::PlayerInfo> AccountStore::Load(PlayerId player) {
    const Query query(*this, "SELECT record FROM all_players WHERE id = ?", player);
    if (!query.hasRow) return std::nullopt;
    try {
        return Decode<msg::PlayerInfo>(query.Bytes(0));
    } catch (const FormatError& error) {
        Debug::LogErrorFormat("The record of player {0} is damaged, so he can't play. {1}", player, error.what());
        throw;
    }
}

void AccountStore::Save(const msg::PlayerInfo& info) {
    Keep("REPLACE INTO main.players VALUES (?, ?, ?)", info.acc_id, info.name, Blob{Encode(info)});
}

void AccountStore::SaveCredited(const msg::PlayerInfo& info, const std::string& receipt) {
    const std::lock_guard lock(m_lock);
    if (IsCredited(receipt)) throw Error("This receipt was already credited.");
    // Only puts the receipt into memory. Save() then writes it together with the record.
    Query(*this, "INSERT INTO main.receipts VALUES (?, ?)", receipt, info.acc_id);
    Save(info);
}

bool AccountStore::IsCredited(const std::string& receipt) {
    return Query(*this, "SELECT 1 FROM all_receipts WHERE token = ?", receipt).hasRow;
}

bool AccountStore::hasPlayers() {
    return Query(*this, "SELECT 1 FROM all_players").hasRow;
}

PlayerId AccountStore::FindByName(const std::string& name) {
    // An exact match comes first, because old files may have two names that differ only in the case of a letter outside
    // A to Z, such as "é" and "É".
    const Query query(*this,
                      "SELECT id FROM all_players WHERE name = ?1 COLLATE LETTERS AND name != '' "
                      "ORDER BY name != ?1 COLLATE BINARY LIMIT 1",
                      name);
    return query.hasRow ? query.Number(0) : 0;
}

void AccountStore::NoteGuideStep(PlayerId player, uint32_t step) {
    Keep("REPLACE INTO main.guide_steps VALUES (?, ?)", player, uint64_t{step});
}

uint32_t AccountStore::LastGuideStep(PlayerId player) {
    const Query query(*this, "SELECT step FROM all_guide_steps WHERE player = ?", player);
    return query.hasRow ? static_cast<uint32_t>(query.Number(0)) : 0;
}

}  // namespace hc::standin
