#include "engine/assets/check.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/base/log.h"
#include "engine/sound/sound_clip.h"

namespace engine {

namespace {

class Problems : public ILogListener {
public:
    Problems() { AddLogListener(*this); }
    ~Problems() override { RemoveLogListener(*this); }

    void OnLogLine(LogLevel level, std::string_view line) override {
        if (level >= LogLevel::Warning) lines.emplace_back(line);
    }

    std::vector<std::string> lines;
};

}  // namespace

std::vector<std::string> CheckAssets(Engine& engine) {
    Problems problems;
    std::vector<std::shared_ptr<Asset>> held;  // so that each is loaded once
    for (const std::string& path : engine.GetAssets().List("")) {
        held.push_back(engine.GetAssets().LoadAny(path));
        if (const auto* sound = dynamic_cast<SoundClip*>(held.back().get())) sound->Length();  // which decodes it
    }
    return std::move(problems.lines);
}

}  // namespace engine
