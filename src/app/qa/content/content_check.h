#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

namespace engine {
class Assets;
class Engine;
class IFileSource;
class Value;
}  // namespace engine

namespace qa {

// The files that change the game without its program, and the program whose things they call by name.
struct Content {
    engine::Engine& engine;
    engine::Assets& assets;              // the game's own
    const engine::IFileSource& offered;  // what the stand-in server offers: live events, remote settings and content packs
    const engine::IFileSource& program;  // the program's sources
};

inline constexpr const char* k_levels = "DATA/MATCH/LEVELS";
inline constexpr const char* k_catalogue = "store/catalogue.json";  // of the stand-in server

// Each of the functions for checks tells what is wrong with these files: one line for each fault, with its file, its place and what
// was expected there. In play most of these faults would pass without a word.
std::vector<std::string> CheckLevels(const Content& content);
// Checks the list that says which levels are played, and in which order.
std::vector<std::string> CheckLevelList(const Content& content);
// Checks that each street of the boards has its name in the texts.
std::vector<std::string> CheckStreets(const Content& content);
// Checks that each type of piece has what it needs elsewhere: a view and, if it can be a goal, a counter and a line for testers'
// bots.
std::vector<std::string> CheckPieces(const Content& content);
// Checks that each button has its sound, and that something plays each sound which stands ready on an object.
std::vector<std::string> CheckTriggers(const Content& content);
// Checks that a screen's clips find the objects and members that they move.
std::vector<std::string> CheckClips(const Content& content);
// Checks that the templates are there which the program loads when a screen is first shown, and that the player will see them.
std::vector<std::string> CheckScreens(const Content& content);
std::vector<std::string> CheckExperiments(const Content& content);
// Checks the settings; also that whatever is sold has its price in the store and can be given to the player.
std::vector<std::string> CheckSettings(const Content& content);
std::vector<std::string> CheckTutorial(const Content& content);
// Makes all the checks above; those of the tutorial and the settings only when `program` and `offered` have files.
std::vector<std::string> CheckGame(const Content& content);
// Checks live events, remote settings and content packs.
std::vector<std::string> CheckOffered(const Content& content);
// Mounts each content pack below the folder over the game's own files, and checks all that the game then has.
std::vector<std::string> CheckPacks(const Content& content, const std::string& folder);

// The files that are called JSON and are none. Until they can be read, other checks would only blame whoever needs them.
std::vector<std::string> FindUnreadable(const engine::IFileSource& files);
// Members that stand twice in their object, so that only the last one counts.
std::vector<std::string> FindRepeated(const engine::IFileSource& files);

// The file's content as JSON; throws when the file is missing.
engine::Value ReadFile(const engine::IFileSource& files, const std::string& path);
engine::Value ReadAsset(const Content& content, std::string_view path);
// A folder's assets that aren't pictures, by their paths.
std::map<std::string, engine::Value> ReadRecords(const Content& content, const std::string& folder);

}  // namespace qa
