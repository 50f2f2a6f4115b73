#pragma once

#include <functional>
#include <memory>

#include "engine/base/list.h"
#include "engine/base/listeners.h"
#include "engine/base/task.h"
#include "services/promo_play/request_result.h"

namespace sweepstakes {

enum class PromoPlayEndPointInteractionResultAction { None = 0, Retry = 1, ShowPopup = 2 };

// A request as the monitor sees it.
class IPromoPlayEndPointInteraction {
public:
    virtual ~IPromoPlayEndPointInteraction() = default;

    virtual bool IsCompleted() const = 0;
    // Gives the answer to the listeners. True when the request has been sent again.
    virtual bool InvokeCompletionCallback() = 0;
    virtual void InvokeCancelCallback() = 0;
    // Lets go of the request: from now on it calls nobody back.
    virtual void Release() = 0;
};

// One request to the partner, and who waits for it. A listener that has died isn't called.
template <class T>
class PromoPlayEndPointInteraction : public IPromoPlayEndPointInteraction {
public:
    using TaskFactory = std::function<engine::Task<promo_play::Answer<T>>()>;
    using Action = PromoPlayEndPointInteractionResultAction;

    PromoPlayEndPointInteraction(TaskFactory taskFactory, Action resultAction)
        : m_resultAction(resultAction), m_taskFactory(std::move(taskFactory)), m_rawTask(m_taskFactory()) {}

    engine::Listeners<promo_play::RequestResult, const T&> OnSuccess;
    engine::Listeners<promo_play::RequestResult> OnFailure;  // RequestResult::None counts as a failure, too
    engine::Listeners<> OnCancel;

    PromoPlayEndPointInteraction& WhenSuccess(auto* object, auto method) { return Subscribe(OnSuccess, object, method); }
    PromoPlayEndPointInteraction& WhenFailure(auto* object, auto method) { return Subscribe(OnFailure, object, method); }
    PromoPlayEndPointInteraction& WhenCancel(auto* object, auto method) { return Subscribe(OnCancel, object, method); }

    Action ResultAction() const { return m_resultAction; }
    bool IsCompleted() const override { return m_rawTask && m_rawTask->IsCompleted(); }

    bool InvokeCompletionCallback() override {
        promo_play::Answer<T> answer{promo_play::RequestResult::Failed};
        engine::Guarded("A request to the partner", [&] { answer = m_rawTask->Result(); });
        if (IsAnySuccess(answer.result)) {
            OnSuccess.RaiseEach("The partner's answer", answer.result, answer.value);
            return false;
        }
        OnFailure.RaiseEach("The partner's refusal", answer.result);
        const bool isRetrying = m_taskFactory && (static_cast<int>(m_resultAction) & static_cast<int>(Action::Retry)) != 0;
        if (isRetrying) m_rawTask = m_taskFactory();
        return isRetrying;
    }

    void InvokeCancelCallback() override { OnCancel.Raise(); }

    void Release() override {
        m_rawTask.reset();
        m_taskFactory = nullptr;
        OnSuccess.Clear();
        OnFailure.Clear();
        OnCancel.Clear();
    }

private:
    PromoPlayEndPointInteraction& Subscribe(auto& listeners, auto* object, auto method) {
        listeners.Add(object, method);
        return *this;
    }

    const Action m_resultAction;
    TaskFactory m_taskFactory;
    std::optional<engine::Task<promo_play::Answer<T>>> m_rawTask;
};

// The request as a screen keeps it, to withdraw its interest when it leaves.
template <class T>
using PromoPlayInteractionObserver = std::shared_ptr<PromoPlayEndPointInteraction<T>>;

// Hands the partner's answers to the screens at one point of the frame, in the order in which they were asked for.
//
//     m_observer = monitor.AddInteraction([&service] { return service.TryStartPlay(); });
//     m_observer->WhenSuccess(this, &FSMain::OnStarted).WhenFailure(this, &FSMain::OnRefused);
class PromoPlayEndPointMonitor {
public:
    // Sends a request now; nobody is called before the next update.
    template <class Factory, class T = decltype(std::declval<Factory>()().Result().value)>
    PromoPlayInteractionObserver<T> AddInteraction(Factory taskFactory, PromoPlayEndPointInteractionResultAction resultAction = {}) {
        const auto interaction = std::make_shared<PromoPlayEndPointInteraction<T>>(std::move(taskFactory), resultAction);
        m_endpointInteractions.Add(interaction);
        return interaction;
    }

    // Lets a request go on, but nobody hears its answer. Does nothing for a null pointer, or for a request that has been answered.
    void RemoveInteraction(const std::shared_ptr<IPromoPlayEndPointInteraction>& interaction);
    // Drops all requests without a word to anybody.
    void Clear();
    int ActiveTaskCount() const { return m_endpointInteractions.Count(); }

    void Update();

private:
    engine::List<std::shared_ptr<IPromoPlayEndPointInteraction>> m_endpointInteractions;
};

}  // namespace sweepstakes
