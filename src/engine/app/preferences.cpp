#include "engine/app/preferences.h"

#include <filesystem>

#include "engine/base/log.h"
#include "engine/platform/files.h"

namespace engine {

static Value ReadSettings(const std::string& text) {
    Value values = ParseJson(text);
    if (!values.IsObject()) throw DataError("expected one object");
    return values;
}

Preferences::Preferences(std::string file) : m_file(std::move(file)), m_nextFile(m_file + ".new"), m_values(Value::Object()) {
    if (TryReadNewest()) return;
    const auto text = ReadFile(m_file);
    if (!text && !std::filesystem::exists(m_file)) return;
    if (text && Guarded("Preferences in " + m_file, [&] { m_values = ReadSettings(*text); })) return;
    std::error_code failure;
    std::filesystem::rename(m_file, m_file + ".unreadable", failure);
    WriteLog(LogLevel::Warning, "The preferences can't be read and start empty; the old ones are kept in " + m_file + ".unreadable");
}

// Reads the settings from the file that is saved first. It is still there when the program has ended before the file could take the
// old one's place. False when there is none, or when it is damaged.
bool Preferences::TryReadNewest() {
    const auto text = ReadFile(m_nextFile);
    try {
        if (text) m_values = ReadSettings(*text);
    } catch (const DataError&) {
        return false;
    }
    if (text) m_files.ReplaceLater(m_nextFile, m_file);
    return text.has_value();
}

Preferences::~Preferences() {
    if (m_isChanged) Save();
}

bool Preferences::Has(std::string_view key) const { return m_values.Find(key) != nullptr; }

int Preferences::GetInt(std::string_view key, int fallback) const {
    const Value* value = m_values.Find(key);
    return value && value->IsInteger() ? static_cast<int>(value->AsInteger()) : fallback;
}

float Preferences::GetFloat(std::string_view key, float fallback) const {
    const Value* value = m_values.Find(key);
    return value && value->IsNumber() ? static_cast<float>(value->AsNumber()) : fallback;
}

std::string Preferences::GetText(std::string_view key, std::string fallback) const {
    const Value* value = m_values.Find(key);
    return value && value->IsText() ? value->AsText() : fallback;
}

void Preferences::Set(std::string_view key, Value value) {
    m_values.Set(key, std::move(value));
    m_isChanged = true;
}

void Preferences::Delete(std::string_view key) {
    m_isChanged |= std::erase_if(m_values.AsObject(), [key](const Value::Member& member) { return member.name == key; }) > 0;
}

void Preferences::DeleteAll() {
    m_values = Value::Object();
    m_isChanged = true;
}

void Preferences::Save() {
    m_isChanged = !Guarded("Preferences", [this] {
        m_files.Save(m_nextFile, WriteJson(m_values, true) + "\n");
        m_files.ReplaceLater(m_nextFile, m_file);
    });
}

}  // namespace engine
