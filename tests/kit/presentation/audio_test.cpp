#include <fmt/core.h>
#include <gmock/gmock.h>

#include "engine/app/preferences.h"
#include "engine/assets/assets.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/sound/sound_clip.h"
#include "engine/sound/voice.h"
#include "kit/content/content_service.h"
#include "kit/content/packs/app_pack.h"
#include "kit/presentation/audio/audio_providers.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "kit/presentation/sound_files.h"
#include "log_lines.h"
#include "temp_folder.h"
#include "test_engine.h"

using testing::ElementsAre;

namespace presentation {
namespace {

std::string Sound(const std::string& members, const std::string& group = "SFX") {
    return R"({"Type": "AudioData", "Data": {"AudioGroup": "Audio/Groups/)" + group + "\", " + members + "}}";
}
std::string Group(int capacity) { return R"({"Type": "AudioGroupData", "Data": {"MaxCapacity": )" + std::to_string(capacity) + "}}"; }

class AudioTest : public testing::Test {
protected:
    // Runs so many frames of a twentieth of a second.
    void Frames(int count) {
        for (int i = 0; i < count; ++i) {
            engine->RunFrame(0.05f);
            service.Update();
        }
    }

    // The sounds that can be heard, with their volumes, as "Tap 0.5". Recordings are named after their sound.
    std::vector<std::string> Heard() {
        std::vector<std::string> heard;
        for (const Voice* voice : engine->GetStage().FindAll<Voice>()) {
            if (voice->IsPlaying()) heard.push_back(fmt::format("{} {:.2g}", voice->Clip()->Name(), voice->Volume()));
        }
        return heard;
    }

    using Voice = engine::Voice;

    LogLines log;
    TestEngine engine{{
        {"Long.wav", SilentSound(4)},
        {"Other.wav", SilentSound(4)},
        {"Short.wav", SilentSound(0.5f)},
        {"Audio/Groups/SFX.json", Group(2)},
        {"Audio/Groups/Music.json", Group(1)},
        {"Audio/Usual.json", Sound(R"("Clip": "Long")")},
        {"Audio/Slow.json", Sound(R"("Clip": "Long", "FadeOutDuration": 1)")},
        {"Audio/Shy.json", Sound(R"("Clip": "Long", "LimitReachedRule": "Ignore")")},
        {"Audio/Other.json", Sound(R"("Clip": "Other", "MaxInstances": 0, "Cooldown": 0)")},
        {"Audio/Short.json", Sound(R"("Clip": "Short")")},
        {"Audio/Low.json", Sound(R"("Clip": "Short", "Pitch": {"BaseValue": 0.5})")},
        {"Audio/Abrupt.json", Sound(R"("Clip": "Long", "Looping": true, "FadeOutDuration": 0)")},
        {"Audio/Theme.json", Sound(R"("Clip": "Long", "Looping": true, "FadeInDuration": 0.2, "FadeOutDuration": 0.2)", "Music")},
        {"Saver.json", R"({"Type": "Template", "Data": {"Components": [{"Type": "SequentialAudioDataIndexSaver",
                           "Data": {"TrackIndexKey": "Track", "AudioData": "Audio/Playlist"}}]}})"},
        {"Audio/Playlist.json", Sound(R"("PlaybackMode": "Sequential", "Clips": ["Short", "Long", "Other"], "Cooldown": 0)", "Music")},
    }};
    ResourcesAudioProvider provider{engine->GetStage()};
    GameAudioService service{provider, AudioModel(engine->GetPreferences()), engine->Time(), engine->Random()};
};

TEST_F(AudioTest, ASoundThatComesTooOftenIsDroppedOrTakesTheOldestPlace) {
    Frames(1);
    EXPECT_TRUE(service.Play("Usual"));
    EXPECT_FALSE(service.Play("Usual"));  // refused, because the sound has begun in this frame
    Frames(1);
    EXPECT_FALSE(service.Play("Usual"));  // refused, because the sound's pause isn't over
    Frames(9);
    EXPECT_TRUE(service.Play("Usual"));
    Frames(1);
    EXPECT_THAT(Heard(), ElementsAre("Long 0.5", "Long 1"));
    Frames(1);
    EXPECT_THAT(Heard(), ElementsAre("Long 1"));

    service.Stop("Usual", 0);
    EXPECT_TRUE(service.Play("Shy"));
    Frames(5);
    EXPECT_FALSE(service.Play("Shy"));
}

TEST_F(AudioTest, WhileOneFadesTheNextInLineFollowsAndTheFirstGivesUpItsVoice) {
    Frames(1);
    const auto first = service.Play("Slow");
    Frames(10);
    const auto second = service.Play("Slow");
    Frames(4);
    EXPECT_THAT(Heard(), ElementsAre("Long 0.8", "Long 1"));
    EXPECT_EQ(service.Play("Slow"), first);
    Frames(10);
    EXPECT_THAT(Heard(), ElementsAre("Long 1", "Long 0.5"));
    EXPECT_NEAR(second->Volume(), 0.5f, 0.01f);
}

TEST_F(AudioTest, AFullGroupLosesItsOldestSoundAndLeavesOthersAlone) {
    Frames(1);
    service.Play("Theme");
    service.Play("Usual");
    Frames(3);
    service.Play("Short");
    Frames(3);
    EXPECT_THAT(Heard(), ElementsAre("Long 1", "Long 1", "Short 1"));
    service.Play("Other");
    Frames(2);
    EXPECT_THAT(Heard(), ElementsAre("Long 1", "Short 1", "Other 1"));  // the theme plays on

    // However many sounds come at once, the group plays only as many as it may, and those are the last ones.
    for (int i = 0; i < 30; ++i) {
        service.Play("Other");
        Frames(1);
    }
    EXPECT_LE(Heard().size(), 1 + 2 + 1);
    EXPECT_EQ(Heard().front(), "Long 1");
}

TEST_F(AudioTest, EndsAreHeardInFullAndFadesEnd) {
    Frames(1);
    service.Play("Low");  // at half its speed the sound lasts for a second
    Frames(18);
    EXPECT_THAT(Heard(), ElementsAre("Short 1"));
    Frames(4);
    EXPECT_THAT(Heard(), ElementsAre());

    service.Play("Short");
    Frames(8);
    service.Stop("Short", 1);  // asks for a second of fading, when only a tenth of the sound is left
    Frames(1);
    EXPECT_THAT(Heard(), ElementsAre("Short 0.67"));

    service.Play("Abrupt");
    Frames(2);
    service.FadeOut("Abrupt");
    Frames(1);
    EXPECT_THAT(Heard(), ElementsAre());
}

TEST_F(AudioTest, AMutedGroupGoesOnUnheard) {
    Frames(1);
    service.Play("Theme");
    Frames(2);
    EXPECT_TRUE(service.ToggleAudioGroupMute("Music"));
    EXPECT_THAT(Heard(), ElementsAre("Long 0"));
    Frames(2);
    EXPECT_THAT(Heard(), ElementsAre("Long 0"));
    EXPECT_FALSE(service.ToggleAudioGroupMute("Music"));
    EXPECT_THAT(Heard(), ElementsAre("Long 1"));

    service.SetGroupMuted("Music", true);
    GameAudioService nextRun(provider, AudioModel(engine->GetPreferences()), engine->Time(), engine->Random());
    EXPECT_TRUE(nextRun.IsGroupMuted("Music"));
}

TEST_F(AudioTest, APlaylistGoesOnWhereItWasLeft) {
    engine::Preferences& preferences = engine->GetPreferences();
    preferences.Set("Track", 7);  // saved when the list of tracks was longer
    engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("Saver"));
    std::vector<std::string> played;
    for (int i = 0; i < 3; ++i) {
        Frames(3);
        played.push_back(service.Play("Playlist")->Clip()->Name());
    }
    EXPECT_THAT(played, ElementsAre("Long", "Other", "Short"));
    EXPECT_EQ(preferences.GetInt("Track"), 1);
}

TEST(GameAudioProviderTest, PreloadedSoundsNeedNoContent) {
    struct Quality : content::IClientQualityResolver {
        void InitForPlatform(content::ContentPlatform) override {}
        content::ContentQuality GetClientQuality() override { return content::ContentQuality::High; }
    };
    const LogLines log;
    TempFolder folder;
    engine::Engine engine({.assetFolder = "assets", .dataFolder = folder.Path(), .isOffscreen = true, .isSilent = true});
    content::BaseContentService content(engine, std::make_unique<Quality>());
    GameAudioProvider provider(engine.GetStage().Create("Audio"), content.CAS());
    GameAudioService service(provider, AudioModel(engine.GetPreferences()), engine.Time(), engine.Random());
    EXPECT_FALSE(service.Play("ButtonTap"));
    const auto preloaded = engine.GetAssets().Load<PreloadedGameAudio>("Audio/Preloaded");
    preloaded->CacheAudio(provider);
    EXPECT_TRUE(service.Play("ButtonTap"));

    EXPECT_FALSE(service.Play("WorldTheme"));
    content::AppPack::Mount(content.PackManager(), "assets");
    EXPECT_TRUE(service.Play("WorldTheme"));
    EXPECT_EQ(log.warnings.size(), 2U);
}

TEST(AudioDataTest, ASoundThatCannotBeHeardIsReported) {
    const LogLines log;
    TestEngine engine{{
        {"Long.wav", SilentSound(4)},
        {"Silent.json", Sound(R"("Clips": ["Long"])")},
        {"Empty.json", Sound(R"("PlaybackMode": "Random", "Clip": "Long")")},
        {"Heard.json", Sound(R"("PlaybackMode": "Random", "Clips": ["Long"])")},
        {"Audio/Groups/SFX.json", Group(2)},
    }};
    for (const char* sound : {"Silent", "Empty", "Heard"}) EXPECT_TRUE(engine->GetAssets().Load<AudioData>(sound));
    EXPECT_THAT(log.warnings, ElementsAre(testing::HasSubstr("Silent"), testing::HasSubstr("Empty")));
}

TEST_F(AudioTest, AMissingSoundIsLoggedAndNothingPlays) {
    EXPECT_FALSE(service.Play("Nothing"));
    service.Stop("Nothing", 0);
    EXPECT_EQ(log.warnings.size(), 2U);
    EXPECT_TRUE(log.errors.empty());
}

}  // namespace
}  // namespace presentation
