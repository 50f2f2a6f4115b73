#pragma once

#include <optional>
#include <string>
#include <vector>

namespace match3 {

class IGridCommand;

// Decides which commands may run at all.
class IMatchGameSessionCommandFilter {
public:
    virtual ~IMatchGameSessionCommandFilter() = default;
    virtual bool EvaluateCommand(const IGridCommand& command) const = 0;
};

// Lets through what all its filters let through.
class MatchGameSessionCommandFilterList : public IMatchGameSessionCommandFilter {
public:
    void AddFilter(IMatchGameSessionCommandFilter& filter) { m_filters.push_back(&filter); }
    void RemoveFilter(IMatchGameSessionCommandFilter& filter);
    bool EvaluateCommand(const IGridCommand& command) const override;

private:
    std::vector<IMatchGameSessionCommandFilter*> m_filters;
};

// Allows exactly the commands of certain texts. Until it is given some it allows everything.
class MatchGameSessionCommandStringFilter : public IMatchGameSessionCommandFilter {
public:
    void SetAllowedStrings(std::vector<std::string> allowedStrings) { m_allowedStrings = std::move(allowedStrings); }
    void Reset() { m_allowedStrings.reset(); }
    bool EvaluateCommand(const IGridCommand& command) const override;

private:
    std::optional<std::vector<std::string>> m_allowedStrings;
};

}  // namespace match3
