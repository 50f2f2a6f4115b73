#pragma once

#include <mutex>
#include <optional>

#include "engine/base/task.h"
#include "services/analytics/compliance/age_result.h"

namespace analytics {

// How the two stores' plug-ins answer. They may call from any thread.
class IMainStoreAgeCallbacks {
public:
    virtual ~IMainStoreAgeCallbacks() = default;
    virtual void OnSuccess(int ageLower, int ageUpper, int userStatus, const std::string& installId) = 0;
    virtual void OnFailure(int errorCode, const std::string& errorMessage) = 0;
    virtual void OnComplete() = 0;
};

class ISecondStoreAgeCallbacks {
public:
    virtual ~ISecondStoreAgeCallbacks() = default;
    virtual void OnSuccess(const std::string& responseStatus, const std::optional<std::string>& userStatus, const std::string& userId,
                           const std::string& approvalDate, int ageLower, int ageUpper) = 0;
    virtual void OnFailure(int errorCode, const std::string& errorMessage) = 0;
};

// The app's native plug-ins that ask the stores. Testers can make them give canned answers.
class IAgeSignalsPlugin {
public:
    virtual ~IAgeSignalsPlugin() = default;
    virtual void CheckAge(IMainStoreAgeCallbacks& callbacks) = 0;
    virtual void CheckAge(ISecondStoreAgeCallbacks& callbacks) = 0;
    virtual void SetupForTests(int option) = 0;
    virtual void SetCheckToCauseException(int errorCode) = 0;
    virtual void ResetCheckToProduction() = 0;
};

// Asks one store. What goes wrong there is a result too; a plug-in that never answers keeps the request waiting.
class AgeProvider : public engine::Living {
public:
    explicit AgeProvider(IAgeSignalsPlugin& plugin) : m_plugin(plugin) {}

    engine::Task<AgeResult> RequestAgeInformation();
    // Does nothing and returns 0: the stores take no age thresholds.
    int SetAgeRangeThresholds(int, int, int) { return 0; }

    void SetupForTests(int option) { m_plugin.SetupForTests(option); }
    virtual void SetCheckToCauseException(int) {}
    virtual void ResetCheckToProduction() {}

protected:
    virtual void CheckAge() = 0;
    // Ends the check with the store's result; without one, the last result holds.
    void Answer(std::optional<AgeResult> result);

    IAgeSignalsPlugin& m_plugin;

private:
    std::optional<AgeResult> TryGetAnswer();

    std::mutex m_mutex;  // protects the next two members
    AgeResult m_result{AgeResult::PlatformState::Unknown};
    bool m_isPending = false;
};

class MainStoreAgeProvider : public AgeProvider, public IMainStoreAgeCallbacks {
public:
    using AgeProvider::AgeProvider;

    void SetCheckToCauseException(int errorCode) override { m_plugin.SetCheckToCauseException(errorCode); }
    void ResetCheckToProduction() override { m_plugin.ResetCheckToProduction(); }

    void OnSuccess(int ageLower, int ageUpper, int userStatus, const std::string& installId) override;
    void OnFailure(int errorCode, const std::string& errorMessage) override;
    void OnComplete() override;

protected:
    void CheckAge() override { m_plugin.CheckAge(*this); }
};

class SecondStoreAgeProvider : public AgeProvider, public ISecondStoreAgeCallbacks {
public:
    using AgeProvider::AgeProvider;

    void OnSuccess(const std::string& responseStatus, const std::optional<std::string>& userStatus, const std::string& userId,
                   const std::string& approvalDate, int ageLower, int ageUpper) override;
    void OnFailure(int, const std::string&) override { Answer(AgeResult{AgeResult::PlatformState::AmzFailed, -1, -1}); }

protected:
    void CheckAge() override { m_plugin.CheckAge(*this); }
};

}  // namespace analytics
