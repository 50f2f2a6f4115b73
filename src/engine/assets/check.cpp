#include "engine/assets/check.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/text.h"
#include "engine/draw/drawing.h"
#include "engine/draw/pictures/drawing_check.h"
#include "engine/draw/pictures/pixels.h"
#include "engine/draw/pictures/sprite.h"
#include "engine/sound/sound_clip.h"

namespace engine {

// Draws the picture in its own file, and also the one that it covers: either may be damaged.
static void CheckPicture(Engine& engine, const std::string& path) {
    const auto draw = [&](const std::string& bytes) {
        const bool isSvg = !PngSize(bytes);
        const Sprite picture(engine.GetDrawing(), bytes, isSvg);
        if (!isSvg) picture.Draw({8, 8});
        const std::vector<std::string> lost = isSvg ? FindLostParts(picture, bytes) : std::vector<std::string>();
        if (!lost.empty()) throw Error("\n    " + Join(lost, "\n    "));
    };
    Guarded(path, [&] { engine.GetAssets().ReadText(path, draw); });
}

std::vector<std::string> CheckAssets(Engine& engine) {
    LoggedProblems problems;
    std::vector<std::shared_ptr<Asset>> held;  // keeps the assets in memory, so that each is loaded only once
    for (const std::string& path : engine.GetAssets().List("")) {
        held.push_back(engine.GetAssets().LoadAny(path));
        // decodes the sound, which reports what is damaged
        if (const auto* sound = dynamic_cast<SoundClip*>(held.back().get())) sound->Length();
        if (dynamic_cast<Sprite*>(held.back().get())) CheckPicture(engine, path);
    }
    return std::move(problems.lines);
}

}  // namespace engine
