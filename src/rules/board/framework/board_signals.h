#pragma once

#include "engine/data/fields.h"
#include "engine/scene/component.h"
#include "kit/framework/signals/signal_service.h"
#include "rules/board/framework/board_views.h"

namespace board {

// Signals between the objects of one board. They follow the rules of the application's, but have subscribers of their own.
class SignalService : public framework::SignalService {};

struct Signal {
    std::string Key;

    void Describe(engine::Fields& f) { f("Key", Key); }
};

class ISignalHandler {
public:
    virtual ~ISignalHandler() = default;
    virtual void Initialise(SignalService& signalProvider) = 0;
    virtual void Dispose() = 0;
};

// Hears the signals of type T from Initialise until it is disposed of or destroyed.
template <class T>
class SignalReceiver : public engine::Component, public ISignalHandler {
public:
    std::string Key;

    void Initialise(SignalService& signalProvider) override {
        m_signalProvider = signalProvider;
        signalProvider.Subscribe<T>(this, &SignalReceiver::ProcessSignal);
    }
    void Dispose() override {
        if (m_signalProvider) m_signalProvider->template Unsubscribe<T>(this, &SignalReceiver::ProcessSignal);
    }
    void Describe(engine::Fields& f) override { f("Key", Key); }

protected:
    virtual void ProcessSignal(const T& signal) = 0;
    void OnDestroyed() override { Dispose(); }

private:
    engine::Ref<SignalService> m_signalProvider;
};

// Fires its signal when its tile is triggered; the token never waits for it.
template <class T>
class SignalTriggerBehaviour : public engine::Component, public ISignalHandler, public ITileBehaviour {
public:
    void Initialise(SignalService& signalProvider) override { m_signalProvider = signalProvider; }
    void Dispose() override {}

    std::string Type() const override { return m_type; }
    engine::Task<> Activate() override {
        m_signalProvider->Fire(m_signal);
        co_return;
    }
    void Describe(engine::Fields& f) override { f("BehaviourType", m_type)("Signal", m_signal); }

private:
    std::string m_type;
    T m_signal{};
    engine::Ref<SignalService> m_signalProvider;
};

}  // namespace board
