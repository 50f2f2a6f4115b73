#include "app/bootstrap/composition.h"
#include "app/bootstrap/steps/steps.h"
#include "engine/draw/drawing.h"
#include "engine/scene/scene_object.h"
#include "kit/presentation/audio/audio_providers.h"
#include "kit/presentation/audio/game_audio_service.h"
#include "services/content/game_content_service.h"

namespace bootstrap {

void CreateAudioService(Composition& c, engine::SceneObject& audioSourceParent) {
    engine::Engine& engine = c.Engine();
    auto& sounds = c.Keep<presentation::GameAudioProvider>(audioSourceParent, c.Get<content::GameContentService>().CAS());
    c.Add<presentation::GameAudioService>(sounds, presentation::AudioModel(engine.GetPreferences()), engine.Time(),
                                          engine.GetDrawing().EffectsRandom());

    using Preloaded = presentation::PreloadedGameAudio;
    c.Keep<std::shared_ptr<Preloaded>>(c.Settings<Preloaded>("Audio/Preloaded"))->CacheAudio(sounds);
}

}  // namespace bootstrap
