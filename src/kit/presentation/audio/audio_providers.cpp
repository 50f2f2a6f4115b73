/*
 * Turns the names of sounds and groups into assets and creates the voices that play them. The base
 * class builds the path, checks the type and logs failures, while the derived classes only decide
 * where a path is loaded from. GameAudioProvider looks into its caches before it loads, and hands
 * out a numbered reference for each hold on a cached asset. PreloadedGameAudio takes such
 * references for a whole list of assets and gives them back together.
 */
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
    // The voices are components of this object, so they would be lost with their scene if it
    // didn't stay.
    stage.KeepAcrossLoads(object);
    return object;
}

}  // namespace

// Adds another voice with each call and never removes one; reuse is left to the caller.
engine::Voice& BaseAudioProvider::CreateAudioSource() { return m_audioObject->Add<engine::Voice>(); }

std::shared_ptr<AudioData> BaseAudioProvider::TryLoadAudioData(std::string_view id) {
    // The name "Click" becomes the path "Audio/Click". An asset of another type at that path fails
    // the cast and counts as missing, with the same warning.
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

// The sound must not be null, since its name is the key. Caching it twice gives two references,
// and each has to be removed on its own.
GameAudioProvider::ReferenceId GameAudioProvider::CacheAudioData(std::shared_ptr<AudioData> data) {
    return Hold(m_audioDataCacheBank.CacheObject(data->Name(), data));
}

GameAudioProvider::ReferenceId GameAudioProvider::CacheAudioGroupData(std::shared_ptr<AudioGroupData> group) {
    return Hold(m_audioGroupCacheBank.CacheObject(group->Name(), group));
}

// Goes through the cached lookup, so a sound that is cached already is not loaded again but gets
// one more hold. On failure there is no reference and nothing to remove.
std::optional<GameAudioProvider::ReferenceId> GameAudioProvider::TryPreloadAudioData(std::string_view id) {
    const auto data = TryLoadAudioData(id);
    return data ? std::optional(CacheAudioData(data)) : std::nullopt;
}

std::optional<GameAudioProvider::ReferenceId> GameAudioProvider::TryPreloadAudioGroupData(std::string_view groupId) {
    const auto group = TryLoadAudioGroup(groupId);
    return group ? std::optional(CacheAudioGroupData(group)) : std::nullopt;
}

GameAudioProvider::ReferenceId GameAudioProvider::Hold(std::shared_ptr<engine::Asset> cached) {
    // Sounds and groups share this map and its counter, so a reference is unique across both
    // kinds. The first is 1, and removed numbers are not given out again.
    m_references.Set(++m_lastReference, std::move(cached));
    return m_lastReference;
}

// What is loaded here doesn't enter the cache; only the Cache and Preload methods put it there.
// The base method is named explicitly, as a plain call would come back to this override.
std::shared_ptr<AudioData> GameAudioProvider::TryLoadAudioData(std::string_view id) {
    auto cached = m_audioDataCacheBank.TryGetObject(id);
    return cached ? cached : BaseAudioProvider::TryLoadAudioData(id);
}

std::shared_ptr<AudioGroupData> GameAudioProvider::TryLoadAudioGroup(std::string_view groupId) {
    auto cached = m_audioGroupCacheBank.TryGetObject(groupId);
    return cached ? cached : BaseAudioProvider::TryLoadAudioGroup(groupId);
}

std::shared_ptr<engine::Asset> GameAudioProvider::Load(const std::string& path) {
    // The content system is asked with the extension, which the paths of the base class lack:
    // "Audio/Click" becomes "Audio/Click.asset".
    return m_contentAbstractionSystem.LoadAnyAsset(path + ".asset");
}

void PreloadedGameAudio::Describe(engine::Fields& f) { f("AudioData", m_audioData)("AudioGroupData", m_audioGroupData); }

void PreloadedGameAudio::CacheAudio(GameAudioProvider& provider) const {
    // References are appended, so calling this twice takes two holds on each asset, and one
    // DiscardAudio gives back both.
    for (const auto& data : m_audioData) m_audioDataReferences.push_back(provider.CacheAudioData(data));
    for (const auto& group : m_audioGroupData) m_audioGroupReferences.push_back(provider.CacheAudioGroupData(group));
}

void PreloadedGameAudio::DiscardAudio(GameAudioProvider& provider) const {
    // The exchange empties the member, so a second call removes nothing. The provider must be the
    // one that was given to CacheAudio, because each provider counts its references by itself.
    for (const auto reference : std::exchange(m_audioDataReferences, {})) provider.RemoveCachedAudioData(reference);
    for (const auto reference : std::exchange(m_audioGroupReferences, {})) provider.RemoveCachedAudioGroupData(reference);
}

}  // namespace presentation
