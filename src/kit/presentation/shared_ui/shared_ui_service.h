#pragma once

#include <optional>

#include "engine/base/ordered.h"
#include "engine/base/ref.h"
#include "engine/scene/component.h"
#include "engine/scene/scene_object.h"
#include "kit/framework/services/service.h"
#include "kit/presentation/animation/animation_fsm_mono.h"
#include "kit/presentation/shared_ui/arbitration_preferences.h"

namespace presentation {

// The scene's HUD for those who don't know which elements it has. Wishes for another scene's HUD are skipped.
class ISharedUIService {
public:
    virtual ~ISharedUIService() = default;
    virtual void AddContestants(const ArbitrationPreferencesList& preferences) = 0;
    virtual void RemoveContestants(const ArbitrationPreferencesList& preferences) = 0;
    using Bids = std::vector<std::shared_ptr<const framework::ArbitrationContestant<int, bool>>>;
    virtual Bids AddBids(const ArbitrationPreferencesList& preferences) = 0;
    virtual void RemoveBids(const Bids& bids) = 0;
    // The HUD's animation: it moves while any element does.
    virtual const IAnimator& View() const = 0;
};

// The HUD's animations by element; an element may lack one.
template <class SharedUITypes>
class SharedUIMono : public engine::Component {
public:
    engine::Maybe<AnimationFSMMono> TryGetAnimator(SharedUITypes element) const {
        const auto* animator = m_animatorsMap.Find(element);
        return animator ? animator->Get() : nullptr;
    }
    // Sets the animation of an element that is chosen at run time.
    void SetAnimator(SharedUITypes element, AnimationFSMMono& animator) { m_animatorsMap.Set(element, animator); }
    const engine::OrderedMap<SharedUITypes, engine::Ref<AnimationFSMMono>>& AnimatorsMap() const { return m_animatorsMap; }

    void Describe(engine::Fields& f) override { f("AnimatorsMap", m_animatorsMap); }

private:
    engine::OrderedMap<SharedUITypes, engine::Ref<AnimationFSMMono>> m_animatorsMap;
};

// Shows and hides the HUD's elements.
template <class SharedUITypes>
class SharedUIView : public IAnimator {
public:
    // With `reportPlayingFalseWhenInactive`, a HUD that is switched off counts as playing no animation.
    explicit SharedUIView(SharedUIMono<SharedUITypes>& mono, bool reportPlayingFalseWhenInactive = false)
        : m_mono(mono), m_reportPlayingFalseWhenInactive(reportPlayingFalseWhenInactive) {}

    void Show(SharedUITypes element, bool isShown) {
        const auto animator = m_mono->TryGetAnimator(element);
        const char* state = isShown ? "Show" : "Hide";
        if (animator && animator->GetCurrentState() != state) animator->GoToState(state);
    }

    bool IsPlaying() const override {
        if (!m_mono || (m_reportPlayingFalseWhenInactive && !m_mono->Object().IsActiveInHierarchy())) return false;
        for (const auto& [element, animator] : m_mono->AnimatorsMap()) {
            if (animator && animator->IsActiveAndEnabled() && animator->IsPlayingToEnd()) return true;
        }
        return false;
    }

    // Whether the element is shown; none when it has no animation.
    std::optional<bool> TryGetSharedUIState(SharedUITypes element) const {
        const auto animator = m_mono->TryGetAnimator(element);
        return animator ? std::optional(animator->GetCurrentState() == "Show") : std::nullopt;
    }

private:
    const engine::Ref<SharedUIMono<SharedUITypes>> m_mono;
    const bool m_reportPlayingFalseWhenInactive;
};

// Settles which elements of the scene's HUD are to be seen. Every screen says what it wants while it is up, and how much;
// for each element the highest bid counts. What has changed in a frame starts to move in its late phase.
template <class SharedUITypes>
class SharedUIService : public engine::Living,
                        public framework::IService,
                        public framework::ILateUpdateSubscriber,
                        public ISharedUIService {
public:
    using Manager = framework::EnumArbitrationManager<SharedUITypes, int, bool>;
    using PreferencesList = typename Manager::PreferencesList;

    // The default is what the elements show at first, before anybody wants anything.
    SharedUIService(SharedUIMono<SharedUITypes>& mono, bool defaultValue, bool reportPlayingFalseWhenInactive = false)
        : m_arbitrationManager(defaultValue), m_view(mono, reportPlayingFalseWhenInactive) {
        m_arbitrationManager.ArbitratorChanged.Add(this, &SharedUIService::OnArbitratorChanged);
        m_arbitrationManager.Init();
    }

    void AddContestants(const PreferencesList& preferences) { m_arbitrationManager.AddContestants(preferences); }
    void RemoveContestants(const PreferencesList& preferences) { m_arbitrationManager.RemoveContestants(preferences); }
    void AddContestants(const ArbitrationPreferencesList& preferences) override { AddContestants(OwnOnes(preferences)); }
    void RemoveContestants(const ArbitrationPreferencesList& preferences) override { RemoveContestants(OwnOnes(preferences)); }
    Bids AddBids(const PreferencesList& preferences) { return m_arbitrationManager.AddBids(preferences); }
    Bids AddBids(const ArbitrationPreferencesList& preferences) override { return AddBids(OwnOnes(preferences)); }
    void RemoveBids(const Bids& bids) override { m_arbitrationManager.RemoveBids(bids); }

    const SharedUIView<SharedUITypes>& View() const override { return m_view; }

    void LateUpdate() override { m_arbitrationManager.Update(); }

private:
    static PreferencesList OwnOnes(const ArbitrationPreferencesList& preferences) {
        PreferencesList own;
        for (const auto& preference : preferences) {
            if (const auto* fitting = dynamic_cast<const HUDArbitrationPreferences<SharedUITypes>*>(preference.get()))
                own.Add(fitting->Get());
        }
        return own;
    }

    void OnArbitratorChanged(SharedUITypes element, const bool& isShown) { m_view.Show(element, isShown); }

    Manager m_arbitrationManager;
    SharedUIView<SharedUITypes> m_view;
};

// Takes a ready set of wishes from one flow to another that does not know the scene's HUD.
class ISharedUIPortableContestant {
public:
    virtual ~ISharedUIPortableContestant() = default;
    virtual void PresentBids() = 0;
    virtual void RetractBids() = 0;
};

template <class SharedUITypes>
class SharedUIPortableContestant : public ISharedUIPortableContestant {
public:
    using Service = SharedUIService<SharedUITypes>;

    SharedUIPortableContestant(Service& sharedUIService, typename Service::PreferencesList bids)
        : m_sharedUIService(sharedUIService), m_bids(std::move(bids)) {}

    void PresentBids() override {
        if (!std::exchange(m_bidsPresented, true)) m_sharedUIService.AddContestants(m_bids);
    }
    void RetractBids() override {
        if (std::exchange(m_bidsPresented, false)) m_sharedUIService.RemoveContestants(m_bids);
    }
    bool BidsPresented() const { return m_bidsPresented; }

private:
    Service& m_sharedUIService;
    const typename Service::PreferencesList m_bids;
    bool m_bidsPresented = false;
};

}  // namespace presentation
