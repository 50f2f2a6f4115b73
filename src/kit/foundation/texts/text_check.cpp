#include "kit/foundation/texts/text_check.h"

#include <map>
#include <regex>
#include <set>

#include "engine/assets/assets.h"
#include "engine/data/value.h"

namespace foundation {

namespace {

// A text and where it was first found.
struct Found {
    std::string place;
    std::set<std::string> placeholders;
};

using TextTable = std::map<std::string, Found>;  // by key

std::set<std::string> AllOf(const std::string& text, const std::regex& form) {
    std::set<std::string> all;
    for (std::sregex_iterator match(text.begin(), text.end(), form), end; match != end; ++match) all.insert(match->str(1));
    return all;
}

void FindKeys(const engine::IFileSource& source, const char* extensions, TextTable& asked) {
    static const std::regex k_comment("//.*");
    static const std::regex k_key(R"re("([A-Z][A-Za-z]*(?: [A-Z][a-z]+)?\[\w+\])")re");
    for (const engine::SourceFile& file : source.List()) {
        if (!std::regex_search(file.file, std::regex(extensions))) continue;
        const std::string text = std::regex_replace(source.Read(file.file).value_or(""), k_comment, "");
        for (const std::string& key : AllOf(text, k_key)) asked.emplace(key, Found{file.file, {}});
    }
}

TextTable ReadTable(const engine::IFileSource& assets, const std::string& file) {
    static const std::regex k_placeholder(R"(\{(\d+))");
    TextTable table;
    const engine::Value texts = engine::ParseJson(assets.Read(file).value_or("{}"));
    for (const engine::Value::Member& text : texts.AsObject()) {
        table[text.name] = {file, AllOf(text.value.AsText(), k_placeholder)};
    }
    return table;
}

}  // namespace

std::vector<std::string> CheckTexts(const engine::IFileSource& assets, const engine::IFileSource& program) {
    static const std::regex k_table(R"(Database/.*mtf_[\w-]+\.json)");
    std::map<std::string, std::vector<std::pair<std::string, TextTable>>> tables;  // what stands in several languages, by kind
    for (const engine::SourceFile& file : assets.List()) {
        if (!std::regex_match(file.file, k_table)) continue;
        const std::string kind = file.file.substr(0, file.file.rfind("mtf_") + 3);
        tables[kind].emplace_back(file.file, ReadTable(assets, file.file));
    }

    std::vector<std::string> problems;
    for (const auto& [kind, languages] : tables) {
        TextTable all;
        for (const auto& [file, table] : languages) all.insert(table.begin(), table.end());
        if (kind == "Database/mtf") {
            FindKeys(assets, R"(\.json$)", all);
            FindKeys(program, R"(\.(cpp|h)$)", all);
        }
        for (const auto& [file, table] : languages) {
            for (const auto& [key, found] : all) {
                const auto text = table.find(key);
                if (text == table.end()) {
                    problems.push_back(file + " lacks \"" + key + "\", which stands in " + found.place);
                } else if (text->second.placeholders != found.placeholders) {
                    problems.push_back(file + ": \"" + key + "\" has other placeholders than in " + found.place);
                }
            }
        }
    }
    return problems;
}

}  // namespace foundation
