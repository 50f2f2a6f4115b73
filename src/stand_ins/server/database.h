#pragma once

#include <initializer_list>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/value.h"

struct sqlite3;

namespace stand_ins {

// One row of an answer, by its columns' names.
class Row {
public:
    explicit Row(engine::Value columns) : m_columns(std::move(columns)) {}

    const engine::Value& operator[](std::string_view column) const;
    const std::string& Text(std::string_view column) const { return (*this)[column].AsText(); }
    std::int64_t Integer(std::string_view column) const { return (*this)[column].AsInteger(); }
    // The value of a column that holds JSON.
    engine::Value Json(std::string_view column) const { return engine::ParseJson(Text(column)); }

private:
    engine::Value m_columns;
};

// The server's state, in SQLite. A statement is a literal, so that nothing from outside can become part of it: values go
// in through its "?", lists and objects as their JSON text. What goes wrong is thrown.
class Database {
public:
    struct Sql {
        consteval Sql(const char* literal) : text(literal) {}
        const char* text;
    };
    using Parameters = std::initializer_list<engine::Value>;

    explicit Database(const std::string& file);
    Database(const Database&) = delete;
    Database& operator=(const Database&) = delete;
    ~Database();

    // Runs several statements without parameters.
    void RunScript(Sql script);
    // Runs a statement; answers how many rows it changed.
    int Run(Sql statement, Parameters parameters = {});
    std::vector<Row> All(Sql query, Parameters parameters = {});
    std::optional<Row> First(Sql query, Parameters parameters = {});

private:
    void Check(int result) const;

    sqlite3* m_connection = nullptr;
};

}  // namespace stand_ins
