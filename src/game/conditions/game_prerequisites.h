#pragma once

#include "kit/framework/conditions/comparison_prerequisite.h"
#include "kit/framework/conditions/prerequisite_instance.h"
#include "kit/framework/services/service.h"

namespace conditions {

// The names under which the game's conditions find their values in a package.
struct GamePrerequisiteParamTypes {
    static constexpr const char* k_gameAccount = "GameAccount";  // an account::GameAccount*
    static constexpr const char* k_overrideLevelIndex = "OverrideLevelIndex";
};

// Compares the level that the player has reached, or another one that is asked about, with a fixed one.
class MatchLevelPrerequisite : public framework::IntComparisonPrerequisiteBase {
public:
    int MatchLevel() const { return m_matchLevel; }

    std::optional<int> FirstValue(const framework::PrerequisitePackage& parameters) const override;
    std::optional<int> SecondValue(const framework::PrerequisitePackage&) const override { return m_matchLevel; }
    framework::ComparisonEnum ComparisonType() const override { return m_comparison; }
    void Describe(engine::Fields& f) override;

private:
    int m_matchLevel = 0;
    framework::ComparisonEnum m_comparison{};
};

// A condition that somebody follows. Once met, it stays so.
class GamePrerequisiteInstance : public framework::PrerequisiteInstanceBase {
public:
    // The parameters must live as long as this.
    GamePrerequisiteInstance(std::shared_ptr<const framework::IPrerequisite> prerequisite, const framework::PrerequisitePackage& parameters)
        : PrerequisiteInstanceBase(std::move(prerequisite)), m_parameters(parameters) {}

    bool Met() const override { return m_met; }
    float Progress() const override { return m_progress; }
    void Evaluate() override;

private:
    const framework::PrerequisitePackage& m_parameters;
    bool m_met = false;
    float m_progress = 0;
};

// Several of them. Met when all are, and from then on for good.
class GamePrerequisiteInstanceList : public framework::PrerequisiteInstanceListBase {
public:
    GamePrerequisiteInstanceList(const framework::PrerequisiteCollection& prerequisites, const framework::PrerequisitePackage& parameters);

    bool Met() const override { return m_met; }
    float Progress() const override { return m_met ? 1 : 0; }
    // Stops at the first one that is not met.
    void Evaluate(bool evaluatePrerequisites) override;

private:
    bool m_met = false;
};

// Tells those who follow a condition when to look at it again. What no event of the game stands for is looked at every frame.
class GamePrerequisiteCallbackService : public framework::PrerequisiteCallbackServiceBase,
                                        public framework::IService,
                                        public framework::IUpdateSubscriber {
public:
    GamePrerequisiteCallbackService();

    void Update() override;

private:
    class Polled;
    engine::Maybe<Polled> m_updateCallbacks;
};

}  // namespace conditions
