#include <gtest/gtest.h>

#include "engine/draw/pictures/sprite.h"
#include "fake_events.h"
#include "game/theming/theming_service.h"
#include "game_on_device.h"
#include "kit/foundation/service_manager.h"
#include "log_lines.h"

namespace theming {
namespace {

struct ThemedEvent : events::IEvent, IThemingEvent {
    explicit ThemedEvent(std::map<std::string, std::string> texts) : texts(std::move(texts)) {}

    events::EventStateCategory state = events::EventStateCategory::Active;
    std::map<std::string, std::string> texts;

    std::string Id() const override { return "Event"; }
    events::EventStateCategory StateCategory() const override { return state; }
    std::string GetDatasetKey() const override { return "Winter"; }
    SpritePtr TryGetImage(const std::string&) const override { return nullptr; }
    std::optional<std::string> TryGetText(const std::string& field) const override {
        return texts.contains(field) ? std::optional(texts.at(field)) : std::nullopt;
    }
};

TEST(Theming, TheFirstActiveEventComesBeforeTheBuiltInTheme) {
    LogLines log;
    const TempFolder phone;
    GameOnDevice game(phone, {.firstScene = "AppOnly"});
    const auto settings = std::make_shared<EmbeddedThemesSettingsSO>();
    settings->ThemesSettings["Winter"] = {.Graphics = {{"Decal", "Icons/Coin.png"}, {"Blank", ""}},
                                          .Localisations = {{"Title", "built in"}, {"Motto", "built in"}}};
    ThemedEvent first({{"Title", "first"}}), second({{"Title", "second"}, {"Motto", "second"}});
    FakeEvents events;
    events.AddEvent(first);
    events.AddEvent(second);
    const EmbeddedThemingProvider embedded(settings, foundation::ServiceManager::Get<content::GameContentService>()->CAS());
    const EventBasedThemingProvider live(events);
    const ThemingService themes({&embedded, &live});

    EXPECT_EQ(themes.TryGetText("Winter", "Title"), "first");
    EXPECT_EQ(themes.TryGetText("Winter", "Motto"), "built in");
    EXPECT_FALSE(themes.TryGetText("Summer", "Title"));
    first.state = events::EventStateCategory::Terminated;
    EXPECT_EQ(themes.TryGetText("Winter", "Motto"), "second");

    EXPECT_EQ(themes.TryGetImageWithBorder("Winter", "Decal", {1, 2, 3, 4})->Border(), glm::vec4(1, 2, 3, 4));
    EXPECT_FALSE(themes.TryGetImage("Winter", "Blank"));
}

}  // namespace
}  // namespace theming
