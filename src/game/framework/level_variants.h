#pragma once

#include "engine/base/list.h"
#include "engine/base/ref.h"
#include "engine/data/fields.h"
#include "engine/scene/component.h"
#include "rules/match_scene/levels/difficulty_flags.h"

namespace account {
class IEndOfContentStateProvider;
}

namespace engine {
class ClipPlayer;
class SceneObject;
}  // namespace engine

namespace foundation {
class LocalisedTextLabel;
}

namespace presentation {
class InventoryStreamDestinationMono;
}  // namespace presentation

namespace framework {

// One of several looks or settings, for levels of a certain kind.
class IMatchGameLevelVariant {
public:
    virtual ~IMatchGameLevelVariant() = default;
    virtual bool IsCompatible(const match_scene::LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const = 0;
    virtual void OnSelected() = 0;
    virtual void OnRejected() = 0;
};

// A variant that is an object in the scene, switched on when it is selected. A rejected one is switched off or, if it says so, destroyed.
class MatchGameLevelVariantEnablerMono : public engine::Component, public IMatchGameLevelVariant {
public:
    bool IsCompatible(const match_scene::LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const override;
    void OnSelected() override;
    void OnRejected() override;
    void Describe(engine::Fields& f) override;

private:
    match_scene::LevelDifficultyFlagsEnum m_supportedDifficulties{};
    bool m_destroyOnRejection = false;
};

// The world HUD's button to the next level.
class MatchLevelButtonMono : public MatchGameLevelVariantEnablerMono {
public:
    engine::Maybe<foundation::LocalisedTextLabel> LevelNumberText() const;
    void SetState(bool isActive);

    bool IsCompatible(const match_scene::LevelParameters& level, const account::IEndOfContentStateProvider& endOfContent) const override;
    void OnSelected() override;
    void Describe(engine::Fields& f) override;

private:
    engine::Ref<engine::ClipPlayer> m_animation;
    engine::Ref<presentation::InventoryStreamDestinationMono> m_inventoryStreamDestinationMono;
    bool m_isEndOfContentVariant = false;
    engine::Ref<engine::SceneObject> m_activeView;
    engine::Ref<engine::SceneObject> m_inactiveView;
    engine::Ref<foundation::LocalisedTextLabel> m_levelNumberText;
};

// All variants of one thing, of which the last one that fits is active.
template <class T>
class MatchGameLevelVariantField {
public:
    engine::Maybe<T> ActiveVariant() const { return m_activeVariant.Get(); }

    engine::Maybe<T> SelectActiveVariant(const match_scene::LevelParameters& level,
                                         const account::IEndOfContentStateProvider& endOfContent) {
        m_activeVariant = nullptr;
        for (const engine::Ref<T>& variant : m_variants) {
            if (!variant) continue;
            if (variant->IsCompatible(level, endOfContent)) {
                m_activeVariant = variant;
                variant->OnSelected();
            } else {
                variant->OnRejected();
            }
        }
        return ActiveVariant();
    }

    void Describe(engine::Fields& f) { f("Variants", m_variants); }

private:
    engine::List<engine::Ref<T>> m_variants;
    engine::Ref<T> m_activeVariant;
};

// A template's field that takes a list of objects where one would do. The first one counts.
template <class T>
class VariantField {
public:
    engine::Maybe<T> GetFirst() const {
        for (const engine::Ref<T>& variant : m_variants) {
            if (variant) return variant.Get();
        }
        return {};
    }

    void Describe(engine::Fields& f) { f("Variants", m_variants); }

private:
    engine::List<engine::Ref<T>> m_variants;
};

}  // namespace framework
