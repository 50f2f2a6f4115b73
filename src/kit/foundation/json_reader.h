#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/list.h"
#include "engine/data/value.h"

namespace foundation {

enum class JsonToken { None, StartObject, PropertyName, EndObject, StartArray, EndArray, Null, Boolean, Integer, Float, String };

// Hands out a JSON text token by token, for readers that fill their objects by hand. Comments are passed over. What
// is expected and not found throws an engine::DataError.
class JsonReader {
public:
    explicit JsonReader(std::string_view text);

    // Goes on to the next token; false at the end of the text.
    bool Read();

    JsonToken TokenType() const { return m_current < m_tokens.size() ? m_tokens[m_current].type : JsonToken::None; }
    // The current token's value; a member's name as a text.
    const engine::Value& Value() const;

    void CheckToken(JsonToken expected) const;
    void ReadAndCheckToken(JsonToken expected);
    // Goes on to the object's next member; false at its end.
    bool ReadObjectProperty(std::string& name);
    std::string ReadString();
    std::int32_t ReadInteger();

private:
    struct Token {
        JsonToken type;
        engine::Value value;
    };

    void Add(engine::Value value);

    std::vector<Token> m_tokens;
    std::size_t m_current = SIZE_MAX;  // before the first token
};

// Base of a hand-written reader of T. A member reader is called at each member's name and reads the member's whole
// value: `void(JsonReader& reader, std::string_view name, U& target)`.
template <class T>
class BaseCustomJsonReader {
public:
    virtual ~BaseCustomJsonReader() = default;

    T Read(std::string_view text) {
        JsonReader reader(text);
        T target{};
        Read(reader, target, [this](JsonReader& from, std::string_view name, T& to) { ReadProperty(from, name, to); });
        return target;
    }

protected:
    virtual void ReadProperty(JsonReader& reader, std::string_view name, T& target) = 0;

    // Reads an object member by member. Ends behind the object, or behind a null in its place.
    template <class U, class ReadMember>
    static void Read(JsonReader& reader, U& target, ReadMember&& readMember) {
        while (reader.Read()) {
            if (reader.TokenType() == JsonToken::PropertyName) {
                const std::string name = reader.Value().AsText();
                readMember(reader, name, target);
            } else if (reader.TokenType() == JsonToken::Null || reader.TokenType() == JsonToken::EndObject) {
                return;
            }
        }
    }

    // Reads an array: adds an item for each object in it and passes over everything else.
    template <class U, class ReadMember>
    static void ReadCollection(JsonReader& reader, engine::List<U>& list, ReadMember&& readMember) {
        while (reader.Read()) {
            if (reader.TokenType() == JsonToken::StartObject) {
                U item{};
                Read(reader, item, readMember);
                list.push_back(std::move(item));
            } else if (reader.TokenType() == JsonToken::EndArray) {
                return;
            }
        }
    }
};

}  // namespace foundation
