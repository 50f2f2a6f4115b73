#include "engine/assets/check.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/sound/sound_clip.h"

namespace engine {

std::vector<std::string> CheckAssets(Engine& engine) {
    LoggedProblems problems;
    std::vector<std::shared_ptr<Asset>> held;  // so that each is loaded once
    for (const std::string& path : engine.GetAssets().List("")) {
        held.push_back(engine.GetAssets().LoadAny(path));
        if (const auto* sound = dynamic_cast<SoundClip*>(held.back().get())) sound->Length();  // which decodes it
    }
    return std::move(problems.lines);
}

}  // namespace engine
