/*
 * Flattens a parsed JSON value into a list of tokens and walks over it with one index. The
 * constructor parses the whole text, so bad syntax shows up there and not in a later Read. The
 * typed reads first go on by one token and then check it.
 */
#include "kit/foundation/json_reader.h"

#include "engine/base/enum_names.h"

namespace foundation {

JsonReader::JsonReader(std::string_view text) { Add(engine::ParseJson(text)); }

// Nested values are added in the order of the text: {"a": [1]} gives StartObject, PropertyName,
// StartArray, Integer, EndArray, EndObject.
void JsonReader::Add(engine::Value value) {
    if (value.IsObject()) {
        m_tokens.push_back({JsonToken::StartObject, {}});
        for (engine::Value::Member& member : value.AsObject()) {
            m_tokens.push_back({JsonToken::PropertyName, std::move(member.name)});
            Add(std::move(member.value));
        }
        m_tokens.push_back({JsonToken::EndObject, {}});
    } else if (value.IsArray()) {
        m_tokens.push_back({JsonToken::StartArray, {}});
        for (engine::Value& item : value.AsArray()) Add(std::move(item));
        m_tokens.push_back({JsonToken::EndArray, {}});
    } else {
        // IsInteger is asked before IsNumber, so that only the numbers that are no integers become
        // Float.
        const JsonToken type = value.IsNull()      ? JsonToken::Null
                               : value.IsBool()    ? JsonToken::Boolean
                               : value.IsInteger() ? JsonToken::Integer
                               : value.IsNumber()  ? JsonToken::Float
                                                   : JsonToken::String;
        m_tokens.push_back({type, std::move(value)});
    }
}

bool JsonReader::Read() {
    // The index starts at SIZE_MAX, and adding one wraps it to 0, the first token. At the end it
    // stays at the size, so further calls keep answering false.
    if (m_current != m_tokens.size()) ++m_current;
    return m_current < m_tokens.size();
}

const engine::Value& JsonReader::Value() const {
    static const engine::Value s_none;
    return m_current < m_tokens.size() ? m_tokens[m_current].value : s_none;
}

void JsonReader::CheckToken(JsonToken expected) const {
    if (TokenType() != expected) throw engine::DataError("Expected " + std::string(engine::EnumName(expected)));
}

void JsonReader::ReadAndCheckToken(JsonToken expected) {
    Read();
    CheckToken(expected);
}

// The reader must stand on the object's start or on the last token of the previous member's value,
// so a caller has to read each value to its end.
bool JsonReader::ReadObjectProperty(std::string& name) {
    Read();
    if (TokenType() == JsonToken::EndObject) {
        name.clear();
        return false;
    }
    if (TokenType() != JsonToken::PropertyName) throw engine::DataError("Expected object member");
    name = Value().AsText();
    return true;
}

std::string JsonReader::ReadString() {
    ReadAndCheckToken(JsonToken::String);
    return Value().AsText();
}

std::int32_t JsonReader::ReadInteger() {
    ReadAndCheckToken(JsonToken::Integer);
    const std::int64_t number = Value().AsInteger();
    // Checked before the cast, which would change the number silently: 3000000000 fits in 64 bits
    // but is refused here.
    if (!std::in_range<std::int32_t>(number))
        throw engine::DataError("The number " + std::to_string(number) + " is too large or too small");
    return static_cast<std::int32_t>(number);
}

}  // namespace foundation
