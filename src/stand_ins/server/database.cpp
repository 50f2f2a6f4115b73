#include "stand_ins/server/database.h"

#include <memory>
#include <sqlite3.h>

namespace stand_ins {

namespace {

int BindParameter(sqlite3_stmt* statement, int place, const engine::Value& value) {
    if (value.IsNull()) return sqlite3_bind_null(statement, place);
    if (value.IsBool()) return sqlite3_bind_int(statement, place, value.AsBool());
    if (value.IsInteger()) return sqlite3_bind_int64(statement, place, value.AsInteger());
    if (value.IsNumber()) return sqlite3_bind_double(statement, place, value.AsNumber());
    const std::string text = value.IsText() ? value.AsText() : engine::WriteJson(value);
    return sqlite3_bind_text64(statement, place, text.data(), text.size(), SQLITE_TRANSIENT, SQLITE_UTF8);
}

engine::Value ReadColumn(sqlite3_stmt* statement, int column) {
    switch (sqlite3_column_type(statement, column)) {
        case SQLITE_NULL: return {};
        case SQLITE_INTEGER: return sqlite3_column_int64(statement, column);
        case SQLITE_FLOAT: return sqlite3_column_double(statement, column);
        default: {
            const auto* text = reinterpret_cast<const char*>(sqlite3_column_text(statement, column));
            return std::string(text, static_cast<std::size_t>(sqlite3_column_bytes(statement, column)));
        }
    }
}

}  // namespace

const engine::Value& Row::operator[](std::string_view column) const {
    const engine::Value* value = m_columns.Find(column);
    if (!value) throw engine::Error("The row has no column " + std::string(column));
    return *value;
}

Database::Database(const std::string& file) {
    try {
        Check(sqlite3_open(file.c_str(), &m_connection));
        RunScript("PRAGMA busy_timeout = 2000; PRAGMA journal_mode = WAL; PRAGMA synchronous = NORMAL; PRAGMA foreign_keys = ON");
    } catch (...) {
        sqlite3_close(m_connection);
        throw;
    }
}

Database::~Database() { sqlite3_close(m_connection); }

void Database::RunScript(Sql script) { Check(sqlite3_exec(m_connection, script.text, nullptr, nullptr, nullptr)); }

int Database::Run(Sql statement, Parameters parameters) {
    All(statement, parameters);
    return sqlite3_changes(m_connection);
}

std::vector<Row> Database::All(Sql query, Parameters parameters) {
    sqlite3_stmt* statement = nullptr;
    Check(sqlite3_prepare_v2(m_connection, query.text, -1, &statement, nullptr));
    const std::unique_ptr<sqlite3_stmt, decltype(&sqlite3_finalize)> owned(statement, &sqlite3_finalize);
    int place = 0;
    for (const engine::Value& parameter : parameters) Check(BindParameter(statement, ++place, parameter));

    std::vector<Row> rows;
    int result;
    while ((result = sqlite3_step(statement)) == SQLITE_ROW) {
        engine::Value columns;
        for (int i = 0; i < sqlite3_column_count(statement); ++i) columns.Set(sqlite3_column_name(statement, i), ReadColumn(statement, i));
        rows.emplace_back(std::move(columns));
    }
    Check(result);
    return rows;
}

std::optional<Row> Database::First(Sql query, Parameters parameters) {
    std::vector<Row> rows = All(query, parameters);
    if (rows.empty()) return std::nullopt;
    return std::move(rows.front());
}

void Database::Check(int result) const {
    if (result != SQLITE_OK && result != SQLITE_DONE) throw engine::Error(std::string("SQLite: ") + sqlite3_errmsg(m_connection));
}

}  // namespace stand_ins
