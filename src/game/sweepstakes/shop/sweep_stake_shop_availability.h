#pragma once

#include <functional>
#include <optional>

#include "engine/base/date_time.h"
#include "engine/base/task.h"
#include "engine/base/undo.h"
#include "rules/account/game_account_provider.h"
#include "services/promo_play/request_result.h"

namespace analytics {
class PromoPlayAnalyticsManager;
}
namespace config {
class GameConfigurationService;
}
namespace foundation {
class ICustomLogger;
}
namespace framework {
class ITimeProvider;
}

namespace sweepstakes {

class GamePromotionalPlayService;
class SweepStakeAvailabilityController;
class SweepStakeTermsController;
class SweepStakesEventProvider;
class SweepStakesLoginProvider;

// What the sweepstakes' half of the shop works with.
struct SweepStakeShopSetup {
    GamePromotionalPlayService& promotionalPlay;
    SweepStakeAvailabilityController& availability;
    SweepStakeTermsController& terms;
    const SweepStakesLoginProvider& login;
    SweepStakesEventProvider& eventProvider;
    account::GameAccountProvider& accounts;
    const framework::ITimeProvider& timeProvider;
    const config::GameConfigurationService& configuration;
    foundation::ICustomLogger& logger;
    analytics::PromoPlayAnalyticsManager& analytics;
};

// Whether tickets can be had now, bought or free.
class SweepStakeShopAvailabilityProvider {
public:
    explicit SweepStakeShopAvailabilityProvider(const SweepStakeShopSetup& setup) : m_setup(setup) {}

    // Tickets are for a player who has met the event and approved its terms, from its start to its cut-off.
    bool IsPurchaseVisible() const;
    // Whether the partner would answer questions about this player.
    bool CanAskPartner() const;

private:
    const SweepStakeShopSetup& m_setup;
};

// The partner's last answer to one question, which is asked once at a time. A failure takes the place of a good answer.
template <class T>
class LastPartnerAnswer : public engine::Living {
public:
    using Question = std::function<engine::Task<promo_play::RecordAnswer<T>>()>;

    explicit LastPartnerAnswer(Question question) : m_question(std::move(question)) {}
    ~LastPartnerAnswer() override { MarkDead(); }  // ends a question that is under way, while the members that it uses still exist

    void Refresh() {
        if (!m_isRefreshing) Ask();
    }
    bool IsRefreshing() const { return m_isRefreshing; }
    // Takes what the partner has told along with the answer to another question. An answer that is still under way is older, and is
    // dropped.
    void Learn(T value) {
        EndTasks();
        m_value = std::move(value);
    }
    const std::optional<T>& TryGetLastKnown() const { return m_value; }
    // Forgets the answer. One that is still under way is dropped, so that it doesn't reach whoever asks next.
    void Forget() {
        EndTasks();
        m_value.reset();
    }

private:
    engine::Task<> Ask() {
        m_isRefreshing = true;
        const engine::Undo done([this] { m_isRefreshing = false; });
        promo_play::RecordAnswer<T> answer = co_await m_question();
        m_value = answer.result == promo_play::RequestResult::Success ? std::move(answer.value) : std::nullopt;
    }

    const Question m_question;
    std::optional<T> m_value;
    bool m_isRefreshing = false;
};

// Tells once that the partner's window of time has ended, when it has surely ended by his clock too: before that he would answer with the
// old one.
class WindowEndWatch {
public:
    // When the window ends; none while there is no window.
    const std::optional<engine::DateTime>& End() const { return m_nextRefreshTime; }
    void SetEnd(std::optional<engine::DateTime> end) { m_nextRefreshTime = end; }

    bool HasJustEnded(engine::DateTime now) {
        if (!m_nextRefreshTime || m_consumedRefreshTime == *m_nextRefreshTime) return false;
        if (now <= *m_nextRefreshTime + engine::TimeSpan::Seconds(k_secondsThatClocksDiffer)) return false;
        m_consumedRefreshTime = *m_nextRefreshTime;
        return true;
    }

private:
    static constexpr double k_secondsThatClocksDiffer = 5;  // at the most

    std::optional<engine::DateTime> m_nextRefreshTime;
    engine::DateTime m_consumedRefreshTime;
};

}  // namespace sweepstakes
