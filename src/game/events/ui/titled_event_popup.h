#pragma once

#include "game/events/ui/popup_with_timer.h"
#include "game/framework/flow_view_providers.h"
#include "kit/foundation/log_utils.h"

namespace engine {
class Label;
}

namespace foundation {
class LocalisedTextLabel;
}

namespace events {

// The component of a popup with its event's title and, unless it only explains, the time that is left.
class FMTitledEventPopup : public world::FMWorldBase {
public:
    world::WorldHUDBids ArbitrationPreferences;

    void SetTitleText(const std::string& text);
    void SetTimerLabel(const std::string& text);
    void SetLocKeyForTimeUp(const std::string& key);

    void Describe(engine::Fields& f) override;

private:
    engine::List<engine::Ref<engine::Label>> m_titleLabels;
    engine::Ref<foundation::LocalisedTextLabel> m_timeLabel;
};

// Calls the player to a level. While there is none to play, a button to go on stands in its place.
class CallToPlay {
public:
    void Show(bool isCalled, const world::WorldSceneServices& services);
    void Describe(engine::Fields& f);

private:
    engine::Ref<engine::SceneObject> m_playButton, m_okayButton;
};

template <class EventType>
class FVTitledEventPopup : public FVPopupWithTimer {
public:
    explicit FVTitledEventPopup(FMTitledEventPopup& mono) : FVPopupWithTimer(mono), m_derivedMono(mono) {}

    // Called by the flow state, which holds the event, before the popup is presented.
    virtual void SetEvent(std::shared_ptr<EventType> gameEvent) {
        SetEndTimeProvider(gameEvent);
        m_event = std::move(gameEvent);
    }

protected:
    virtual std::string Title() const { return m_event->ComponentProxyEvent().TitleLabel(); }
    PreferencesList SharedUIPrefs() const override { return m_derivedMono.ArbitrationPreferences; }

    void StateEntry_Presenting() override {
        m_derivedMono.SetTitleText(Title());
        FVPopupWithTimer::StateEntry_Presenting();
    }

    std::shared_ptr<EventType> m_event;

private:
    FMTitledEventPopup& m_derivedMono;
};

// The flow state of a popup with its event's title.
template <class EventType>
class FSTitledEventPopup : public FSEventPopup<EventType> {
public:
    using FSEventPopup<EventType>::FSEventPopup;

protected:
    void OnViewProvided() override {
        if (!this->m_view) return foundation::LogUtils::ErrorLog(this->Name() + " - failed to find " + this->m_event->GetName(), true);
        this->template ViewAs<FVTitledEventPopup<EventType>>()->SetEvent(this->m_event);
        FSEventPopup<EventType>::OnViewProvided();
    }
};

// Four steps that tell how an event is played.
class FMHowToPlayPopup : public FMTitledEventPopup {
public:
    engine::Ref<engine::Label> HowToPlayLabel1, HowToPlayLabel2, HowToPlayLabel3, HowToPlayLabel4;

    void SetSteps(const std::string& first, const std::string& second, const std::string& third, const std::string& fourth);
    void Describe(engine::Fields& f) override;
};

template <class EventType>
class FVHowToPlayPopup : public FVTitledEventPopup<EventType> {
public:
    explicit FVHowToPlayPopup(FMHowToPlayPopup& mono) : FVTitledEventPopup<EventType>(mono), m_infoPopup(mono) {}

protected:
    void StateEntry_Presenting() override {
        const auto& texts = this->m_event->ComponentProxyEvent();
        m_infoPopup.SetSteps(texts.HowToPlay1(), texts.HowToPlay2(), texts.HowToPlay3(), texts.HowToPlay4());
        FVTitledEventPopup<EventType>::StateEntry_Presenting();
    }

    void StateEntry_Interactive() override {
        FVTitledEventPopup<EventType>::StateEntry_Interactive();
        this->GoToAnimation("Loop");
    }

private:
    FMHowToPlayPopup& m_infoPopup;
};

}  // namespace events
