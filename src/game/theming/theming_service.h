#pragma once

#include <glm/vec4.hpp>
#include <memory>
#include <optional>

#include "engine/assets/asset.h"
#include "engine/base/list.h"
#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "kit/framework/services/service.h"

namespace content {
class ContentAbstractionSystem;
}

namespace engine {
class Sprite;
}

namespace events {
class IGameBrisaEventService;
}

namespace theming {

using SpritePtr = std::shared_ptr<engine::Sprite>;

// Provides pictures and texts by the name of a data set and of a field; none for what it doesn't have.
class IThemingProvider {
public:
    virtual ~IThemingProvider() = default;
    // The provider with the highest priority is asked first.
    virtual int Priority() const = 0;
    virtual SpritePtr TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const = 0;
    virtual std::optional<std::string> TryGetText(const std::string& datasetKey, const std::string& fieldKey) const = 0;
};

// Lets views put on the look of a season or an event. Where it has nothing, a view keeps its own.
class ThemingService : public framework::IService {
public:
    explicit ThemingService(engine::List<const IThemingProvider*> providers);

    SpritePtr TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const;
    // The image with a border that keeps its size when the image is stretched: left, bottom, right, top.
    SpritePtr TryGetImageWithBorder(const std::string& datasetKey, const std::string& fieldKey, glm::vec4 border) const;
    std::optional<std::string> TryGetText(const std::string& datasetKey, const std::string& fieldKey) const;

private:
    engine::List<const IThemingProvider*> m_providers;
};

struct EmbeddedThemeSettings {
    engine::OrderedMap<std::string, std::string> Graphics;  // paths in the content tree, by field
    engine::OrderedMap<std::string, std::string> Localisations;

    void Describe(engine::Fields& f);
};

class EmbeddedThemesSettingsSO : public engine::Asset {
public:
    engine::OrderedMap<std::string, EmbeddedThemeSettings> ThemesSettings;  // by data set

    void Describe(engine::Fields& f) override;
};

// The themes that come with the app.
class EmbeddedThemingProvider : public IThemingProvider {
public:
    EmbeddedThemingProvider(std::shared_ptr<const EmbeddedThemesSettingsSO> settings, content::ContentAbstractionSystem& cas)
        : m_embeddedThemesSettings(std::move(settings)), m_cas(cas) {}

    int Priority() const override { return 1; }
    SpritePtr TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const override;
    std::optional<std::string> TryGetText(const std::string& datasetKey, const std::string& fieldKey) const override;

private:
    const std::shared_ptr<const EmbeddedThemesSettingsSO> m_embeddedThemesSettings;
    content::ContentAbstractionSystem& m_cas;
};

// A live event that brings a theme.
class IThemingEvent {
public:
    virtual ~IThemingEvent() = default;
    virtual std::string GetDatasetKey() const = 0;
    virtual SpritePtr TryGetImage(const std::string& fieldKey) const = 0;
    virtual std::optional<std::string> TryGetText(const std::string& fieldKey) const = 0;
};

// Provides the themes of active events. Of two events with one data set only the first is asked.
class EventBasedThemingProvider : public IThemingProvider {
public:
    explicit EventBasedThemingProvider(const events::IGameBrisaEventService& eventService) : m_gameBrisaEventService(eventService) {}

    int Priority() const override { return 2; }
    SpritePtr TryGetImage(const std::string& datasetKey, const std::string& fieldKey) const override;
    std::optional<std::string> TryGetText(const std::string& datasetKey, const std::string& fieldKey) const override;

private:
    engine::Maybe<const IThemingEvent> FindEvent(const std::string& datasetKey) const;

    const events::IGameBrisaEventService& m_gameBrisaEventService;
};

}  // namespace theming
