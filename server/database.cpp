/*
 * Opens the SQLite file of a folder, lays out its tables when it is new, and runs statements on
 * it. Run, Number and Text all go through Each, which binds the values, steps through the rows and
 * leaves it to Check to turn a bad result code into an exception. Compiled statements are kept
 * with the connection, so a visitor must not run the very statement whose rows it is visiting.
 * OpenOrReplace adds a second attempt for a damaged file.
 */
#include "server/database.h"

#include "base/disk.h"

#include <sqlite3.h>

namespace Server {

// Goes with the user_version that ends the layout, and both must change together. A file with
// tables and a lower number is refused, not upgraded.
constexpr std::int64_t LayoutVersion = 1;

// Erasing a player takes along all that refers to them. Tokens stay, so that their bearers learn what has happened.
constexpr const char* Layout = R"(
    CREATE TABLE players (id TEXT PRIMARY KEY, customer TEXT NOT NULL UNIQUE, erase_at INTEGER);
    CREATE TABLE refresh_tokens (hash TEXT PRIMARY KEY, player TEXT NOT NULL);
    CREATE TABLE access_tokens (hash TEXT PRIMARY KEY, player TEXT NOT NULL, expires INTEGER NOT NULL);
    CREATE TABLE networks (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, network TEXT NOT NULL, user TEXT NOT NULL,
        PRIMARY KEY (player, network), UNIQUE (network, user));
    CREATE TABLE consents (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, consent TEXT NOT NULL, version TEXT NOT NULL,
        answer INTEGER NOT NULL, time INTEGER NOT NULL, PRIMARY KEY (player, consent));
    CREATE TABLE games (player TEXT PRIMARY KEY REFERENCES players ON DELETE CASCADE, game TEXT NOT NULL);
    CREATE TABLE operations (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, id INTEGER NOT NULL, time INTEGER NOT NULL,
        type TEXT NOT NULL, PRIMARY KEY (player, id, time, type)) WITHOUT ROWID;
    CREATE TABLE event_scores (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, event TEXT NOT NULL, score INTEGER NOT NULL,
        PRIMARY KEY (player, event));
    CREATE TABLE event_claims (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, event TEXT NOT NULL, tier INTEGER NOT NULL,
        time INTEGER NOT NULL, PRIMARY KEY (player, event, tier));
    CREATE TABLE purchases (
        id TEXT PRIMARY KEY, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, receipt TEXT NOT NULL UNIQUE,
        product TEXT NOT NULL, time INTEGER NOT NULL,
        is_asked_for INTEGER NOT NULL DEFAULT 0, is_consumed INTEGER NOT NULL DEFAULT 0);
    CREATE TABLE letters (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, id TEXT NOT NULL, received INTEGER NOT NULL,
        read INTEGER NOT NULL DEFAULT 0, PRIMARY KEY (player, id));
    CREATE TABLE feed_positions (
        player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, feed TEXT NOT NULL, position INTEGER NOT NULL,
        PRIMARY KEY (player, feed));
    CREATE TABLE analytics (
        number INTEGER PRIMARY KEY, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE, id TEXT NOT NULL,
        event TEXT NOT NULL, UNIQUE (player, id));
    CREATE TABLE game_logs (
        id INTEGER PRIMARY KEY AUTOINCREMENT, player TEXT NOT NULL REFERENCES players ON DELETE CASCADE,
        text TEXT NOT NULL);
    PRAGMA user_version = 1;
)";

std::int64_t Database::Row::Number(int column) const { return sqlite3_column_int64(m_statement, column); }

std::string Database::Row::Text(int column) const {
    // The text is fetched before its size, because sqlite3_column_bytes counts the form to which
    // the value was last converted. NULL comes out as empty text.
    const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(m_statement, column));
    return text ? std::string(text, std::size_t(sqlite3_column_bytes(m_statement, column))) : "";
}

// sqlite3_close refuses while statements are left. m_statements is declared behind m_connection,
// so it is destroyed first.
void Database::Close::operator()(sqlite3* connection) const { sqlite3_close(connection); }
void Database::Close::operator()(sqlite3_stmt* statement) const { sqlite3_finalize(statement); }

static std::string PathIn(const std::string& folder) { return folder + "/state.sqlite"; }

// With the files in which SQLite may have kept the last changes. They would be taken for the next database's.
static std::string SetAside(const std::string& path) {
    std::string name;
    // The empty name lets the loop run at least once. If .unreadable1 is there already, the files
    // go to .unreadable2.
    for (int number = 1; name.empty() || !Base::Disk::isMissing(name); ++number) {
        name = path + ".unreadable" + std::to_string(number);
    }
    // The main file moves last. If a companion cannot be moved, the damaged database is still at
    // its path, and no new one begins beside old changes.
    for (const char* companion : {"-wal", "-shm", "-journal"}) {
        if (!Base::Disk::isMissing(path + companion) && !Base::Disk::rename(path + companion, name + companion))
            return "";
    }
    return Base::Disk::rename(path, name) ? name : "";
}

Database Database::OpenOrReplace(const std::string& folder, const Log& log) {
    try {
        // When this throws, the members already made are destroyed before the handler runs, so the
        // connection is closed by the time its files are renamed.
        return Database(folder);
    } catch (const DamagedDatabase& damage) {
        const std::string name = SetAside(PathIn(folder));
        if (name.empty()) throw;
        log(damage.what() + (". It is kept as " + name));
    }
    // Stands outside the handler: if the new database fails as well, that goes to the caller
    // instead of a second replacement.
    return Database(folder);
}

Database::Database(const std::string& folder) : m_path(PathIn(folder)) {
    sqlite3* connection = nullptr;
    const int opened = sqlite3_open(m_path.c_str(), &connection);
    // SQLite usually hands out a connection even when opening fails. It is taken over before the
    // check, which needs it for the message, and is closed if the check throws.
    m_connection.reset(connection);
    Check(opened);
    sqlite3_busy_timeout(connection, 2000); // an erasure is scheduled from outside, while the server runs
    Run("PRAGMA synchronous = FULL");
    // Holds for this connection only, and without it the cascades of the layout do nothing. SQLite
    // ignores it inside a transaction, so it comes before the one below.
    Run("PRAGMA foreign_keys = ON");
    Run("PRAGMA secure_delete = ON");
    Transaction([this] { CheckOrLayOut(); });
    // SQLite cannot change to WAL inside a transaction. The mode also stays in the file, so it is
    // set only once the file has proved to be the server's.
    Run("PRAGMA journal_mode = WAL");
}

void Database::CheckOrLayOut() {
    const std::int64_t version = Number("PRAGMA user_version").value_or(0);
    // Comes before the search for damage and throws the plain error, so OpenOrReplace does not
    // rename such a file.
    if (version > LayoutVersion) throw DatabaseError("The database " + m_path + " was written by a newer server");
    if (const std::string verdict = Text("PRAGMA quick_check").value_or(""); verdict != "ok") {
        throw DamagedDatabase("The database " + m_path + " is damaged: " + verdict);
    }
    if (version == LayoutVersion) return;
    // A new file has version 0 and an empty schema. Version 0 with a table in it belongs to some
    // other program.
    if (Number("SELECT 1 FROM sqlite_schema")) throw DatabaseError("The database " + m_path + " is not the server's");
    // The layout is many statements, of which sqlite3_prepare_v2 would compile only the first. Its
    // version is set in the same transaction, so a half-made layout is undone with it.
    Check(sqlite3_exec(m_connection.get(), Layout, nullptr, nullptr, nullptr));
}

void Database::Check(int result) const {
    if (result == SQLITE_OK || result == SQLITE_DONE) return;
    // The message is that of the latest call on the connection, so a result must be checked before
    // the next call.
    const std::string reason = sqlite3_errmsg(m_connection.get());
    if (result == SQLITE_CORRUPT || result == SQLITE_NOTADB) {
        throw DamagedDatabase("The database " + m_path + " is damaged: " + reason);
    }
    throw DatabaseError("The database " + m_path + " cannot be used: " + reason);
}

void Database::Transaction(Base::FunctionRef<void()> work) {
    // Takes the write lock at once, so that waiting for another writer happens here and not
    // halfway through the work. Transactions do not nest: a BEGIN inside another fails.
    Run("BEGIN IMMEDIATE");
    try {
        work();
        Run("COMMIT");
    } catch (...) {
        sqlite3_exec(m_connection.get(), "ROLLBACK", nullptr, nullptr, nullptr); // some errors have done it already
        throw;
    }
}

sqlite3_stmt* Database::Prepared(Sql sql) {
    // The key is the address of the literal, not its text. An entry left empty by a failed
    // compilation is tried again at the next use.
    auto& statement = m_statements[sql.text];
    if (!statement) {
        sqlite3_stmt* made = nullptr;
        Check(sqlite3_prepare_v2(m_connection.get(), sql.text, -1, &made, nullptr));
        statement.reset(made);
    }
    return statement.get();
}

void Database::Each(Sql sql, Values values, Base::FunctionRef<void(const Row&)> visit) {
    sqlite3_stmt* const statement = Prepared(sql);
    // Resets the statement on every way out, also when `visit` throws. Otherwise the next binding
    // to it would fail.
    const std::unique_ptr<sqlite3_stmt, int (*)(sqlite3_stmt*)> reset(statement, sqlite3_reset);
    // Parameters count from 1. Bindings outlive a reset, so a call with too few values would run
    // with some from an earlier call.
    int place = 0;
    for (const auto& value : values) {
        if (const auto* text = std::get_if<std::string_view>(&value)) {
            const char* const bytes = text->empty() ? "" : text->data(); // null would be NULL
            // SQLITE_STATIC makes no copy: the caller's bytes must stay in place until the
            // stepping is done.
            Check(sqlite3_bind_text64(statement, ++place, bytes, text->size(), SQLITE_STATIC, SQLITE_UTF8));
        } else {
            Check(sqlite3_bind_int64(statement, ++place, std::get<std::int64_t>(value)));
        }
    }
    int result = 0;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) visit(Row(statement));
    Check(result);
}

int Database::Run(Sql sql, Values values) {
    Each(sql, values, [](const Row&) {});
    // An ignored INSERT or an UPDATE that matches nothing gives 0, by which callers tell a first
    // time from a repetition. Rows deleted by a cascade are not counted.
    return sqlite3_changes(m_connection.get());
}

std::optional<std::int64_t> Database::Number(Sql sql, Values values) {
    std::optional<std::int64_t> first;
    Each(sql, values, [&](const Row& row) {
        // The result is empty only when there is no row; a NULL in the first one gives 0. Further
        // rows are still stepped through.
        if (!first) first = row.Number(0);
    });
    return first;
}

std::optional<std::string> Database::Text(Sql sql, Values values) {
    std::optional<std::string> first;
    Each(sql, values, [&](const Row& row) {
        if (!first) first = row.Text(0);
    });
    return first;
}

std::int64_t Database::LastInsertedId() const { return sqlite3_last_insert_rowid(m_connection.get()); }

} // namespace Server
