#include "kit/presentation/audio/audio_providers.h"

#include "engine/app/engine.h"
#include "engine/assets/assets.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/sound/voice.h"
#include "kit/content/tree/content_abstraction_system.h"
#include "kit/foundation/log_utils.h"

namespace presentation {

namespace {

const engine::Registered<PreloadedGameAudio> s_preloadedGameAudio;

constexpr const char* k_audioFolder = "Audio/";
constexpr const char* k_groupFolder = "Audio/Groups/";

engine::SceneObject& CreateAudioObject(engine::Stage& stage) {
    engine::SceneObject& object = stage.Create("AudioProvider");
    stage.KeepAcrossLoads(object);
    return object;
}

}  // namespace

engine::Voice& BaseAudioProvider::CreateAudioSource() { return m_audioObject->Add<engine::Voice>(); }

std::shared_ptr<AudioData> BaseAudioProvider::TryLoadAudioData(std::string_view id) {
    auto data = std::dynamic_pointer_cast<AudioData>(Load(k_audioFolder + std::string(id)));
    if (!data) foundation::LogUtils::WarningLog(fmt::format("The audio data {} could not be loaded.", id));
    return data;
}

std::shared_ptr<AudioGroupData> BaseAudioProvider::TryLoadAudioGroup(std::string_view groupId) {
    auto group = std::dynamic_pointer_cast<AudioGroupData>(Load(k_groupFolder + std::string(groupId)));
    if (!group) foundation::LogUtils::WarningLog(fmt::format("The audio group {} could not be loaded.", groupId));
    return group;
}

ResourcesAudioProvider::ResourcesAudioProvider(engine::Stage& stage)
    : BaseAudioProvider(CreateAudioObject(stage)), m_assets(stage.GetEngine().GetAssets()) {}

std::shared_ptr<engine::Asset> ResourcesAudioProvider::Load(const std::string& path) { return m_assets.LoadAny(path); }

void GameAudioProvider::CacheAudioData(std::shared_ptr<AudioData> data) {
    const std::string name = data->Name();
    m_audioDataCacheBank.CacheObject(name, std::move(data));
}

void GameAudioProvider::CacheAudioGroupData(std::shared_ptr<AudioGroupData> group) {
    const std::string name = group->Name();
    m_audioGroupCacheBank.CacheObject(name, std::move(group));
}

std::shared_ptr<AudioData> GameAudioProvider::TryLoadAudioData(std::string_view id) {
    auto cached = m_audioDataCacheBank.TryGetObject(id);
    return cached ? cached : BaseAudioProvider::TryLoadAudioData(id);
}

std::shared_ptr<AudioGroupData> GameAudioProvider::TryLoadAudioGroup(std::string_view groupId) {
    auto cached = m_audioGroupCacheBank.TryGetObject(groupId);
    return cached ? cached : BaseAudioProvider::TryLoadAudioGroup(groupId);
}

std::shared_ptr<engine::Asset> GameAudioProvider::Load(const std::string& path) {
    return m_contentAbstractionSystem.LoadAnyAsset(path + ".asset");
}

void PreloadedGameAudio::Describe(engine::Fields& f) { f("AudioData", m_audioData)("AudioGroupData", m_audioGroupData); }

void PreloadedGameAudio::CacheAudio(GameAudioProvider& provider) const {
    for (const auto& data : m_audioData) provider.CacheAudioData(data);
    for (const auto& group : m_audioGroupData) provider.CacheAudioGroupData(group);
}

}  // namespace presentation
