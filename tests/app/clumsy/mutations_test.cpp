/*
 * Damages what a phone or its servers hold, lets the clumsy player go on playing with it, and
 * checks that he still finds a way on and that the log names the culprits. A run starts sound,
 * then BreakThings notes where the game keeps its things, switches it off, draws one kind of
 * damage and does it one to three times. The next Take meets the damage, and TryEverything plays
 * while renewing the faults that FindBack clears. The ways of breaking collect in m_culprits what
 * the log must name, and the final check adds to it before it compares. Assets are read by
 * relative path, so the tests run from the folder that holds "assets" and "tests".
 */
#include <filesystem>
#include <fstream>
#include <gmock/gmock.h>

#include "app/bootstrap/remote_settings_data_models.h"
#include "app/clumsy/breaker.h"
#include "app/clumsy/clumsy_player.h"
#include "app/clumsy/seeds.h"
#include "engine/app/folders.h"
#include "engine/base/text.h"
#include "engine/platform/files.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/files/encrypted_file_system.h"
#include "kit/foundation/files/pass_phrase.h"
#include "match3/core/levels/level_file.h"
#include "rules/account/progress/match_game_manager_service.h"
#include "rules/account/saving/player_state_service.h"
#include "rules/events/reward_items.h"
#include "rules/match_scene/levels/level_validation.h"
#include "services/backend/game_manager_service.h"
#include "services/content/game_content_service.h"
#include "stand_ins/server/calendar.h"

namespace clumsy {

using engine::Value;

namespace {

namespace fs = std::filesystem;

Value ReadData(const std::string& path) { return engine::ParseJson(engine::ReadFile(path).value()); }

// The settings that the studio can change from afar, each with all the members that it can have.
const Value::Object& Settings() {
    // Built once, on first use. The order matters, as a setting is drawn by its index. Nothing
    // removes duplicates, so a name that is in both sources is drawn twice as often.
    static const Value::Object s_settings = [] {
        Value::Object settings = ReadData("tests/app/clumsy/settings.json").AsObject();
        const Value builtIn = ReadData("assets/Settings/GameSettings.json");
        for (const Value::Member& model : builtIn.Find("DataModels")->AsObject()) {
            constexpr std::size_t k_membersOfAll = 2;  // the members that every model has: its type and its priority
            // A model of two members has nothing of its own to break and is left out; one of three
            // is taken.
            if (model.value.AsObject().size() > k_membersOfAll)
                settings.push_back({model.value.Find("TypeAndVersion")->AsText(), model.value});
        }
        return settings;
    }();
    return s_settings;
}

// The game's own files, which a pack may replace. Those for testers are left out.
const std::vector<std::string>& GameFiles() {
    static const std::vector<std::string> s_files = [] {
        std::vector<std::string> files = {"Scenes/World_Portrait.json", "Scenes/MatchGame_Portrait.json"};
        for (const char* folder : {"DATA", "EntitySpecifications", "EVENTS", "FEATURES", "FTUE", "Hud", "Icons", "Inventory", "Kit",
                                   "Match", "Prefabs", "Rewards", "Settings", "Shop", "SweepStake", "TOKENS", "WORLD"}) {
            for (const auto& entry : fs::recursive_directory_iterator(fs::path("assets") / folder)) {
                // The paths lose their "assets/" here, as in "DATA/MATCH/a.json", because the
                // users of this list put it in front again when they read a file, and need the
                // bare path for its place in a pack.
                if (entry.is_regular_file() && entry.path().extension() != ".md")
                    files.push_back(entry.path().lexically_relative("assets"));
            }
        }
        // A directory is walked in no specified order. Without sorting, the same seed could draw
        // another file on another machine, and a failure could not be repeated.
        std::ranges::sort(files);
        return files;
    }();
    return s_files;
}

// The name by which the game's content finds an asset's file.
std::string VirtualName(const fs::path& file, const std::string& bytes) {
    // The data decides, not just the extension: X.svg becomes X.png, X.json without a "Type" stays
    // X.json, with the type "Template" it becomes X.prefab and with another type X.asset. JSON is
    // parsed for this, so callers must pass the bytes before they are broken.
    if (file.extension() != ".json") return file.stem().string() + (file.extension() == ".svg" ? ".png" : file.extension().string());
    const Value data = engine::ParseJson(bytes);
    const Value* const type = data.Find("Type");
    const char* const extension = !type ? ".json" : *type == Value("Template") ? ".prefab" : ".asset";
    return file.stem().string() + extension;
}

// The error with which the given function fails to read some data; empty when it succeeds.
template <class Read>
std::string ProblemOf(Read read) {
    // Other exceptions than engine::Error are not caught and go on to the caller, so they don't
    // count as a problem that the game reports properly.
    try {
        read();
        return {};
    } catch (const engine::Error& error) {
        return error.what();
    }
}

// Whether each of the event's rewards can be reached and gives all that it lists.
bool IsWorthWinning(const events::Event& event) {
    // A goal counts as reachable when all its rules yield a value. As all_of is true of an empty
    // range, a goal without rules passes, and so does an event without goals or rewards.
    const auto canBeReached = [](const events::GoalPtr& goal) {
        return std::ranges::all_of(goal->Rules, [](const events::GoalRule& rule) { return rule.TryGetRuleValue().has_value(); });
    };
    // Compares counts: if a reward lists three credits and converts to two items, something that
    // was promised would not be given.
    const auto givesAll = [](const events::RewardPtr& reward) {
        return events::RewardToItemBaseConverter::ToItemBaseArray(*reward).size() == reward->Credits.size();
    };
    return std::ranges::all_of(event.Goals(), canBeReached) && std::ranges::all_of(event.Rewards(), givesAll);
}

}  // namespace

// A clock that runs at the right pace, but shows another time.
class WrongClock : public FakeClock {
public:
    // Added at each reading and never mixed into now, so now stays the true time: with now at
    // 12:00 and an error of -1 hour, the phone shows 11:00.
    engine::TimeSpan error;

    engine::DateTime UtcNow() const override { return now + error; }
};

// The studio's servers, what they answer, its packs or the saved game hold one to three broken things, from the start or all at
// once while somebody plays; or the phone's clock is wrong.
class MutatedGame : public ClumsyPlayer {
protected:
    explicit MutatedGame(int seed) : ClumsyPlayer(seed), m_breaker(m_chance) { AllowError(""); }

    // Breaks one to three things of the device that the player has just used, or of what it gets from the servers.
    void BreakThings() {
        // These three need a running game, so they are read before SwitchOff. The ways below work
        // on files and records while the game is off and rely on them.
        m_gameFolder = Game().Engine().GetFolders().PersistentData();
        m_player = Service<backend::GameManagerService>().Id();
        m_level = Service<account::MatchGameManagerService>().MainLevelParameterProvider()->GetLevelParameters().levelID;
        SwitchOff();
        static constexpr void (MutatedGame::* k_ways[])() = {
            &MutatedGame::BreakASetting, &MutatedGame::BreakAnEvent, &MutatedGame::BreakAPack,    &MutatedGame::BreakHisLevel,
            &MutatedGame::BreakTheSave,  &MutatedGame::BreakARoute,  &MutatedGame::BreakTheClock, &MutatedGame::BreakWhatTheBackendHolds,
            &MutatedGame::LoseAFile};
        const auto way = k_ways[Draw(std::size(k_ways))];
        // One way is drawn and then repeated, so the things broken in a run are all of one kind.
        // Draw(3) gives 0 to 2, hence one to three things. A way may also find nothing to break
        // and return.
        for (int things = 1 + Draw(3); things > 0; --things) (this->*way)();
        // Settings and events come from the servers, so the test refreshes the settings after the
        // restart when one of these was broken.
        m_isFromAfar = way == &MutatedGame::BreakASetting || way == &MutatedGame::BreakAnEvent;
    }

    // Taps whatever can be tapped on the board and in a level, and some of what that opens.
    void TryEverything() {
        // Keyed by screen and name together, so a button of the same name on another screen is
        // still tried.
        std::set<std::string> tried;
        for (int tries = 0; tries < 30; ++tries) {
            ASSERT_TRUE(FindBack());
            // FindBack ends all troubles, the faults of the broken routes among them, so they are
            // set up again in each round. A wrong clock likewise gets a new error.
            SpoilAnswers();
            if (setup.clock) BreakTheClock();
            std::vector<Tappable> buttons = AllTappable();
            std::erase_if(buttons, [&](const Tappable& button) { return tried.contains(Screen() + button.name); });
            if (buttons.empty()) {
                // With nothing left to tap, the world's board means that all is done. Elsewhere
                // the level is hastened to get on, which uses up one of the 30 tries.
                if (world::WorldSceneMono::Instance()) return;
                HastenTheLevel();
                continue;
            }
            const Tappable& button = m_chance.Choose(buttons);
            tried.insert(Screen() + button.name);
            Note("tries " + button.name);
            Tap(button.place);
            RunFrames(20 + Draw(60));
            for (int further = Draw(4); further > 0; --further) {
                PressAButton();
                RunFrames(Draw(40));
            }
        }
    }

    // Breaks every answer of the broken routes, until the faults are cleared when the player next looks for a way back.
    void SpoilAnswers() {
        // The damage is drawn for each answer as it passes through, not once for the route, so the
        // same request can come back broken in different ways.
        const auto spoil = [this](stand_ins::Answer& answer) { Note("an answer: " + m_breaker.BreakFile(answer.body)); };
        for (const std::string& route : m_brokenRoutes) server.AddFault({.path = route, .times = -1, .change = spoil});
    }

    // Expects that every asset which a pack replaces can still be loaded, and that the log names to the studio each file that it
    // has to mend.
    void ExpectTheStudioToBeTold() {
        content::ContentAbstractionSystem& files = Service<content::GameContentService>().CAS();
        for (const Packed& each : m_packed) {
            const auto record = files.GetVirtualResourceInfo(each.place.string());
            // A record that hides its asset leaves nothing to load. An asset without any record is
            // still expected to load.
            if (record && !record->Hides) continue;
            const bool isData = each.place.extension() == ".json";
            EXPECT_TRUE(isData ? files.LoadAllText(each.place.string()).has_value() : files.LoadAnyAsset(each.place.string()) != nullptr)
                << each.place;
            // An unreadable file has to be named only if the pack's record is the one in force. If
            // another source serves the asset, the log need not mention the pack's file.
            if (each.isUnreadable && record && record->Pack == k_pack) m_culprits.insert(each.file);
        }
        if (!m_level.empty()) Service<account::MatchGameManagerService>().ValidateMainLevels({}, {});
        for (const stand_ins::EventRun& run : stand_ins::EventRun::Listed(server)) {
            // Known events are keyed by a path that ends in the run's id. A broken event that
            // still arrives with reachable goals and complete rewards is no culprit, since the
            // damage may have hit something harmless; one that is missing or not worth winning
            // must be in the log.
            const auto works = [&](const auto& known) { return known.first.ends_with("/" + run.Id()) && IsWorthWinning(*known.second); };
            if (m_brokenEvents.contains(run.name) && std::ranges::none_of(Events().GetAllEvents(), works)) m_culprits.insert(run.Id());
        }
        for (const std::string& culprit : m_culprits) EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr(culprit)));
    }

    // Has a pack bring one of the game's files with a slip in it.
    void Slip(const std::string& file, const std::string& right, const std::string& wrong) {
        m_gameFolder = Game().Engine().GetFolders().PersistentData();
        SwitchOff();
        std::string bytes = engine::ReadFile("assets/" + file).value();
        // If the asset no longer contains the text, find gives npos and replace throws
        // std::out_of_range, so an outdated slip fails the test instead of passing with an
        // unchanged file.
        bytes.replace(bytes.find(right), right.size(), wrong);
        const fs::path place = fs::path(file).parent_path() / VirtualName(file, bytes);
        // Forgets earlier slips, so that the pack's index lists this one file and an error can
        // only come from it.
        m_packed.clear();
        PutIntoAPack(file, place, bytes, RecordOf(file, place), false);
    }

    bool m_isFromAfar = false;

private:
    void Tell(const std::string& culprit, const std::string& what) { Note(fmt::format("BROKEN: in {}, {}", culprit, what)); }

    void BreakASetting() {
        const Value::Member& setting = Settings()[static_cast<std::size_t>(Draw(static_cast<int>(Settings().size())))];
        Value payload = setting.value;
        Tell(setting.name, m_breaker.Break(payload));
        // Set after the breaking, so damage to the priority itself doesn't last. A payload that
        // has been turned into something other than an object has no member to set.
        if (payload.IsObject()) payload.Set("Priority", 1);
        const settings::GameSettingsDataModelProvider known(bootstrap::RemoteSettingsDataModels::DataModels());
        const std::string problem = ProblemOf([&] { known.TryGetEntry(setting.name)->modelClass.Deserialise(payload); });
        // The same setting can be drawn twice, and the second payload replaces the first on the
        // server. So a readable one also takes back the earlier entry. The ".second" merely gives
        // both branches types that go together.
        problem.empty() ? m_culprits.erase(setting.name) : m_culprits.insert(setting.name).second;
        server.Content().Put("settings/" + setting.name + ".json",
                             engine::WriteJson(Value::Object{{"type", setting.name}, {"payload", payload}}));
    }

    void BreakAnEvent() {
        const auto runs = stand_ins::EventRun::Listed(server);
        if (runs.empty()) return;
        const stand_ins::EventRun& run = runs[static_cast<std::size_t>(Draw(static_cast<int>(runs.size())))];
        Value document = server.Content().ReadJson("events/" + run.name + "/event.json");
        // Only the studio's parts of an event's file are broken; the others belong to the stand-in server.
        static constexpr const char* k_parts[] = {"content", "content", "content", "custom-payload", "locale-text"};
        const char* const part = k_parts[Draw(std::size(k_parts))];
        const Value* const found = document.Find(part);
        if (!found) return;
        // Breaks a copy, as found points into the document that is changed below.
        Value broken = *found;
        Tell(run.name, fmt::format("{}: {}", part, m_breaker.Break(broken)));
        document.Set(part, broken);
        server.Content().Put("events/" + run.name + "/event.json", engine::WriteJson(document));
        m_promises.ForgetRewardsOf("events/" + run.name);
        m_brokenEvents.insert(run.name);
    }

    void BreakAPack() { BreakInAPack(GameFiles()[static_cast<std::size_t>(Draw(static_cast<int>(GameFiles().size())))]); }

    void BreakHisLevel() { BreakInAPack("DATA/MATCH/LEVELS/" + m_level + ".json"); }

    // Installs a pack with a broken copy of the file on the device.
    void BreakInAPack(const fs::path& file) {
        // One time in eight the bundle is left out of the pack's index. Drawn anew for each file,
        // but the index is rewritten as a whole, so the last draw holds for the entire pack.
        m_listsItsBundle = Draw(8) > 0;
        if (!m_listsItsBundle) Tell("the pack", "its bundle is not listed");
        std::string bytes = engine::ReadFile("assets" / file).value();
        // Worked out while the bytes are still sound, because a broken "Type" would otherwise
        // change the place and the file would replace nothing.
        const fs::path place = file.parent_path() / VirtualName(file, bytes);
        Value record = RecordOf(file, place);
        // In one case of three the file stays sound and its record is broken, so the file is not
        // marked as unreadable.
        if (Draw(3) == 0) {
            Tell(file, "its record: " + m_breaker.Break(record));
            PutIntoAPack(file, place, bytes, record, false);
            return;
        }
        const auto pathOf = [](fs::path named) { return named.replace_extension().string(); };
        const std::string other = m_chance.Choose(GameFiles());
        if (Draw(8) == 0) {
            Tell(file, "all of it is " + other);
            bytes = engine::ReadFile("assets/" + other).value();
        } else {
            std::vector<std::string> names = {pathOf(file), pathOf(other)};
            // Two files that name each other make a circle.
            for (const Packed& each : m_packed) names.push_back(pathOf(each.place));
            // Gives the breaker paths without extension that it can put in place of others. They
            // are taken back below, so that later damage to other data doesn't use them.
            m_breaker.Confuse(std::move(names));
            Tell(file, m_breaker.BreakFile(bytes));
            m_breaker.Confuse({});
        }
        // Reads the bytes as the game would: a level with the level reader, which can refuse more
        // than bad JSON, and the rest as JSON.
        const std::string problem =
            ProblemOf([&] { file.stem() == m_level ? (void)match3::ReadLevel(bytes) : (void)engine::ParseJson(bytes); });
        // Parsing fails for a picture too, which means nothing, so the problem counts just for
        // levels and for JSON that stands for an asset or prefab. Plain data, whose place ends in
        // ".json", is not counted, as the game may hand it out as mere text.
        const bool isRead = file.extension() == ".json" && (place.extension() != ".json" || file.stem() == m_level);
        PutIntoAPack(file, place, bytes, record, isRead && !problem.empty());
    }

    static Value RecordOf(std::string file, const fs::path& place) {
        // A pack keeps its files flat: "WORLD/CITY/City.json" becomes "WORLD_CITY_City.json".
        // PutIntoAPack makes the same change to the file's name, and the two must agree.
        std::ranges::replace(file, '/', '_');
        const bool isData = place.extension() == ".json";
        Value record = Value::Object{{"Name", place.filename().string()}, {"FileSystemPath", file}, {"Priority", 9}};
        using enum content::VirtualResourceType;
        record.Set("Type", static_cast<int>(isData ? ConventionalData : AssetBundleResource));
        // "Things" must match the bundle's folder and its entry in Info.json, both written in
        // PutIntoAPack.
        if (!isData) record.Set("AssetBundle", Value::Object{{"Name", "Things"}});
        return record;
    }

    void PutIntoAPack(std::string file, const fs::path& place, const std::string& bytes, const Value& record, bool isUnreadable) {
        const std::string archive = ReadData("assets/GameContentManifest/GameContentManifest.json")
                                        .Find("dlc_manifest_list")
                                        ->AsArray()[0]
                                        .Find("asset_id")
                                        ->AsText();
        // The pack goes where the first archive of the game's manifest would be unpacked, in a
        // folder called like the archive without its extension.
        const fs::path folder = fs::path(m_gameFolder) / "DLC" / fs::path(archive).stem();
        std::ranges::replace(file, '/', '_');
        const std::string inPack = (place.extension() == ".json" ? "Data/" : "AssetBundles/Things/") + file;
        fs::create_directories((folder / inPack).parent_path());
        std::ofstream(folder / inPack) << bytes;
        // A file that is broken again replaces its earlier entry, so no place has two records.
        std::erase_if(m_packed, [&](const Packed& each) { return each.place == place; });
        m_packed.push_back({place, inPack, record, isUnreadable});

        // The index and the list of files are written anew from all of m_packed, so this must come
        // after the new entry has been added.
        Value info = Value::Object{{"Name", k_pack}, {"VirtualMap", TreeOf("")}};
        if (m_listsItsBundle) info.Set("AssetBundles", Value::Object{{"Things", Value::Object()}});
        std::ofstream(folder / "Info.json") << engine::WriteJson(info);
        Value::Array files;
        for (const Packed& each : m_packed) files.push_back(Value::Object{{"filePath", each.file}, {"sha512Checksum", "dummy-checksum"}});
        std::ofstream(folder / "zip_manifest.data") << engine::WriteJson(Value::Object{{"files", files}});
    }

    Value TreeOf(const fs::path& folder) const {
        Value resources = Value::Object(), folders = Value::Object();
        for (const Packed& each : m_packed) {
            // Takes one step of the path at a time. "WORLD/BOARD/Board.asset" seen from "" begins
            // with "WORLD", which becomes a subfolder built by the same method; seen from
            // "WORLD/BOARD" only the file's name is left, and its record is stored. A path that
            // begins with ".." lies outside the folder. Two files in one folder build the same
            // subtree twice, under one name.
            const fs::path inside = each.place.lexically_relative(folder);
            const std::string first = *inside.begin();
            if (inside == first) {
                resources.Set(first, each.record);
            } else if (first != "..") {
                folders.Set(first, TreeOf(folder / first));
            }
        }
        return Value::Object{{"Name", folder.filename().string()}, {"VirtualResources", resources}, {"VirtualSubFolders", folders}};
    }

    void BreakARoute() {
        // The pieces of the text end in a space, which keeps the last route of one line apart from
        // the first of the next.
        static const std::vector<std::string> s_routes = engine::Split(
            "/player-state /inventory /players /player-profiles /player-summary /store-items /contentengine /events /ota /dlc "
            "/player-scores /teams /multiplayer /time /geoblock /session /orchestrator /giveaways",
            ' ');
        m_brokenRoutes.push_back(m_chance.Choose(s_routes));
        Tell(m_brokenRoutes.back(), "every answer");
        // Spoils at once, so the very next start of the game already gets broken answers.
        SpoilAnswers();
    }

    // Gives the phone a wrong clock. The servers' clock is right, but catches up only when the phone's is changed again.
    void BreakTheClock() {
        static constexpr int k_hours[] = {-24 * 800, -30, -1, 0, 5, 24 * 3, 24 * 800};
        // The first time, the phone's clock starts from the servers' time. Later it is the phone's
        // clock that has run on, so the servers' clock is set from it. Its error is not part of
        // now and never reaches the servers.
        setup.clock ? clock.now = m_phoneClock.now : m_phoneClock.now = clock.now;
        setup.clock = &m_phoneClock;
        // A negative number means a slow clock, and 24 * 800 is 800 days. Zero is among them, so
        // the phone may also be right.
        const int hours = k_hours[Draw(std::size(k_hours))];
        m_phoneClock.error = engine::TimeSpan::Hours(hours);
        Tell("the phone", fmt::format("the clock is {} hours fast", hours));
    }

    void BreakTheSave() {
        constexpr const char* k_file = "Datastores/Quorvel.GameManager.PlayerState.PlayerStateDataStore.ds";
        foundation::EncryptedFileSystem files(m_gameFolder, foundation::BuildPassPhrase(), clock);
        // The save is JSON within JSON: the decrypted file is a record whose PlayerState holds the
        // game as text under "Data". So it is parsed twice here and written twice below, from the
        // inside out.
        Value record = engine::ParseJson(files.LoadFile(k_file));
        Value state = *record.Find("PlayerState");
        Value game = engine::ParseJson(state.Find("Data")->AsText());
        const char* const part = Draw(4) > 0 ? "AccountData" : "internalData";
        Value broken = *game.Find(part);
        Tell("the save", fmt::format("{}: {}", part, m_breaker.Break(broken)));
        game.Set(part, broken);
        engine::DataReader reader;
        // Reads the broken game with the game's own reader. Here the culprit is the text of the
        // error, not the name of a file.
        const std::string problem = ProblemOf([&] { account::GamePlayerState().Read(game, reader); });
        // A second round breaks the save that is already broken, so only the problem of its last
        // state can appear in the log.
        m_culprits.clear();
        if (!problem.empty()) m_culprits.insert(problem);
        state.Set("Data", engine::WriteJson(game));
        record.Set("PlayerState", state);
        files.SaveFile(k_file, engine::WriteJson(record));
        m_promises.ReleaseFrom("phone");
    }

    // Deletes a file of the game's, as a phone does that clears a cache or restores half of a backup. All but the saved game can be
    // fetched again.
    void LoseAFile() {
        std::vector<std::string> files;
        for (const auto& entry : fs::recursive_directory_iterator(m_gameFolder)) {
            const std::string file = entry.path();
            const bool isGame = file.find("PlayerStateDataStore") != file.npos || file.find("AuthData") != file.npos;
            if (entry.is_regular_file() && !isGame) files.push_back(file);
        }
        if (files.empty()) return;
        // Sorted for the same reason as the game's files: the seed must pick the same one again.
        std::ranges::sort(files);
        const std::string& lost = m_chance.Choose(files);
        Tell(lost, "nothing is left");
        fs::remove(lost);
        // Half of the time the phone is offline as well, so the lost file can't simply be fetched
        // again.
        setup.isOnline = Draw(2);
    }

    // Breaks a record that the backend holds, as another device with another version of the game may have left it.
    void BreakWhatTheBackendHolds() {
        struct Record {
            const char* name;
            // The reading statement must name its column "data", and the writing one takes the
            // broken data first and the player second, as both are used alike for all records.
            stand_ins::Database::Sql read, write;
        };
        static const Record k_records[] = {
            {"his game", "SELECT data FROM player_states WHERE player = ?",
             "UPDATE player_states SET data = json_set(?, '$.AccountData.Strings.m_data.ClientSaveTag', 'other_123456789'), "
             "tag = 'other' WHERE player = ?"},
            {"his inventory", "SELECT items AS data FROM inventories WHERE player = ?",
             "UPDATE inventories SET items = ?, version = version + 1 WHERE player = ?"},
            {"his profile", "SELECT data FROM profiles WHERE player = ?", "UPDATE profiles SET data = ? WHERE player = ?"},
        };
        const Record& record = k_records[Draw(std::size(k_records))];
        // Without a row for the player there is nothing to break, and the run goes on with a sound
        // backend.
        const auto row = server.Db().First(record.read, {m_player});
        if (!row) return;
        Value data = row->Json("data");
        Tell(record.name, m_breaker.Break(data));
        server.Db().Run(record.write, {data, m_player});
        m_promises.ReleaseFromBackend("phone");
    }

    static constexpr const char* k_pack = "V1_ALL_ANY_UNI_FESTIVAL";

    struct Packed {
        fs::path place;    // its path in the game's content
        std::string file;  // its path in the pack
        // its entry in the pack's VirtualMap, which may be broken itself
        Value record;
        // whether the game must fail to read it, so that the log has to name it
        bool isUnreadable;
    };

    Breaker m_breaker;
    WrongClock m_phoneClock;
    std::string m_gameFolder, m_player, m_level;
    // all that the pack holds at present, from which its index is written
    std::vector<Packed> m_packed;
    bool m_listsItsBundle = true;
    std::set<std::string> m_brokenEvents;
    // stay broken for the whole run, though FindBack clears their faults again and again
    std::vector<std::string> m_brokenRoutes;
    std::set<std::string> m_culprits;  // files and events whose faults the log must name
};

class Mutations : public MutatedGame, public testing::WithParamInterface<int> {
protected:
    Mutations() : MutatedGame(GetParam()) {}
};

// MUTATION_SEEDS=2000 makes so many, MUTATION_SEEDS=17-17 CLUMSY_DIARY=1 repeats one and tells its story.
TEST_P(Mutations, StopNoGameAndCostNothing) {
    ASSERT_NO_FATAL_FAILURE(BeginWithAnAccount());
    Take(phone);
    // Proves that the game is sound before anything is broken, so a later failure comes from the
    // damage.
    ASSERT_TRUE(FindBack());
    BreakThings();
    Take(phone);
    if (m_isFromAfar) {
        ASSERT_TRUE(FindBack());
        RefreshSettings();
    }
    ASSERT_NO_FATAL_FAILURE(TryEverything());
    Take(phone);
    EXPECT_TRUE(FindBack());
    // Comes last, as it needs a running game and a log that covers the whole run.
    ExpectTheStudioToBeTold();
}

INSTANTIATE_TEST_SUITE_P(, Mutations, Seeds("MUTATION_SEEDS", 3), testing::PrintToStringParamName());

// Here the pack's files are valid JSON that lacks something the board needs, so parsing them finds
// no fault. The seed is fixed because the slips are chosen by hand.
class PackThatLooksSound : public MutatedGame {
protected:
    PackThatLooksSound() : MutatedGame(1) {}
};

TEST_F(PackThatLooksSound, KeepsNoBoardFromBeginning) {
    // File, text to find and its replacement. The text must match the asset to the letter, and a
    // removed member takes its comma along so that the rest stays valid JSON.
    constexpr const char* k_slips[][3] = {{"WORLD/BOARD/Board.json", R"("View": "Die3", )", ""},
                                          {"WORLD/BOARD/Board.json", R"("BoardTravelSettings": "WORLD/BOARD/Travel", )", ""},
                                          {"WORLD/BOARD/CameraSettings.json", R"("HardMinimum": "HardMinimum", )", ""},
                                          {"WORLD/BOARD/Ring.json", R"("0", "1", "2")", R"("0")"}};
    ASSERT_NO_FATAL_FAILURE(BeginWithAnAccount());
    Take(phone);
    ASSERT_TRUE(FindBack());
    for (const auto& [file, right, wrong] : k_slips) {
        Slip(file, right, wrong);
        Take(phone);
        EXPECT_TRUE(FindBack()) << file;
        EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr("own files serve again"))) << file;
        // Otherwise the message of this slip would satisfy the check for the next one.
        log.errors.clear();
    }
}

// The pack's fault shows late: the board has begun already when its city can't.
TEST_F(PackThatLooksSound, LosesNoLinkThatHasOpenedTheGame) {
    ASSERT_NO_FATAL_FAILURE(BeginWithAnAccount());
    Take(phone);
    ASSERT_TRUE(FindBack());
    Slip("WORLD/CITY/City.json", R"("AbstractCollarParent": "Collar",)", "");
    // Starts the game by the link instead of by Take. The shop must open although the game falls
    // back on its own files in between, so the link has to outlast that.
    StartByLink("CuratedShop");
    EXPECT_TRUE(WaitFor("FSWorldShop"));
    EXPECT_THAT(log.errors, testing::Contains(testing::HasSubstr("own files serve again")));
}

}  // namespace clumsy
