#pragma once

#include <functional>
#include <string>
#include <vector>

namespace match3 {

class IEntity;
class IMatchGameSession;

enum class MatchGameSupervisorCheckResultEnum { None, NotReady, AlreadyChecked, Ineligible, OK, Warning, Failure };

struct MatchGameSupervisorCheckResult {
    MatchGameSupervisorCheckResultEnum result = MatchGameSupervisorCheckResultEnum::None;
    std::string message;

    void AppendMessage(const std::string& line) { message += (message.empty() ? "" : "\n") + line; }
};

enum class MatchGameSupervisorCheckRequirementEnum { DontCare, No, Yes };

// Something that must be true of every match. By default a check looks once each time the board has settled.
class MatchGameSupervisorCheckBase {
public:
    virtual ~MatchGameSupervisorCheckBase() = default;

    virtual std::string Name() const;
    MatchGameSupervisorCheckResult Check(IMatchGameSession& session);

protected:
    virtual MatchGameSupervisorCheckRequirementEnum GridSettledRequirement() const { return MatchGameSupervisorCheckRequirementEnum::Yes; }
    virtual bool ValidateOncePerRequirementsMet() const { return true; }
    virtual MatchGameSupervisorCheckResult DerivedCheck(IMatchGameSession& session) = 0;

private:
    MatchGameSupervisorCheckResultEnum CheckRequirements(const IMatchGameSession& session);

    bool m_requirementsMet = false;
};

// Checks that no cell holds more than so many entities of a kind.
class MGSCMultipleEntitiesOnSameLocation : public MatchGameSupervisorCheckBase {
public:
    using Filter = std::function<bool(const IEntity&)>;
    MGSCMultipleEntitiesOnSameLocation(std::string name, Filter filter, int maxPerLocation)
        : m_name(std::move(name)), m_filter(std::move(filter)), m_maxPerLocation(maxPerLocation) {}

    std::string Name() const override { return m_name; }

private:
    MatchGameSupervisorCheckResult DerivedCheck(IMatchGameSession& session) override;

    std::string m_name;
    Filter m_filter;
    int m_maxPerLocation;
};

// Warns of whatever its checks find wrong at the end of a frame. For development and tests; play runs without one.
class MatchGameSupervisor {
public:
    void AddCheck(MatchGameSupervisorCheckBase& check) { m_checks.push_back(&check); }
    void Update(IMatchGameSession& session);

private:
    std::vector<MatchGameSupervisorCheckBase*> m_checks;
};

}  // namespace match3
