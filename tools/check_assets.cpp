#include <iostream>

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/assets/check.h"
#include "kit/foundation/texts/text_check.h"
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

// Loads all assets of the game, or of the folder given, and prints what is wrong with them, and which texts the program in the
// folder "src" beside them asks for in vain. Exit code 1 if anything is.
int main(int count, char** arguments) {
    engine::Engine engine({.assetFolder = count > 1 ? arguments[1] : "", .isOffscreen = true, .isSilent = true});
    const std::string folder = engine.Options().assetFolder;
    const auto texts = foundation::CheckTexts(engine::FolderSource(folder), engine::FolderSource(folder + "/../src"));
    for (const std::string& problem : texts) std::cout << problem << std::endl;
    const std::size_t problems = engine::CheckAssets(engine).size() + texts.size() + CheckLevels(engine.GetAssets());
    std::cout << (problems == 0 ? "All assets are sound" : "Problems: " + std::to_string(problems)) << std::endl;
    return problems == 0 ? 0 : 1;
}
