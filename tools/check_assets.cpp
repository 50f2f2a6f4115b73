#include <iostream>

#include "app/qa/content_check.h"
#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/assets/check.h"
#include "kit/foundation/texts/text_check.h"
#include "kit/presentation/texts/room_check.h"

// Loads all assets of the game, or of the folder given, and prints what is wrong with them. With the program, the terms and the
// stand-in server's content, which lie beside that folder, it also tells which texts are missing, name the wrong thing, or are too
// long for their place, and what is wrong with the tutorial, the settings, what is sold and the live events. Exit code 1 if anything is
// wrong.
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
    print(qa::CheckLevels(engine.GetAssets()));
    print(qa::CheckExperiments(engine.GetAssets()));
    if (!program.List().empty()) print(qa::CheckTutorial(engine.GetAssets(), program));
    if (!content.List().empty()) {
        print(qa::CheckSettings(engine.GetAssets(), content));
        print(qa::CheckOffered(content, program));
    }
    std::cout << (problems == 0 ? "All assets are sound" : "Problems: " + std::to_string(problems)) << std::endl;
    return problems == 0 ? 0 : 1;
}
