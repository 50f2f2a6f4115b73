#pragma once

#include "kit/content/variants/client_permutation_set_manager.h"

namespace engine {
class Preferences;
}

namespace bootstrap {

// Decides the content quality of this device: the one chosen by hand, or else the usual one.
class GameClientQualityResolver : public content::IClientQualityResolver {
public:
    explicit GameClientQualityResolver(const engine::Preferences& preferences) : m_preferences(preferences) {}

    void InitForPlatform(content::ContentPlatform) override {}
    content::ContentQuality GetClientQuality() override;
    content::ContentQuality LastResolvedQuality() const { return m_lastResolvedQuality; }

private:
    const engine::Preferences& m_preferences;
    content::ContentQuality m_lastResolvedQuality = content::ContentQuality::Medium;
};

}  // namespace bootstrap
