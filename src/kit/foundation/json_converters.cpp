/*
 * Reads and writes vectors, colours and time spans as JSON values. ReadNumbers and WriteNumbers do
 * the work for vectors and colours and treat them as consecutive floats, while each form supplies
 * the count and the opening. Time spans use the engine's own form and also accept an object of
 * units. The functions at the end wrap each form in a data type that a Describe function can name.
 */
#include "kit/foundation/json_converters.h"

#include <charconv>
#include <fmt/core.h>

#include "engine/base/colour.h"
#include "engine/base/date_time.h"
#include "engine/data/data_type.h"

namespace foundation {

namespace {

using engine::DataReader;
using engine::FieldStyle;
using engine::Value;

// from_chars doesn't skip leading blanks, so they are trimmed first. The rest must be used up to
// its end: " 2" gives 2, while "2x", an empty text and a number out of float's range fail.
float ParseNumber(std::string_view text) {
    const auto isBlank = [](char c) { return c == ' ' || (c >= '\t' && c <= '\r'); };
    while (!text.empty() && isBlank(text.front())) text.remove_prefix(1);
    while (!text.empty() && isBlank(text.back())) text.remove_suffix(1);
    float number = 0;
    const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), number);
    if (error != std::errc() || end != text.data() + text.size()) DataReader::Fail(fmt::format("\"{}\" is no number", text));
    return number;
}

// "(1.5, 2)": only the numbers between what opens and what closes the text count; more than are needed are ignored.
void ReadNumbers(float* target, int count, std::string_view text, std::size_t opening) {
    if (text.size() <= opening) DataReader::Fail(fmt::format("\"{}\" holds no numbers", text));
    // Drops the opening and the last character, whatever they are: "(1.5, 2)" with an opening of 1
    // becomes "1.5, 2". The check above keeps the unsigned subtraction from wrapping round.
    text = text.substr(opening, text.size() - opening - 1);
    for (int i = 0; i < count; ++i) {
        // The first number is exempt, so the empty inside of "()" goes on to ParseNumber, which
        // reports it.
        if (i > 0 && text.empty()) DataReader::Fail(fmt::format("expected {} numbers", count));
        const std::size_t comma = std::min(text.find(','), text.size());
        target[i] = ParseNumber(text.substr(0, comma));
        // Steps over the comma, or to the end when there was none. From "1.5, 2" it leaves " 2",
        // whose blank ParseNumber trims.
        text.remove_prefix(std::min(comma + 1, text.size()));
    }
}

// The pattern sets the precision: 1.5 becomes "1.5" with "{}" and "1.50" with "{:.2f}". As it is a
// parameter, it needs fmt::runtime to pass fmt's compile-time check.
std::string WriteNumbers(const float* source, int count, std::string_view opening, std::string_view pattern) {
    std::string text(opening);
    for (int i = 0; i < count; ++i) {
        if (i > 0) text += ", ";
        text += fmt::format(fmt::runtime(pattern), source[i]);
    }
    return text + ")";
}

template <class Vector>
struct VectorForm {
    static void Read(Vector& target, const Value& from, DataReader&) { ReadNumbers(&target[0], Vector::length(), from.AsText(), 1); }
    static Value Write(const Vector& source, FieldStyle) { return WriteNumbers(&source[0], Vector::length(), "(", "{}"); }
};

template <class Vector>
struct VectorArrayForm {
    static void Read(engine::List<Vector>& target, const Value& from, DataReader& reader) {
        // Comes before the check, so that former items are gone even when the value is no array.
        target.clear();
        if (!from.IsArray()) return;
        for (const Value& item : from.AsArray()) {
            // The size before emplace_back is the index of the item about to be read.
            DataReader::Place place(reader, target.size());
            VectorForm<Vector>::Read(target.emplace_back(), item, reader);
        }
    }
    static Value Write(const engine::List<Vector>& source, FieldStyle) {
        Value::Array items;
        // Two decimals round the numbers, so a list may not read back exactly: 1.234 is written as
        // 1.23.
        for (const Vector& item : source) items.push_back(WriteNumbers(&item[0], Vector::length(), "(", "{:.2f}"));
        return items;
    }
};

struct ColourForm {
    // The 5 is the length of "RGBA(", which is skipped without being compared. The colour's four
    // floats must lie one behind the other, starting at r.
    static void Read(engine::Colour& target, const Value& from, DataReader&) { ReadNumbers(&target.r, 4, from.AsText(), 5); }
    static Value Write(const engine::Colour& source, FieldStyle) { return WriteNumbers(&source.r, 4, "RGBA(", "{}"); }
};

struct TimeSpanForm {
    static void Read(engine::TimeSpan& target, const Value& from, DataReader& reader) {
        if (from.IsText()) {
            engine::DataForm<engine::TimeSpan>::Read(target, from, reader);
            return;
        }
        static constexpr std::string_view k_units[] = {"Days", "Hours", "Minutes", "Seconds"};
        // Units that the object leaves out count as zero.
        std::int32_t counts[4] = {};
        for (const Value::Member& member : from.AsObject()) {
            const auto unit = std::ranges::find(k_units, member.name);
            if (unit == std::end(k_units)) reader.Fail("Unknown time span unit: " + member.name);
            DataReader::Place place(reader, member.name);
            // A unit's position in k_units is its index in counts: {"Hours": 1, "Minutes": 30}
            // fills them with 0, 1, 30, 0.
            engine::DataForm<std::int32_t>::Read(counts[unit - k_units], member.value, reader);
        }
        using engine::TimeSpan;
        // Set only after all units have been read, so a failure among them leaves the target as it
        // was.
        target = TimeSpan::Days(counts[0]) + TimeSpan::Hours(counts[1]) + TimeSpan::Minutes(counts[2]) + TimeSpan::Seconds(counts[3]);
    }
    static Value Write(const engine::TimeSpan& source, FieldStyle style) {
        return engine::DataForm<engine::TimeSpan>::Write(source, style);
    }
};

}  // namespace

const engine::DataType& Vector2Converter() { return engine::TypeOf<glm::vec2, VectorForm<glm::vec2>>(); }
const engine::DataType& Vector3Converter() { return engine::TypeOf<glm::vec3, VectorForm<glm::vec3>>(); }
const engine::DataType& ColorConverter() { return engine::TypeOf<engine::Colour, ColourForm>(); }
const engine::DataType& Vector2ArrayConverter() { return engine::TypeOf<engine::List<glm::vec2>, VectorArrayForm<glm::vec2>>(); }
const engine::DataType& Vector3ArrayConverter() { return engine::TypeOf<engine::List<glm::vec3>, VectorArrayForm<glm::vec3>>(); }
const engine::DataType& TimeSpanConverter() { return engine::TypeOf<engine::TimeSpan, TimeSpanForm>(); }

}  // namespace foundation
