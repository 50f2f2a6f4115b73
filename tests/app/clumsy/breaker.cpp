#include "app/clumsy/breaker.h"

#include <fmt/core.h>

namespace clumsy {

using engine::Value;

namespace {

// Where a member of an object, or an item of a list, stands.
struct Place {
    Value* holder;
    std::size_t index;
    std::string path;

    Value& Get() const { return holder->IsObject() ? holder->AsObject()[index].value : holder->AsArray()[index]; }
    template <class Change>
    void ChangeHolder(Change change) const {
        if (holder->IsObject()) {
            change(holder->AsObject());
        } else {
            change(holder->AsArray());
        }
    }
};

void ListPlaces(Value& in, const std::string& path, std::vector<Place>& places) {
    const std::size_t count = in.IsObject() ? in.AsObject().size() : in.IsArray() ? in.AsArray().size() : 0;
    for (std::size_t i = 0; i < count; ++i) {
        const std::string name = in.IsObject() ? in.AsObject()[i].name : std::to_string(i);
        places.push_back({&in, i, path.empty() ? name : path + "." + name});
        const Place place = places.back();
        ListPlaces(place.Get(), place.path, places);
    }
}

Value EmptyOfItsKind(const Value& value) {
    if (value.IsObject()) return Value::Object();
    if (value.IsArray()) return Value::Array();
    return value.IsText() ? Value("") : value.IsBool() ? Value(!value.AsBool()) : Value(0);
}

}  // namespace

std::string Breaker::Break(Value& value) {
    std::vector<Place> places;
    ListPlaces(value, "", places);
    if (places.empty()) {
        value = Value("nonsense");
        return "all of it is nonsense";
    }
    const Place& place = m_chance.Choose(places);
    Value& there = place.Get();
    const auto at = static_cast<std::ptrdiff_t>(place.index);
    const auto become = [&](const char* what, Value next) {
        there = std::move(next);
        return fmt::format("{} {}", place.path, what);
    };
    if (there.IsText() && !m_names.empty() && m_chance.Int(3) == 0) {
        const std::string& name = m_chance.Choose(m_names);
        return become(("is " + name).c_str(), name);
    }
    switch (m_chance.Int(9)) {
        case 0: place.ChangeHolder([&](auto& holder) { holder.erase(holder.begin() + at); }); return place.path + " is missing";
        case 1:
            place.ChangeHolder([&](auto& holder) {
                auto copy = holder[place.index];
                holder.push_back(std::move(copy));
            });
            return place.path + " stands there twice";
        case 2: return become("is null", nullptr);
        case 3: return become("is of another type", there.IsText() ? Value(7) : Value("seven"));
        case 4: return become("is of another type", there.IsArray() ? Value(Value::Object{{"x", 1}}) : Value(Value::Array{1, "x"}));
        case 5: return there.IsText() ? become("is unknown", "Unheard-of") : become("is negative", -3);
        case 6: return there.IsNumber() ? become("is huge", 2'000'000'000) : become("is empty", EmptyOfItsKind(there));
        case 7: return there.IsNumber() ? become("is beyond all bounds", 1e300) : become("is empty", EmptyOfItsKind(there));
        default: return become("is empty", EmptyOfItsKind(there));
    }
}

std::string Breaker::BreakFile(std::string& bytes) {
    const bool isData = bytes.starts_with('{') || bytes.starts_with('[');
    // The values of clips are left alone. A clip with another value is still valid, and may hide a menu for good: no check can tell
    // that this isn't meant.
    const bool isClip = bytes.find(R"("Type": "Clip")") != bytes.npos;
    if (isData && !isClip && m_chance.Int(5) > 0) {
        Value value = engine::ParseJson(bytes);
        const std::string what = Break(value);
        bytes = engine::WriteJson(value);
        return what;
    }
    switch (m_chance.Int(5)) {
        case 0: bytes.resize(bytes.size() / 2); return "is cut off";
        case 1: bytes.clear(); return "is empty";
        case 2: bytes = "<!DOCTYPE html><html><body>Please sign in to this network</body></html>"; return "is a web page";
        case 3: bytes = std::string(100'000, '['); return "is nested without end";
        default: bytes = "{"; return "is nonsense";
    }
}

}  // namespace clumsy
