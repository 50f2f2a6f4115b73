#pragma once

#include "kit/framework/conditions/prerequisite_instance.h"

namespace foundation {
class IBufferedDataProvider;
}

namespace conditions {

// A condition that somebody follows. Once met, it stays so.
class GamePrerequisiteInstanceBase : public framework::PrerequisiteInstanceBase {
public:
    // The parameters must live as long as this.
    GamePrerequisiteInstanceBase(std::shared_ptr<const framework::IPrerequisite> prerequisite,
                                 const framework::PrerequisitePackage& parameters, float weight = 1);

    void Evaluate() override;

protected:
    virtual void SetResult(bool met, float progress) = 0;

private:
    const framework::PrerequisitePackage& m_parameters;
};

// Remembers it for this run.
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

// Remembers it in the account, under its name.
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
    WeightModeEnum weightMode{};   // without weights it knows no progress, and stops at the first that is not met
    bool allowRegression = false;  // is evaluated again although it is met
};

// Several of them: met when all are.
class GamePrerequisiteInstanceList : public framework::PrerequisiteInstanceListBase {
public:
    explicit GamePrerequisiteInstanceList(std::string name = {}, PrerequisiteListModes modes = {})
        : PrerequisiteInstanceListBase(std::move(name), modes.callbackResponseMode), m_modes(modes) {}

    void AddPrerequisitesAsGamePrerequisteInstancesWithParameters(const framework::PrerequisiteCollection& prerequisites,
                                                                  const framework::PrerequisitePackage& parameters);
    // The account knows them by the list's name and their places in it.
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
