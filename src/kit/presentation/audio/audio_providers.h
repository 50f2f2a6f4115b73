#pragma once

#include <optional>

#include "engine/base/ref.h"
#include "kit/foundation/utils/cache_bank.h"
#include "kit/presentation/audio/audio_data.h"

namespace content {
class ContentAbstractionSystem;
}

namespace engine {
class Assets;
class SceneObject;
class Stage;
class Voice;
}  // namespace engine

namespace presentation {

// Where the audio service gets its voices and, by name, its sounds and groups. It puts all voices on one object, which must stay when
// scenes change. A sound or group that is missing is logged.
class BaseAudioProvider {
public:
    explicit BaseAudioProvider(engine::SceneObject& audioObject) : m_audioObject(audioObject) {}
    virtual ~BaseAudioProvider() = default;

    engine::Voice& CreateAudioSource();
    virtual std::shared_ptr<AudioData> TryLoadAudioData(std::string_view id);
    virtual std::shared_ptr<AudioGroupData> TryLoadAudioGroup(std::string_view groupId);

protected:
    // Loads the sound or group at that path, which has no extension.
    virtual std::shared_ptr<engine::Asset> Load(const std::string& path) = 0;

private:
    engine::Ref<engine::SceneObject> m_audioObject;
};

// Takes sounds from what the engine can load, for scenes that run without the content service.
class ResourcesAudioProvider : public BaseAudioProvider {
public:
    explicit ResourcesAudioProvider(engine::Stage& stage);

protected:
    std::shared_ptr<engine::Asset> Load(const std::string& path) override;

private:
    engine::Assets& m_assets;
};

// Takes sounds from the content packs. What has been cached is found without loading, until each who cached it has removed it.
class GameAudioProvider : public BaseAudioProvider {
public:
    GameAudioProvider(engine::SceneObject& audioObject, content::ContentAbstractionSystem& contentAbstractionSystem)
        : BaseAudioProvider(audioObject), m_contentAbstractionSystem(contentAbstractionSystem) {}

    // Identifies one hold on a cached sound or group.
    using ReferenceId = int;
    ReferenceId CacheAudioData(std::shared_ptr<AudioData> data);
    ReferenceId CacheAudioGroupData(std::shared_ptr<AudioGroupData> group);
    std::optional<ReferenceId> TryPreloadAudioData(std::string_view id);
    std::optional<ReferenceId> TryPreloadAudioGroupData(std::string_view groupId);
    void RemoveCachedAudioData(ReferenceId reference) { m_references.Remove(reference); }
    void RemoveCachedAudioGroupData(ReferenceId reference) { m_references.Remove(reference); }

    std::shared_ptr<AudioData> TryLoadAudioData(std::string_view id) override;
    std::shared_ptr<AudioGroupData> TryLoadAudioGroup(std::string_view groupId) override;

protected:
    std::shared_ptr<engine::Asset> Load(const std::string& path) override;

private:
    ReferenceId Hold(std::shared_ptr<engine::Asset> cached);

    content::ContentAbstractionSystem& m_contentAbstractionSystem;
    engine::OrderedMap<ReferenceId, std::shared_ptr<engine::Asset>> m_references;
    ReferenceId m_lastReference = 0;
    foundation::CacheBank<AudioData> m_audioDataCacheBank;
    foundation::CacheBank<AudioGroupData> m_audioGroupCacheBank;
};

// The sounds that are ready at any time. They stay in memory as long as somebody holds this asset.
class PreloadedGameAudio : public engine::Asset {
public:
    void CacheAudio(GameAudioProvider& provider) const;
    void DiscardAudio(GameAudioProvider& provider) const;
    void Describe(engine::Fields& f) override;

private:
    engine::List<std::shared_ptr<AudioData>> m_audioData;
    engine::List<std::shared_ptr<AudioGroupData>> m_audioGroupData;
    mutable std::vector<GameAudioProvider::ReferenceId> m_audioDataReferences, m_audioGroupReferences;
};

}  // namespace presentation
