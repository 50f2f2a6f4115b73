/*
 * Tests the path of a haptic effect from a button, a view message or a debug page through the
 * queue of the feedback service to the device. A recording vibrator stands at the end of that path
 * and keeps each effect playing until the test finishes it, which makes waiting and overlap
 * visible. Time reaches the service through its update call, so a test queues effects, runs a
 * frame and compares what was started in it. The later tests add the game's own service, which
 * ties the feedback service to the player's stored setting.
 */
#include <gmock/gmock.h>

#include "engine/app/preferences.h"
#include "engine/base/main_loop.h"
#include "engine/base/undo.h"
#include "engine/data/type_registry.h"
#include "engine/platform/files.h"
#include "engine/scene/scene_object.h"
#include "engine/scene/stage.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "fake_clock.h"
#include "kit/framework/roots/app_mono.h"
#include "kit/framework/widgets/toggles.h"
#include "kit/haptics/android_haptics_adapter.h"
#include "kit/haptics/game_haptics_service.h"
#include "kit/haptics/haptic_feedback_service.h"
#include "kit/haptics/haptics_debug_page.h"
#include "match3/views/bridge/message_listeners.h"
#include "test_engine.h"

using namespace haptics;
using enum haptics::HapticEffectType;
using testing::ElementsAre;
using testing::IsEmpty;

namespace {

// A vibrator that writes down what it is to play, and goes on playing until the test ends it.
class Vibrator : public haptics::IHapticsPluginAdapter {
public:
    void Play(haptics::HapticEffectType effect, std::function<void()> onFinished) override {
        m_played.push_back(effect);
        m_playing.push_back(std::move(onFinished));
    }
    bool VibrationSupported() const override { return true; }
    bool VibrationEnabledInSystemSettings() const override { return true; }

    std::vector<haptics::HapticEffectType> Played() { return std::exchange(m_played, {}); }
    void Finish() {
        // Takes the list out before calling, so a callback that starts another effect adds to a
        // fresh list and not to the one being walked.
        for (const auto& onFinished : std::exchange(m_playing, {})) onFinished();
    }

private:
    std::vector<haptics::HapticEffectType> m_played;
    std::vector<std::function<void()>> m_playing;
};

struct Haptics {
    // Returns just the effects started in this frame, since Played empties the record.
    std::vector<haptics::HapticEffectType> Frame(float seconds = 0.1f) {
        service.HandleUpdate(seconds);
        return vibrator.Played();
    }
    std::vector<haptics::HapticEffectType> NextFrame() {
        vibrator.Finish();
        return Frame();
    }

    // Must stay above the service, which is constructed with a reference to it and is destroyed
    // first.
    Vibrator vibrator;
    haptics::HapticFeedbackService service{vibrator, 1, 2};
};

}  // namespace

TEST(HapticsTest, TheMostImportantPlaysFirstAndOneAtATime) {
    Haptics haptics;
    haptics.service.SetEnabled(true);
    haptics.service.QueueHapticEffect(ImpactHard, 7, 0);
    haptics.service.QueueHapticEffect(Selection, 1, 0);
    haptics.service.QueueHapticEffect(ImpactLight, 7, 0);
    haptics.service.QueueHapticEffect(ImpactMedium, 9, 0);  // is dropped, because the queue is full

    // Of the two effects with priority 7, the one queued later plays first. Selection, with
    // priority 1, comes last.
    EXPECT_THAT(haptics.Frame(), ElementsAre(ImpactLight));
    haptics.service.QueueHapticEffect(ImpactMedium, 9, 0);  // has to wait, because another effect is playing
    EXPECT_THAT(haptics.Frame(), IsEmpty());
    EXPECT_THAT(haptics.NextFrame(), ElementsAre(ImpactHard));
    EXPECT_THAT(haptics.NextFrame(), ElementsAre(Selection));
    // Neither ImpactMedium is expected to play, although 9 is the highest priority here: just the
    // three effects accepted at the start come out.
    EXPECT_THAT(haptics.NextFrame(), IsEmpty());
}

TEST(HapticsTest, EffectsWaitForTheirTimeAndWhileSwitchedOff) {
    Haptics haptics;
    haptics.service.QueueHapticEffect(ImpactHard, 1, 0);  // is dropped, because haptics are off at first
    haptics.service.SetEnabled(true);
    haptics.service.QueueHapticEffect(Selection, 1, 0.5f);
    EXPECT_THAT(haptics.Frame(0.25f), IsEmpty());
    haptics.service.SetEnabled(false);
    // The second that passes while haptics are off does not count towards the delay, and the
    // queued effect survives it. 0.25 before and 0.125 + 0.125 after make up the 0.5, and these
    // fractions are exact in floating point.
    EXPECT_THAT(haptics.Frame(1), IsEmpty());
    haptics.service.SetEnabled(true);
    EXPECT_THAT(haptics.Frame(0.125f), IsEmpty());
    EXPECT_THAT(haptics.Frame(0.125f), ElementsAre(Selection));
}

TEST(HapticsTest, AnEffectThatThePhoneRefusesSilencesNoLaterOne) {
    struct : haptics::IVibrationPlugin {
        void Call(const std::string& method, std::int64_t) override {
            calls.push_back(method);
            // The call is recorded before this check, so it is the first one that fails and it
            // still shows up in the list.
            if (calls.size() == 1) throw engine::Error("The vibrator is busy");
        }
        bool HasVibrator() const override { return true; }
        int SystemSetting(const std::string&) const override { return 1; }

        std::vector<std::string> calls;
    } plugin;
    FakeClock clock;
    engine::MainLoop loop;
    haptics::AndroidHapticsAdapter phone(plugin, clock);
    haptics::HapticFeedbackService service(phone, 1, 2);
    service.SetEnabled(true);
    service.QueueHapticEffect(Selection, 1, 0);
    // The error reaches the caller of the update. The refused effect must not be taken for one
    // that is still playing, or ImpactHard would wait for it forever.
    EXPECT_THROW(service.HandleUpdate(0), engine::Error);
    // Lets a second pass on the phone's clock and runs the main loop once before the next effect
    // is queued.
    clock.Advance(engine::TimeSpan::Seconds(1));
    loop.BeginFrame();
    loop.Pass();
    service.QueueHapticEffect(ImpactHard, 1, 0);
    service.HandleUpdate(0);
    EXPECT_THAT(plugin.calls, ElementsAre("vibrateAsSelection", "vibrateAsImpactHard"));
}

// The third button is a switch: its effect depends on its setting.
TEST(HapticsTest, EachKindOfButtonIsFeltOnce) {
    TestEngine engine;
    engine->GetAssets().AddSource(std::make_unique<engine::FolderSource>("assets"));
    Haptics haptics;
    // Haptics are off in a new feedback service and nothing here switches them on, so it is this
    // service that does, given fresh preferences.
    haptics::GameHapticsService game(haptics.service, engine->GetPreferences());
    engine->GetStage().Create("App").Add<framework::AppMono>().GetServiceManager().AddService(game);
    for (const char* kind : {"Kit/Parts/Spring", "Kit/Parts/Tap", "Match/HUD/MenuToggle"}) {
        auto& object = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>(kind));
        // Sets a switch to on and then off before tapping it. Buttons without a toggle component
        // are simply tapped twice.
        for (const bool isOn : {true, false}) {
            if (const auto toggle = object.Find<framework::UIToggleMono>()) toggle->SetButtonAnimationTriggers(isOn);
            auto& button = *object.Find<engine::Button>();
            // Goes through a whole tap, with a frame between down and up. However many of these
            // steps could trigger an effect, one Selection is expected in all, and the second
            // frame shows that no other was left in the queue.
            button.OnPointerEnter({});
            button.OnPointerDown({});
            engine->RunFrame(0.1f);
            button.OnPointerUp({});
            button.Click();
            engine->RunFrame(0.1f);
            EXPECT_THAT(haptics.NextFrame(), ElementsAre(Selection)) << kind << isOn;
            EXPECT_THAT(haptics.NextFrame(), IsEmpty()) << kind << isOn;
        }
    }
}

TEST(HapticsTest, AMessageToAViewIsFeltUnlessThePlayerSwitchedHapticsOff) {
    TestEngine engine({{"Messages.json", R"({"Type": "HapticDictionarySO", "Data": {"Dictionary": {
                            "Landed": {"Type": "ImpactMedium", "Priority": 3, "Delay": 0.25}}}})"},
                       {"View.json", R"({"Type": "Template", "Data": {"Name": "View", "Components": [
                            {"Type": "EVMLHapticsTrigger", "Data": {"HapticsForMessages": "Messages"}}]}})"}});
    Haptics haptics;
    haptics::GameHapticsService game(haptics.service, engine->GetPreferences());
    auto& app = engine->GetStage().Create("App").Add<framework::AppMono>();
    app.GetServiceManager().AddService(game);
    // The view trigger and the debug page are given no service, so it is registered globally here.
    // The removal is tied to this scope and comes before haptics is destroyed, so later tests do
    // not find a dead service.
    foundation::ServiceManager::Add(haptics.service);
    const engine::Undo remove(&foundation::ServiceManager::Remove<HapticFeedbackService>);
    auto& view = engine->GetStage().Create(*engine->GetAssets().Load<engine::Template>("View"));
    auto& trigger = *view.Find<match3::EVMLHapticsTrigger>();

    EXPECT_EQ(trigger.ReceiveMessage("Gone"), match3::EntityViewMessageResponseEnum::Ignored);
    EXPECT_EQ(trigger.ReceiveMessage("Landed"), match3::EntityViewMessageResponseEnum::Responded);
    // The dictionary gives "Landed" a delay of 0.25 seconds, so it is felt in the second of two
    // frames of 0.125. The unknown "Gone" was ignored and queued nothing.
    EXPECT_THAT(haptics.Frame(0.125f), IsEmpty());
    EXPECT_THAT(haptics.Frame(0.125f), ElementsAre(ImpactMedium));

    // ImpactMedium is still playing and would hold back the next effect.
    haptics.vibrator.Finish();
    engine->GetStage().Create("Page").Add<haptics::HapticsDebugPage>().PlayHapticEffect(ImpactHard);
    // Updates the feedback service through the service manager instead of Frame, so the record is
    // read directly afterwards. No time has to pass, as the page's effect is due at once.
    foundation::ServiceManager::Update(0);
    EXPECT_THAT(haptics.vibrator.Played(), ElementsAre(ImpactHard));

    haptics.vibrator.Finish();
    game.SetEnabled(false);
    trigger.ReceiveMessage("Landed");
    EXPECT_THAT(haptics.Frame(1), IsEmpty());
    // A new pair of services on the same preferences acts as a restart: the player's choice to
    // switch haptics off must have been stored.
    haptics::HapticFeedbackService afterRestart(haptics.vibrator, 1, 2);
    EXPECT_FALSE(haptics::GameHapticsService(afterRestart, engine->GetPreferences()).Enabled());
}
