#pragma once

#include "base/function_ref.h"
#include "server/exchange.h"

#include <cstdint>
#include <initializer_list>
#include <map>
#include <memory>
#include <optional>
#include <stdexcept>
#include <string>
#include <string_view>
#include <variant>

struct sqlite3;
struct sqlite3_stmt;

namespace Server {

struct DatabaseError : std::runtime_error {
    using std::runtime_error::runtime_error;
};
struct DamagedDatabase : DatabaseError {
    using DatabaseError::DatabaseError;
};

// All that the server remembers, in one file. A statement must be a literal, so a value can only get in as a parameter.
class Database {
public:
    struct Sql {
        template<std::size_t Size> Sql(const char (&literal)[Size]) : text(literal) {}
        const char* text;
    };
    using Values = std::initializer_list<std::variant<std::int64_t, std::string_view>>;

    // One row of a result, with its columns from 0.
    class Row {
    public:
        explicit Row(sqlite3_stmt* statement) : m_statement(statement) {}
        std::int64_t Number(int column) const;
        std::string Text(int column) const;

    private:
        sqlite3_stmt* m_statement;
    };

    // A folder without a database gets one. One that cannot be used is left as it is, and the reason thrown.
    explicit Database(const std::string& folder);
    // Renames a damaged one and begins anew: each game brings back what its save holds. One of a newer server is whole,
    // and still throws. Only for who has locked the folder, because another server may have the file open.
    static Database OpenOrReplace(const std::string& folder, const Log& log);

    // On the disk when it returns; undone when the work throws.
    void Transaction(Base::FunctionRef<void()> work);

    int Run(Sql sql, Values values = {}); // gives the number of changed rows
    void Each(Sql sql, Values values, Base::FunctionRef<void(const Row&)> visit);
    // The first column of the first row
    std::optional<std::int64_t> Number(Sql sql, Values values = {});
    std::optional<std::string> Text(Sql sql, Values values = {});
    std::int64_t LastInsertedId() const;

private:
    struct Close {
        void operator()(sqlite3* connection) const;
        void operator()(sqlite3_stmt* statement) const;
    };

    void CheckOrLayOut();
    sqlite3_stmt* Prepared(Sql sql);
    void Check(int result) const;

    const std::string m_path;
    std::unique_ptr<sqlite3, Close> m_connection;
    std::map<const char*, std::unique_ptr<sqlite3_stmt, Close>> m_statements;
};

} // namespace Server
