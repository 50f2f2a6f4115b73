#pragma once

#include "kit/framework/conditions/prerequisite_instance.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace conditions {

// A condition that somebody follows. Once met, it stays so.
class GamePrerequisiteInstanceBase : public framework::PrerequisiteInstanceBase {
public:
    // The parameters must live as long as the instance.
    GamePrerequisiteInstanceBase(std::shared_ptr<const framework::IPrerequisite> prerequisite,
                                 const framework::PrerequisitePackage& parameters, float weight = 1);

    void Evaluate() override;

protected:
    virtual void SetResult(bool met, float progress) = 0;

private:
    const framework::PrerequisitePackage& m_parameters;
};

// Remembers for this run that its condition was met.
class GamePrerequisiteInstance : public GamePrerequisiteInstanceBase {
public:
    using GamePrerequisiteInstanceBase::GamePrerequisiteInstanceBase;

    bool Met() const override { return m_met; }
    float Progress() const override { return m_progress; }

protected:
    void SetResult(bool met, float progress) override;

private:
    bool m_met = false;
    float m_progress = 0;
};

// Remembers in the account, under its own name, that its condition was met.
class GameAccountPrerequisiteInstance : public GamePrerequisiteInstanceBase {
public:
    GameAccountPrerequisiteInstance(const std::string& name, std::shared_ptr<const framework::IPrerequisite> prerequisite,
                                    const framework::PrerequisitePackage& parameters, foundation::IBufferedDataProvider& gameAccount,
                                    float weight = 1);

    bool Met() const override;
    float Progress() const override;

protected:
    void SetResult(bool met, float progress) override;

private:
    foundation::IBufferedDataProvider& m_gameAccount;
    const std::string m_metKey;
};

enum class WeightModeEnum { Disabled, Enabled };
enum class ProgressEventModeEnum { InvokeOnMet, InvokeOnProgress };

struct PrerequisiteListModes {
    framework::PrerequisiteInstanceListBase::CallbackResponseModeEnum callbackResponseMode{};
    ProgressEventModeEnum eventMode{};
    WeightModeEnum weightMode{};   // a list without weights knows no progress, and stops at the first condition that is not met
    bool allowRegression = false;  // whether the list is evaluated again although it was met
};

// Several conditions that are followed together: the list is met when all of them are.
class GamePrerequisiteInstanceList : public framework::PrerequisiteInstanceListBase {
public:
    explicit GamePrerequisiteInstanceList(std::string name = {}, PrerequisiteListModes modes = {})
        : PrerequisiteInstanceListBase(std::move(name), modes.callbackResponseMode), m_modes(modes) {}

    void AddPrerequisitesAsGamePrerequisteInstancesWithParameters(const framework::PrerequisiteCollection& prerequisites,
                                                                  const framework::PrerequisitePackage& parameters);
    // Adds conditions that the account remembers, by the list's name and their places in it.
    void AddPrerequisitesAsGameAccountPrerequisiteInstancesWithParameters(const framework::PrerequisiteCollection& prerequisites,
                                                                          const framework::PrerequisitePackage& parameters,
                                                                          foundation::IBufferedDataProvider& gameAccount);

    bool Met() const override { return m_met; }
    float Progress() const override { return m_progress; }
    void Evaluate(bool evaluatePrerequisites) override;

private:
    const PrerequisiteListModes m_modes;
    bool m_met = false;
    float m_progress = 0;
};

}  // namespace conditions
