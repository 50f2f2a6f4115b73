#pragma once

#include <map>
#include <string>
#include <vector>

namespace multiplayer {

// The parameters of a matchmaking record. Their names are the backend's keys.
enum class ParamName {
    playerId,
    // clang-format off
    intParam01, intParam02, intParam03, intParam04, intParam05, intParam06, intParam07, intParam08, intParam09, intParam10,
    intParam11, intParam12, intParam13, intParam14, intParam15, intParam16, intParam17, intParam18, intParam19, intParam20,
    // clang-format on
    strParam01,
    boolParam01
};

constexpr bool IsIntParam(ParamName name) { return name >= ParamName::intParam01 && name <= ParamName::intParam20; }

enum class Comparator { Null, EqualTo, LessThan, LessThanOrEqualTo, GreaterThan, GreaterThanOrEqualTo, In, Contains, Between };

// What a parameter is compared with, as the backend reads it: "ge:3", "in:1,2", "between:5:9".
class FilterString {
public:
    // Makes a filter of integers, flags or texts. Values beyond those that the comparator takes are left out.
    template <class T>
    static std::string Filter(Comparator comparator, const std::vector<T>& parameters) {
        std::vector<std::string> texts;
        for (const T& parameter : parameters) texts.push_back(TextOf(parameter));
        return Join(comparator, std::move(texts));
    }

    static std::string EqualTo(int param) { return Filter<int>(Comparator::EqualTo, {param}); }
    static std::string LessThan(int param) { return Filter<int>(Comparator::LessThan, {param}); }
    static std::string LessThanOrEqualTo(int param) { return Filter<int>(Comparator::LessThanOrEqualTo, {param}); }
    static std::string GreaterThan(int param) { return Filter<int>(Comparator::GreaterThan, {param}); }
    static std::string GreaterThanOrEqualTo(int param) { return Filter<int>(Comparator::GreaterThanOrEqualTo, {param}); }
    static std::string Contains(int param) { return Filter<int>(Comparator::Contains, {param}); }
    static std::string In(const std::vector<int>& parameters) { return Filter(Comparator::In, parameters); }

private:
    static std::string TextOf(int value) { return std::to_string(value); }
    static std::string TextOf(bool value) { return value ? "True" : "False"; }
    static std::string TextOf(const std::string& value) { return value; }
    static std::string Join(Comparator comparator, std::vector<std::string> values);
};

// What a search asks of records: one filter for a parameter at the most.
class FilterParameters {
public:
    // Sets a parameter's filter; Comparator::Null takes it away. No integer contains anything.
    template <class T>
    FilterParameters& With(ParamName name, Comparator comparator, const std::vector<T>& values) {
        if (comparator == Comparator::Null) {
            m_filters.erase(name);
        } else if (comparator != Comparator::Contains || !std::is_same_v<T, int>) {
            m_filters[name] = FilterString::Filter(comparator, values);
        }
        return *this;
    }
    std::string GetFilter(ParamName name) const { return m_filters.contains(name) ? m_filters.at(name) : ""; }
    void Clear() { m_filters.clear(); }
    bool Empty() const { return m_filters.empty(); }

    // The filters as the end of a query, each behind an "&". Nothing is encoded.
    std::string BuildFilter() const;
    std::string ToString() const;

private:
    std::map<ParamName, std::string> m_filters;
};

}  // namespace multiplayer
