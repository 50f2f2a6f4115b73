/*
 * Holds JSON-like values and turns them into text and back. Reading feeds the JSON library's
 * events to a builder that fills the tree in place, with a stack of pointers to the open
 * containers. Text from elsewhere gets a second attempt after mending if the first fails on its
 * syntax. Writing walks the tree recursively and appends to one string. The typed getters throw an
 * error that names the kind expected and the kind found.
 */
#include "engine/data/value.h"

#include <cctype>
#include <charconv>
#include <cmath>
#include <nlohmann/json.hpp>
#include <unicode/unistr.h>
#include <unordered_set>

namespace engine {

namespace {

// ThrowKind indexes this with m_data.index(), so the order must be that of the variant's
// alternatives.
constexpr const char* k_kinds[] = {"null", "a flag", "a whole number", "a number", "a text", "a list", "an object"};

[[noreturn]] void ThrowKind(const char* expected, std::size_t found) {
    throw DataError(std::string("expected ") + expected + ", found " + k_kinds[found]);
}

// Values are read, copied and destroyed by recursion, which a text from elsewhere must not overdo.
constexpr std::size_t k_deepest = 1000;

// Drops all but the last of several members of one name.
void DropRepeated(Value::Object& members) {
    constexpr std::size_t k_few = 32;  // so few names are compared with each other faster than they are hashed
    const Value::Member* const end = members.data() + members.size();
    if (members.size() <= k_few) {
        // The predicate looks only at members behind the present one. Erasing moves kept members
        // forward, so those behind still have their names.
        std::erase_if(members, [end](const Value::Member& member) {
            return std::any_of(&member + 1, end, [&](const Value::Member& later) { return later.name == member.name; });
        });
        return;
    }
    std::unordered_set<std::string_view> names;
    std::vector<bool> areRepeated(members.size());
    // Going backwards, the last member of a name is inserted first and the earlier ones are
    // marked. For a, b, a the marks are true, false, false, which leaves b, a. The marks are
    // complete before erasing starts, since the set views the names that erasing moves.
    for (std::size_t i = members.size(); i-- > 0;) areRepeated[i] = !names.insert(members[i].name).second;
    if (names.size() == members.size()) return;
    std::erase_if(members, [&](const Value::Member& member) { return areRepeated[static_cast<std::size_t>(&member - members.data())]; });
}

// Builds the value while the text is read.
class Builder : public nlohmann::json_sax<nlohmann::json> {
public:
    enum class TooDeep { IsRefused, IsNull };

    Value result;

    explicit Builder(TooDeep tooDeep) : m_tooDeep(tooDeep) {}

    bool null() override { return Put(Value()); }
    bool boolean(bool flag) override { return Put(flag); }
    bool number_integer(std::int64_t number) override { return Put(number); }
    bool number_unsigned(std::uint64_t number) override {
        // The parser reports non-negative whole numbers here. Up to INT64_MAX they stay whole;
        // 9223372036854775808 becomes a double.
        return number > INT64_MAX ? Put(static_cast<double>(number)) : Put(static_cast<std::int64_t>(number));
    }
    bool number_float(double number, const std::string&) override { return Put(number); }
    bool string(std::string& text) override { return Put(std::move(text)); }
    bool binary(nlohmann::json::binary_t&) override { return false; }
    bool start_object(std::size_t) override { return Open(Value::Object()); }
    bool start_array(std::size_t) override { return Open(Value::Array()); }
    bool end_object() override {
        // Null stands for an object that is nested too deeply and was never built.
        if (Value* const object = m_open.back()) DropRepeated(object->AsObject());
        return Close();
    }
    bool end_array() override { return Close(); }
    bool key(std::string& name) override {
        // The member starts with a null value; Place then fills the last member with whatever
        // value follows.
        if (Value* const object = m_open.back()) object->AsObject().push_back({std::move(name), {}});
        return true;
    }
    bool parse_error(std::size_t, const std::string&, const nlohmann::json::exception& error) override {
        std::string text = error.what();
        // The library's text begins with its own error number.
        throw SyntaxError(text.substr(std::min(text.find(']') + 2, text.size())));
    }

private:
    // Puts the value at the root, in the last member of the open object or at the end of the open
    // list, and returns where it now lies, so that Open can keep a pointer to it.
    Value& Place(Value value) {
        if (m_open.empty()) return result = std::move(value);
        Value& parent = *m_open.back();
        if (parent.IsObject()) return parent.AsObject().back().value = std::move(value);
        return parent.AsArray().emplace_back(std::move(value));
    }
    bool Put(Value value) {
        // Whatever stands inside a container that is too deep is dropped with it.
        if (m_open.empty() || m_open.back()) Place(std::move(value));
        return true;
    }
    bool Open(Value value) {
        // With 1000 containers open, the next one is too deep.
        const bool isTooDeep = m_open.size() >= k_deepest;
        if (isTooDeep && m_tooDeep == TooDeep::IsRefused) throw SyntaxError("nested too deeply");
        // Leaves one null in place of the outermost container that is too deep. For those within
        // it Put does nothing, as their parent is null already.
        if (isTooDeep) Put(nullptr);
        // Pushed even when null, so that each Close has its Open. A real pointer stays valid
        // because the parent takes its next item only after this container has closed, so its
        // storage can't grow in between.
        m_open.push_back(isTooDeep ? nullptr : &Place(std::move(value)));
        return true;
    }
    bool Close() {
        m_open.pop_back();
        return true;
    }

    const TooDeep m_tooDeep;
    // the containers that are being read, outermost first; null for one that is nested too deeply. None of them moves while it is
    // open
    std::vector<Value*> m_open;
};

// Replaces each unpaired half of a surrogate pair by U+FFFD, the sign for an unknown character.
std::string WithWholeCharacters(std::string_view text) {
    std::string whole;
    // The way through UTF-16 turns malformed UTF-8 into U+FFFD as well.
    icu::UnicodeString::fromUTF8(icu::StringPiece(text.data(), static_cast<std::int32_t>(text.size()))).toUTF8String(whole);
    constexpr std::size_t k_escape = 6;  // the length of an escape such as "\ud83d"
    const auto isEscapeOf = [&whole](std::size_t at, std::string_view secondDigits) {
        const std::string_view escape = std::string_view(whole).substr(std::min(at, whole.size()), k_escape);
        return escape.size() == k_escape && (escape.starts_with("\\ud") || escape.starts_with("\\uD")) &&
               secondDigits.find(escape[3]) != secondDigits.npos;
    };
    for (std::size_t at = whole.find('\\'); at < whole.size(); at = whole.find('\\', at)) {
        // The digit after the d tells the halves apart: 8 to b for the first, c to f for the
        // second. So d83d followed by de00 is a pair, and either one alone is not.
        const bool isFirstHalf = isEscapeOf(at, "89abAB"), isSecondHalf = isEscapeOf(at, "cdefCDEF");
        if (isFirstHalf && isEscapeOf(at + k_escape, "cdefCDEF")) {
            at += 2 * k_escape;
        } else if (isFirstHalf || isSecondHalf) {
            // The replacement isn't a surrogate, so the next round steps over it.
            whole.replace(at, k_escape, "\\ufffd");
        } else {
            // Steps over the backslash and the character it escapes. Otherwise the second of two
            // backslashes could be taken for the start of an escape.
            at += 2;
        }
    }
    return whole;
}

// Replaces each number that is too large, and each "NaN", by null. JSON allows 1e999, and so a backend may pass it on.
std::string WithFiniteNumbers(std::string_view text) {
    const auto isOfWord = [](unsigned char c) { return std::isalnum(c) || c == '-' || c == '+' || c == '.'; };
    std::string finite;
    // Each round takes one piece off the front: a whole quoted text, a run of word characters or a
    // single other character. Quoted texts are copied unchanged, even if they contain "NaN".
    for (std::size_t end = 0; !text.empty(); text.remove_prefix(end)) {
        end = 1;
        if (text.front() == '"') {
            while (end < text.size() && text[end] != '"') end += text[end] == '\\' ? 2 : 1;
            // An escape or a missing closing quote at the end of the text can carry the count past
            // it.
            end = std::min(end + 1, text.size());
        } else if (isOfWord(text.front())) {
            while (end < text.size() && isOfWord(text[end])) ++end;
        }
        double number = 0;
        // 1e999 is out of range and "NaN" is read as a number that isn't finite, so both become
        // null. Pieces that are no number leave the 0 in place and are copied.
        const bool isTooLarge = std::from_chars(text.data(), text.data() + end, number).ec == std::errc::result_out_of_range;
        finite += isTooLarge || !std::isfinite(number) ? "null" : text.substr(0, end);
    }
    return finite;
}

// Appends a value to text by recursion; m_depth counts the containers around the present item and
// sets the indentation.
class Writer {
public:
    explicit Writer(bool indented) : m_indented(indented) {}

    std::string text;

    void Write(const Value& value) {
        if (value.IsNull()) {
            text += "null";
        } else if (value.IsBool()) {
            text += value.AsBool() ? "true" : "false";
        } else if (value.IsInteger()) {
            // Kept apart from WriteNumber, which would turn 3 into 3.0 and so change its kind when
            // read back.
            text += std::to_string(value.AsInteger());
        } else if (value.IsNumber()) {
            WriteNumber(value.AsNumber());
        } else if (value.IsText()) {
            WriteText(value.AsText());
        } else if (value.IsArray()) {
            WriteItems('[', ']', value.AsArray(), [this](const Value& item) { Write(item); });
        } else {
            WriteItems('{', '}', value.AsObject(), [this](const Value::Member& member) {
                WriteText(member.name);
                text += m_indented ? ": " : ":";
                Write(member.value);
            });
        }
    }

private:
    template <class Items, class WriteItem>
    void WriteItems(char open, char close, const Items& items, WriteItem writeItem) {
        text += open;
        ++m_depth;
        bool first = true;
        for (const auto& item : items) {
            if (!std::exchange(first, false)) text += ',';
            NewLine();
            writeItem(item);
        }
        // Lowered before the last line break, so the closing bracket lines up with the line that
        // opened it. An empty container gets no break and stays "[]" or "{}".
        --m_depth;
        if (!items.empty()) NewLine();
        text += close;
    }

    void NewLine() {
        if (m_indented) text.append("\n").append(m_depth * 2, ' ');
    }

    // The shortest digits that read back to the same number; always recognisable as a fraction.
    void WriteNumber(double number) {
        // JSON has no form for infinity or NaN.
        if (!std::isfinite(number)) {
            text += "null";
            return;
        }
        char digits[32];
        const auto end = std::to_chars(digits, digits + sizeof digits, number).ptr;
        const std::string_view written(digits, static_cast<std::size_t>(end - digits));
        text += written;
        // 3.0 comes out of to_chars as "3" and would be read back as a whole number; 1e+30 is left
        // as it is.
        if (written.find_first_of(".e") == written.npos) text += ".0";
    }

    void WriteText(std::string_view written) {
        text += '"';
        for (const char c : written) {
            switch (c) {
                case '"': text += "\\\""; break;
                case '\\': text += "\\\\"; break;
                case '\n': text += "\\n"; break;
                case '\r': text += "\\r"; break;
                case '\t': text += "\\t"; break;
                default:
                    // Where char is signed, the bytes of UTF-8 characters beyond ASCII are
                    // negative. Without the cast they would count as control characters and be
                    // escaped.
                    if (static_cast<unsigned char>(c) >= 0x20) {
                        text += c;
                    } else {
                        char escape[8];
                        std::snprintf(escape, sizeof escape, "\\u%04x", c);
                        text += escape;
                    }
            }
        }
        text += '"';
    }

    bool m_indented;
    std::size_t m_depth = 0;
};

}  // namespace

Value::Value() = default;
Value::Value(const Value& other) = default;
Value::Value(Value&& other) noexcept = default;
Value& Value::operator=(const Value& other) = default;
Value& Value::operator=(Value&& other) noexcept = default;
Value::~Value() = default;

Value::Value(std::nullptr_t) {}
Value::Value(bool flag) : m_data(flag) {}
Value::Value(Whole whole) : m_data(whole.number) {}
Value::Value(double number) : m_data(number) {}
Value::Value(std::string text) : m_data(std::move(text)) {}
Value::Value(std::string_view text) : m_data(std::string(text)) {}
// Without this overload a literal would become a flag, since C++ prefers the built-in conversion
// from pointer to bool over one to a string class.
Value::Value(const char* text) : m_data(std::string(text)) {}
Value::Value(Array items) : m_data(std::move(items)) {}
Value::Value(Object members) : m_data(std::move(members)) {}

// The kind counts as well as the content: the whole number 1 and the number 1.0 differ. Objects
// are equal only with their members in the same order.
bool Value::operator==(const Value& other) const { return m_data == other.m_data; }

bool Value::AsBool() const {
    if (const bool* flag = std::get_if<bool>(&m_data)) return *flag;
    ThrowKind("a flag", m_data.index());
}

std::int64_t Value::AsInteger() const {
    if (const auto* number = std::get_if<std::int64_t>(&m_data)) return *number;
    // Takes 3.0 as 3 but refuses 3.5, NaN and anything from 2^53 up, where a double no longer
    // holds every whole number and the cast could overflow.
    if (const auto* number = std::get_if<double>(&m_data); number && *number == std::trunc(*number) && std::abs(*number) < 0x1p53) {
        return static_cast<std::int64_t>(*number);
    }
    ThrowKind("a whole number", m_data.index());
}

double Value::AsNumber() const {
    if (const auto* number = std::get_if<double>(&m_data)) return *number;
    if (const auto* number = std::get_if<std::int64_t>(&m_data)) return static_cast<double>(*number);
    ThrowKind("a number", m_data.index());
}

const std::string& Value::AsText() const {
    if (const auto* text = std::get_if<std::string>(&m_data)) return *text;
    ThrowKind("a text", m_data.index());
}

const Value::Array& Value::AsArray() const {
    if (const auto* items = std::get_if<Array>(&m_data)) return *items;
    ThrowKind("a list", m_data.index());
}

const Value::Object& Value::AsObject() const {
    if (const auto* members = std::get_if<Object>(&m_data)) return *members;
    ThrowKind("an object", m_data.index());
}

const Value* Value::Find(std::string_view name) const {
    const auto* members = std::get_if<Object>(&m_data);
    // No error for other kinds: a value that isn't an object just has no members.
    if (!members) return nullptr;
    for (const Member& member : *members) {
        if (member.name == name) return &member.value;
    }
    return nullptr;
}

void Value::Set(std::string_view name, Value value) {
    // Lets an object be built from an empty value. Other kinds that aren't objects throw in
    // AsObject below.
    if (IsNull()) m_data = Object();
    if (const Value* present = Find(name)) {
        // Keeps the member's position. Casting const away is allowed because this function isn't
        // const.
        const_cast<Value&>(*present) = std::move(value);
    } else {
        AsObject().push_back({std::string(name), std::move(value)});
    }
}

static Value Parse(std::string_view text, Builder::TooDeep tooDeep) {
    // Drops a UTF-8 byte order mark.
    if (text.starts_with("\xef\xbb\xbf")) text.remove_prefix(3);
    Builder builder(tooDeep);
    // The last two arguments refuse anything that follows the value and allow comments. The result
    // needs no check, since parse_error throws.
    nlohmann::json::sax_parse(text.begin(), text.end(), &builder, nlohmann::json::input_format_t::json, true, true);
    return std::move(builder.result);
}

Value ParseJson(std::string_view text) { return Parse(text, Builder::TooDeep::IsRefused); }

Value ParseForeignJson(std::string_view text) {
    try {
        return Parse(text, Builder::TooDeep::IsNull);
    } catch (const SyntaxError&) {
        const std::string mended = WithFiniteNumbers(WithWholeCharacters(text));
        // If mending changed nothing, a second attempt would fail in the same way, so the first
        // error goes on. Otherwise "[1e999, NaN]" is read again as "[null, null]", and an error of
        // that attempt reaches the caller.
        if (mended == text) throw;
        return Parse(mended, Builder::TooDeep::IsNull);
    }
}

std::string WriteJson(const Value& value, bool indented) {
    Writer writer(indented);
    writer.Write(value);
    // A member of a local object isn't moved out by a plain return, so std::move saves a copy of
    // the whole text.
    return std::move(writer.text);
}

}  // namespace engine
