#include "engine/data/members.h"

#include <charconv>

#include "engine/base/colour.h"
#include "engine/base/curve.h"
#include "engine/base/date_time.h"
#include "engine/base/rotation.h"

namespace engine {

namespace {

class MemberLister : public Fields {
public:
    std::vector<FoundMember> members;

protected:
    void Member(std::string_view name, void* member, const DataType& type, FieldStyle style) override {
        members.push_back({name, member, &type, style});
    }
};

class OperationFinder : public Fields {
public:
    explicit OperationFinder(std::string_view name) : m_name(name) {}

    std::optional<NamedOperation> found;

protected:
    void Member(std::string_view, void*, const DataType&, FieldStyle) override {}
    void Operation(std::string_view name, const NamedOperation& operation) override {
        if (name == m_name) found = operation;
    }

private:
    std::string_view m_name;
};

template <class... T>
bool IsOneOf(const DataType& type) {
    return ((&type == &TypeOf<T>()) || ...);
}

bool IsNumberOrFlag(const DataType& type) { return IsOneOf<bool, int, std::int64_t, std::uint64_t, float, double>(type); }

// Converts a number or flag into a text, or a text into a number or flag, as the member's type wants it; none when the value can't
// be converted.
std::optional<Value> InOtherForm(const Value& from, const DataType& type) {
    if (IsOneOf<std::string, std::optional<std::string>>(type)) {
        return from.IsNumber() || from.IsBool() ? std::optional<Value>(WriteJson(from)) : std::nullopt;
    }
    if (!from.IsText() || !IsNumberOrFlag(type)) return std::nullopt;
    try {
        return ParseJson(from.AsText());
    } catch (const SyntaxError&) {
        return std::nullopt;
    }
}

class MemberReader : public Fields {
public:
    MemberReader(const Value::Object& from, DataReader& reader) : m_from(from), m_reader(reader), m_isRead(from.size()) {}

    std::vector<std::string_view> Unknown() const {
        std::vector<std::string_view> names;
        for (std::size_t i = 0; i < m_from.size(); ++i) {
            if (!m_isRead[i]) names.push_back(m_from[i].name);
        }
        return names;
    }

protected:
    void Member(std::string_view name, void* member, const DataType& type, FieldStyle style) override {
        const std::size_t place = Find(name);
        const bool isMissing = place == m_from.size();
        if (isMissing && !Has(style, FieldStyle::Required | FieldStyle::RequiredOrNull)) return;
        try {
            DataReader::Place inside(m_reader, name);
            if (isMissing) m_reader.Fail("this required member is missing");
            m_isRead[place] = true;
            m_next = place + 1;
            const Value& value = m_from[place].value;
            if (Has(style, FieldStyle::Required) && value.IsNull()) m_reader.Fail("this required member is null");
            // Data in which letter case is ignored comes from other programs, which write null for a number or date that they leave
            // out. The member then keeps its value, as if the data lacked it.
            if (m_reader.IgnoresCase() && value.IsNull() && (IsNumberOrFlag(type) || IsOneOf<DateTime>(type))) return;
            const auto other = m_reader.IgnoresCase() ? InOtherForm(value, type) : std::nullopt;
            type.Read(member, other ? *other : value, m_reader);
        } catch (const DataError& error) {
            // without a required member the whole record is invalid; a list then leaves it out
            if (Has(style, FieldStyle::Required)) throw;
            m_reader.ReportProblem(error);
        }
    }

private:
    // Finds the data of a member. It looks first behind the last one found, as data mostly has the order of the description.
    std::size_t Find(std::string_view name) const {
        if (m_next < m_from.size() && m_from[m_next].name == name) return m_next;
        for (std::size_t i = 0; i < m_from.size(); ++i) {
            if (m_from[i].name == name) return i;
        }
        if (!m_reader.IgnoresCase()) return m_from.size();
        for (std::size_t i = m_from.size(); i-- > 0;) {
            if (!m_isRead[i] && IsSameIgnoringCase(m_from[i].name, name)) return i;
        }
        return m_from.size();
    }

    const Value::Object& m_from;
    DataReader& m_reader;
    std::vector<bool> m_isRead;
    std::size_t m_next = 0;
};

class MemberWriter : public Fields {
public:
    explicit MemberWriter(FieldStyle outer) : m_outer(Inherited(outer)) {}

    Value::Object members;

protected:
    void Member(std::string_view name, void* member, const DataType& type, FieldStyle own) override {
        const FieldStyle style = own | m_outer;
        Value value = type.Write(member, style);
        if (Has(own, FieldStyle::Required) && value.IsNull()) throw DataError(std::string(name), "this required member has no value");
        const bool isZero = value.IsNull() || value == Value(false) || (value.IsNumber() && value.AsNumber() == 0);
        const bool isZeroDate = type.Type() == typeid(DateTime) && static_cast<const DateTime*>(member)->ticks == 0;
        if (Has(style, FieldStyle::OmitDefault) && (isZero || isZeroDate)) return;
        if (Has(style, FieldStyle::OmitNull) && value.IsNull()) return;
        members.push_back({std::string(name), std::move(value)});
    }

private:
    const FieldStyle m_outer;
};

std::vector<FoundMember> ListMembers(void* record, detail::DescribeCall describe) {
    MemberLister lister;
    describe(record, lister);
    return std::move(lister.members);
}

}  // namespace

namespace detail {

void ReadRecord(void* record, DescribeCall describe, const Value& from, DataReader& reader) {
    MemberReader members(from.AsObject(), reader);
    describe(record, members);
    const std::vector<std::string_view> unknown = members.Unknown();
    if (unknown.empty()) return;
    std::vector<std::string_view> known;
    for (const FoundMember& member : ListMembers(record, describe)) known.push_back(member.name);
    for (const std::string_view name : unknown) reader.OnUnknownMember(name, known);
}

Value WriteRecord(const void* record, DescribeCall describe, FieldStyle style) {
    MemberWriter writer(style);
    describe(const_cast<void*>(record), writer);
    return std::move(writer.members);
}

void AssignRecord(void* target, const void* source, DescribeCall describe) {
    const std::vector<FoundMember> to = ListMembers(target, describe);
    const std::vector<FoundMember> from = ListMembers(const_cast<void*>(source), describe);
    for (std::size_t i = 0; i < to.size(); ++i) to[i].type->Assign(to[i].address, from[i].address);
}

void MapRecord(void* record, DescribeCall describe, const IObjectMap& map) {
    for (const FoundMember& member : ListMembers(record, describe)) member.type->MapObjects(member.address, map);
}

std::unique_ptr<Described> ReadChosen(const Value& from, DataReader& reader, bool (*fits)(const TypeEntry&)) {
    if (from.IsNull()) return nullptr;
    const Value* type = from.Find("Type");
    if (!type || !type->IsText()) reader.Fail("expected a record with its \"Type\"");
    const TypeEntry* entry = TypeRegistry::Find(type->AsText(), fits);
    if (!entry) reader.Fail("there is no type \"" + type->AsText() + "\" that fits here");
    std::unique_ptr<Described> made = entry->create();
    if (const Value* data = from.Find("Data")) {
        DataReader::Place inside(reader, "Data");
        ReadMembers(*made, *data, reader);
    }
    return made;
}

std::unique_ptr<Described> MakeEmpty(const std::type_info& type) {
    const TypeEntry* entry = TypeRegistry::Find(type);
    return entry ? entry->create() : nullptr;
}

Value WriteChosen(const Described* source, FieldStyle style) {
    if (!source) return {};
    return Value::Object{{"Type", TypeRegistry::NameOf(*source)}, {"Data", WriteMembers(*source, style)}};
}

std::unique_ptr<Described> CopyChosen(const Described* source) {
    if (!source) return nullptr;
    const TypeEntry* entry = TypeRegistry::Find(typeid(*source));
    if (!entry) throw Error("A record of an unregistered type cannot be copied");
    std::unique_ptr<Described> copy = entry->create();
    CopyMembers(*copy, *source);
    return copy;
}

double Widen(float number) {
    char digits[32];
    const auto end = std::to_chars(digits, digits + sizeof digits, number).ptr;
    double wide = number;
    std::from_chars(digits, end, wide);
    return wide;
}

void ReadNumbers(float* target, std::size_t count, const Value& from, DataReader& reader) {
    const Value::Array& items = from.AsArray();
    if (items.size() != count) reader.Fail("expected " + std::to_string(count) + " numbers");
    for (std::size_t i = 0; i < count; ++i) target[i] = static_cast<float>(items[i].AsNumber());
}

Value WriteNumbers(const float* source, std::size_t count) {
    Value::Array items;
    for (std::size_t i = 0; i < count; ++i) items.push_back(DataForm<float>::Write(source[i], FieldStyle::Plain));
    return items;
}

}  // namespace detail

void DataForm<glm::quat>::Read(glm::quat& target, const Value& from, DataReader& reader) {
    glm::vec3 degrees;
    DataForm<glm::vec3>::Read(degrees, from, reader);
    target = RotationFromDegrees(degrees);
}

Value DataForm<glm::quat>::Write(const glm::quat& source, FieldStyle style) { return DataForm<glm::vec3>::Write(DegreesOf(source), style); }

void DataForm<Colour>::Read(Colour& target, const Value& from, DataReader& reader) {
    const auto colour = Colour::ParseHex(from.AsText());
    if (!colour) reader.Fail("\"" + from.AsText() + "\" is no colour like \"#FF8000\"");
    target = *colour;
}

Value DataForm<Colour>::Write(const Colour& source, FieldStyle) { return "#" + source.ToHex(); }

void DataForm<DateTime>::Read(DateTime& target, const Value& from, DataReader& reader) {
    const auto moment = DateTime::Parse(from.AsText());
    if (!moment) reader.Fail("\"" + from.AsText() + "\" is no date");
    target = *moment;
}

Value DataForm<DateTime>::Write(const DateTime& source, FieldStyle) { return source.ToText(); }

void DataForm<TimeSpan>::Read(TimeSpan& target, const Value& from, DataReader& reader) {
    const auto span = TimeSpan::Parse(from.AsText());
    if (!span) reader.Fail("\"" + from.AsText() + "\" is no length of time");
    target = *span;
}

Value DataForm<TimeSpan>::Write(const TimeSpan& source, FieldStyle) { return source.ToText(); }

void Curve::Key::Describe(Fields& f) { f("Time", time)("Value", value)("InTangent", inTangent)("OutTangent", outTangent); }

void Curve::Describe(Fields& f) { f("Keys", m_keys); }

void OperationCall::Describe(Fields& f) {
    f("Name", name)("Time", time)("Text", text)("Integer", integer)("Number", number)("Flag", flag)("Object", object);
    f("Asset", asset, TypeOf<decltype(asset)>());  // a plain pointer will do, as the call only passes the asset on
}

std::vector<FoundMember> MembersOf(Described& object) { return ListMembers(&object, &detail::Describe<Described>); }

std::optional<FoundMember> FindMember(Described& object, std::string_view name) {
    for (const FoundMember& member : MembersOf(object)) {
        if (member.name == name) return member;
    }
    return std::nullopt;
}

std::optional<NamedOperation> FindOperation(Described& object, std::string_view name) {
    OperationFinder finder(name);
    object.Describe(finder);
    return finder.found;
}

bool RunOperation(Described& object, const OperationCall& call) {
    const auto operation = FindOperation(object, call.name);
    if (!operation) return false;
    operation->Run(object, call);
    return true;
}

void ReadMembers(Described& object, const Value& from, DataReader& reader) {
    detail::ReadRecord(&object, &detail::Describe<Described>, from, reader);
}

Value WriteMembers(const Described& object, FieldStyle style) { return detail::WriteRecord(&object, &detail::Describe<Described>, style); }

void CopyMembers(Described& target, const Described& source) { detail::AssignRecord(&target, &source, &detail::Describe<Described>); }

void MapObjects(Described& object, const IObjectMap& map) { detail::MapRecord(&object, &detail::Describe<Described>, map); }

}  // namespace engine
