#include <iostream>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/assets/check.h"
#include "kit/foundation/texts/text_check.h"
#include "kit/presentation/texts/room_check.h"
#include "match3/core/levels/level_check.h"
#include "match3/core/levels/level_file.h"
#include "match3/core/levels/match_content.h"

// Prints what is wrong with each level, and answers how many things that are.
static std::size_t CheckLevels(engine::Assets& assets) {
    std::size_t count = 0;
    const match3::MatchContent content(assets);
    for (const std::string& path : assets.List("DATA/MATCH/LEVELS")) {
        engine::LoggedProblems problems;
        engine::Guarded(path, [&] {
            for (const std::string& problem : match3::FindProblems(content, match3::ReadLevel(*assets.ReadText(path))))
                engine::WriteLog(engine::LogLevel::Error, problem);
        });
        if (!problems.lines.empty()) std::cout << "^ in " << path << std::endl;
        count += problems.lines.size();
    }
    return count;
}

// Loads all assets of the game, or of the folder given, and prints what is wrong with them. With the program, the terms and the
// stand-in server's content, which lie beside that folder, it also tells which texts are missing, name the wrong thing, or are too
// long for their place. Exit code 1 if anything is wrong.
int main(int count, char** arguments) {
    engine::Engine engine({.assetFolder = count > 1 ? arguments[1] : "", .isOffscreen = true, .isSilent = true});
    const std::string folder = engine.Options().assetFolder;
    const engine::FolderSource assets(folder), program(folder + "/../src"), terms(folder + "/../tools/terms"),
        content(folder + "/../stand_in_content");
    int problems = 0;
    const auto print = [&](const std::vector<std::string>& lines) {
        for (const std::string& line : lines) std::cout << line << std::endl;
        problems += static_cast<int>(lines.size());
    };
    print(foundation::CheckTexts(assets, program));
    print(foundation::CheckTexts(content, terms));
    print(foundation::CheckTerms(terms));
    print(foundation::CheckTermsInTexts(assets, terms));
    print(foundation::CheckTermsInTexts(content, terms));
    problems += static_cast<int>(engine::CheckAssets(engine).size());  // the log has printed them
    print(presentation::CheckRoom(engine));
    problems += static_cast<int>(CheckLevels(engine.GetAssets()));
    std::cout << (problems == 0 ? "All assets are sound" : "Problems: " + std::to_string(problems)) << std::endl;
    return problems == 0 ? 0 : 1;
}
