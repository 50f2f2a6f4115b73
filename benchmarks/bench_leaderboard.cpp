// The cup's leaderboard of 100 rows over the board, at the reference size: frames while it scrolls, and filling it.
#include <thread>

#include "board_accounts.h"
#include "engine/app/screen.h"
#include "engine/base/random.h"
#include "engine/base/waits.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/platform/files.h"
#include "engine/ui/scroll_view.h"
#include "game/events/core/game_brisa_event_service.h"
#include "game/events/leaderboards/event_leaderboard_view.h"
#include "game/events/multiplier/multiplier_popups.h"
#include "game/world/world_scene_mono.h"
#include "game_on_device.h"
#include "kit/framework/flow/flow_input.h"
#include "measure_frames.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/social/image_downloader_service.h"
#include "services/backend/transport/http_request_provider.h"
#include "test_engine.h"

namespace {

// Needs a running game that has registered T, since the result is dereferenced.
template <class T>
T& AppService() {
    return *framework::AppMono::Instance()->GetServiceManager().GetService<T>();
}

// A player who has won a level of the cup, and looks at his rank.
class AtLeaderboard {
public:
    AtLeaderboard() {
        engine::SetLowestLogLevel(engine::LogLevel::Error);
        // Stretches the cup to 9000 days. The changed content must be on the server before
        // PrepareAccount starts the first game.
        engine::Value cup = m_server.Content().ReadJson("events/MayorsCup/event.json");
        cup.Set("calendar", engine::ParseJson(R"({"first-day": 0, "days": 9000, "every-days": 9999})"));
        m_server.Content().Put("events/MayorsCup/event.json", engine::WriteJson(cup));
        PrepareAccount();

        // Emplacing first destroys the game that PrepareAccount left, so the two never use the
        // phone's folder at once. The new game starts from the account saved there.
        m_game.emplace(m_phone, DeviceSetup{.width = 1080, .height = 1920, .clock = &m_clock, .server = &m_server});
        WaitFor([&] { return world::WorldSceneMono::Instance() && Cup() && Cup()->CanShowMedallion(); });
        ReachIdleBoard();
        // Reports a victory directly instead of playing a level; the wait below lasts until the
        // cup has all its 100 scores.
        AppService<account::MatchGameManagerService>().OnMatchResultEvent({match_scene::MatchOutcome::Won});
        WaitFor([&] { return Cup()->LeaderboardScores().size() == 100; });
        world::WorldSceneServices& services = world::WorldSceneMono::Instance()->Services();
        world::WorldSceneMono::Instance()->GetFlowStack().Push(
            services.life->New<events::FSMultiplierLeaderboardMainPopup>(services, *Cup()));
        WaitFor([&] { return IsOnTop("FSMultiplierLeaderboardMainPopup"); });
    }

    // Empty as long as no such event is there, which is why the constructor tests it before use.
    std::shared_ptr<events::MultiplierLeaderboardEvent> Cup() const {
        return AppService<events::GameBrisaEventService>().GetEarliestEventByType<events::MultiplierLeaderboardEvent>();
    }
    // Searches the stage at each call, and finds the list only once the popup is open.
    events::EventLeaderboardComponent& List() { return *m_game->Engine().GetStage().Find<events::EventLeaderboardComponent>(); }

    void PlayFrame() {
        m_game->RunFrame();
        m_game->Engine().GetDrawing().DrawFrame();
        m_game->Engine().GetScreen().Present();
    }

private:
    void PrepareAccount() {
        m_game.emplace(m_phone, DeviceSetup{.clock = &m_clock, .server = &m_server});
        m_game->WaitForLevel();
        m_game->ReachObjectives();
        // The account is changed and saved only after the finished level has no life deduction
        // pending.
        WaitFor([] { return !AppService<account::PlayerLivesService>().IsLifeDeductionPromised(); });
        account::GameAccount& account = m_game->Account();
        account.Ints().Set(framework::NextSceneProvider::k_diversionsKey, 0);
        account.MatchGameProgress().SetLevelIndex(26);
        SkipBoardIntroductions(account);
        account.SaveOnDevice();
    }

    // Plays on past all that is introduced at this level.
    void ReachIdleBoard() {
        // This condition also acts: each time it is evaluated, it presses every active button with
        // one of the three names, and only then asks whether the board waits for input. So popups
        // that come one after another are all closed.
        WaitFor([&] {
            for (auto* button : m_game->Engine().GetStage().FindAll<framework::FIButton>()) {
                const std::string name = button->Object().Name();
                if (button->Object().IsActiveInHierarchy() && (name == "Close" || name == "Claim" || name == "Continue"))
                    button->OnPressed();
            }
            return IsOnTop("FSWaitForWorldSceneInput");
        });
    }

    // Being on top isn't enough: a state that isn't Active yet, or no longer, doesn't count.
    static bool IsOnTop(std::string_view name) {
        const auto top = world::WorldSceneMono::Instance()->GetFlowStack().Top();
        return top && top->Name() == name && top->CurrentState() == framework::FlowState::State::Active;
    }
    // Throws when the limit is reached, so that no benchmark measures a scene that was only half
    // prepared.
    void WaitFor(const std::function<bool()>& condition) {
        if (!m_game->RunUntil(condition, 5000)) throw engine::Error("The leaderboard doesn't come");
    }

    // The server takes its folder and the clock, so they come before it. The game is last and so
    // is destroyed first, while all that it uses still exists.
    const TempFolder m_phone, m_serverFolder;
    FakeClock m_clock;
    stand_ins::Server m_server{{m_serverFolder.Path(), stand_ins::ContentFiles::ProjectFolder(), 1}, m_clock};
    std::optional<GameOnDevice> m_game;
};

// From the first row to the last in five seconds.
void BM_ScrollHundredRows(benchmark::State& state) {
    AtLeaderboard player;
    engine::ScrollView& view = *player.List().Object().FindInParents<engine::ScrollView>();
    int frame = 0;
    MeasureFrames(state, [&] {
        // Position 1 is the first row. Frame 0 gives 1, frame 150 gives 0.5 and frame 299 about
        // 0.003; frame 300 would start again at 1, so the 300 iterations make one pass.
        view.SetVerticalPosition(1 - static_cast<float>(frame++ % 300) / 300);
        player.PlayFrame();
    });
}
BENCHMARK(BM_ScrollHundredRows)->Unit(benchmark::kMillisecond)->UseRealTime()->Iterations(300);

// The one frame in which the popup opens.
void BM_FillHundredRows(benchmark::State& state) {
    AtLeaderboard player;
    for (auto _ : state) {
        // The popup is open already, so this fills its list again with the same scores. The frame
        // after it is timed too, as it includes the work that the filling leaves to the next
        // update and drawing.
        player.List().DisplayLeaderboardScores(player.Cup()->LeaderboardScores(), player.Cup()->RankRewards());
        player.PlayFrame();
    }
}
BENCHMARK(BM_FillHundredRows)->Unit(benchmark::kMillisecond)->Iterations(10);

// A transport that answers every request for a picture at once.
class PartnersPictures : public backend::IHttpRequestProvider {
public:
    explicit PartnersPictures(std::string picture) : m_picture(std::move(picture)) {}

    // Ignores the request: each address gets the same picture in a task that is already completed,
    // so no network time gets into the measurement.
    engine::Task<backend::HttpResponse> SendRequest(backend::HttpRequest) override {
        return engine::CompletedTask(backend::HttpResponse::Answer(200, {}, m_picture));
    }

private:
    const std::string m_picture;
};

// Makes a picture as busy as a photo, which its format can't shrink much.
std::string Photo(int side, const TempFolder& folder) {
    engine::Pixels pixels(side, side);
    engine::Random random(1);
    // Eight neighbours share a base colour, and noise fills the low three bits of each channel.
    // For i = 128 the step is 16, 16 * 0x010203 is 0x102030, which the mask leaves as it is, and
    // the pixel is 0xFF102030 plus noise of at most 0x070707. The fixed seed makes the same
    // picture in every run.
    for (std::size_t i = 0; i < pixels.data.size(); ++i)
        pixels.data[i] = 0xFF000000 | (static_cast<std::uint32_t>(i / 8) * 0x010203 & 0xF0F0F0) | (random.Bits() & 0x070707);
    const std::string path = folder.Path() + "/Photo.png";
    engine::WritePng(pixels, path);
    return engine::ReadFile(path).value();
}

// Asks for the faces of a hundred rows. The first argument is a face's size in pixels; with the second, the faces lie on the device
// already. The counters tell the main thread's own work: for one face, and in the longest frame.
void BM_AskForHundredFaces(benchmark::State& state) {
    constexpr int k_faces = 100;
    TestEngine engine;
    const TempFolder folder;
    PartnersPictures partner(Photo(static_cast<int>(state.range(0)), folder));
    double all = 0, longest = 0;
    const auto ask = [&](const std::string& cache) {
        // A new service for each call, so a second call can find the faces in the cache folder but
        // not in the memory of the first.
        social::ImageDownloaderService images(partner, engine->GetDrawing(), cache);
        std::vector<engine::Task<std::shared_ptr<engine::Sprite>>> faces;
        const auto playFrame = [&](const auto& play) {
            const double before = OwnWork();
            play();
            all += OwnWork() - before;
            longest = std::max(longest, OwnWork() - before);
        };
        playFrame([&] {
            // All requests go out within one measured frame, each with its own address, so that no
            // two rows share a picture.
            for (int i = 0; i < k_faces; ++i) faces.push_back(images.RequestSprite(fmt::format("https://a.invalid/{}.png", i)));
        });
        while (!std::ranges::all_of(faces, [](const auto& face) { return face.IsCompleted(); })) {
            playFrame([&] { engine->RunFrame(0.016f); });
            // Lets other threads get on with their work. It lies outside playFrame, so it adds
            // nothing to the counters.
            std::this_thread::sleep_for(std::chrono::milliseconds(1));
        }
    };
    for (auto _ : state) {
        const TempFolder cache;
        if (state.range(1)) {
            ask(cache.Path());
            std::this_thread::sleep_for(std::chrono::seconds(5));  // until the faces are written to the cache
            // Forgets the round that filled the cache, so the counters tell only of the round that
            // reads from it.
            all = longest = 0;
        }
        ask(cache.Path());
    }
    // Divides by the faces of a single round, which fits the one iteration set below; further
    // iterations without the cache would add up in the sum.
    state.counters["ms/face"] = all / k_faces;
    state.counters["ms in longest frame"] = longest;
}
// Six runs: three sizes, each without and with the cache. With it, the benchmark's own time
// includes the first round and the five seconds of waiting, so compare the counters instead.
BENCHMARK(BM_AskForHundredFaces)->ArgsProduct({{160, 512, 1024}, {0, 1}})->Unit(benchmark::kMillisecond)->Iterations(1);

}  // namespace

BENCHMARK_MAIN();
