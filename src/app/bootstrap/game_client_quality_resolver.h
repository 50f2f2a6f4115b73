#pragma once

#include "kit/content/variants/client_permutation_set_manager.h"
#include "kit/framework/conditions/prerequisite.h"

namespace engine {
class Assets;
class Engine;
class Preferences;
}  // namespace engine

namespace bootstrap {

// A quality, and the conditions that a device must meet to get it.
struct ClientQualitySettings {
    content::ContentQuality ContentQuality = content::ContentQuality::Medium;
    framework::PrerequisiteCollection Prerequisites;

    void Describe(engine::Fields& f);
};

// Decides the content quality of this device: the one chosen by hand, or else the first of the platform's list that fits.
class GameClientQualityResolver : public content::IClientQualityResolver {
public:
    // Gathers the facts of this device by itself.
    explicit GameClientQualityResolver(engine::Engine& engine);
    GameClientQualityResolver(const engine::Assets& assets, const engine::Preferences& preferences,
                              const framework::PrerequisitePackage& deviceFacts)
        : m_assets(assets), m_preferences(preferences), m_prerequisitePackage(deviceFacts) {}

    // The facts that the list's conditions may ask about. Sizes are in megabytes, the frequency in megahertz; what the system doesn't tell
    // is 0 or empty.
    static framework::PrerequisitePackage FactsOfThisDevice();

    void InitForPlatform(content::ContentPlatform platform) override;
    content::ContentQuality GetClientQuality() override { return m_lastResolvedQuality = Resolve(); }
    content::ContentQuality LastResolvedQuality() const { return m_lastResolvedQuality; }

private:
    content::ContentQuality Resolve() const;

    const engine::Assets& m_assets;
    const engine::Preferences& m_preferences;
    framework::PrerequisitePackage m_prerequisitePackage;
    engine::List<ClientQualitySettings> m_clientQualitySettings;
    content::ContentQuality m_lastResolvedQuality = content::ContentQuality::Medium;
};

}  // namespace bootstrap
