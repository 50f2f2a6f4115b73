#pragma once

#include <string>

#include "engine/base/ref.h"
#include "engine/base/routine.h"

namespace foundation {
class LocalisationManager;
}

namespace presentation {

class ProgressBarMono;

// Shows on a progress bar how much of a target is reached, at once or with the bar filling up.
class ProgressBarView {
public:
    // Without the manager, numbers are written plainly.
    ProgressBarView(engine::Maybe<foundation::LocalisationManager> localisationManager, ProgressBarMono& mono);
    virtual ~ProgressBarView() = default;

    // Shows a progress at once, from 0 to 1 or as a count.
    void SetValue(float value);
    void Set(int current, int target);
    virtual void SetProgressText(int progress, int target);
    std::string GetLocalisedNumber(double value) const;

    // Fills the bar from one count to the other, and counts along. Longer ways take longer.
    engine::Routine AnimateProgressSequence(int from, int to, int total);
    // Fills the bar alone, between values from 0 to 1.
    engine::Routine AnimateProgressSequence(float fromValue, float toValue);

protected:
    ProgressBarMono& Mono() const { return *m_mono; }

private:
    const engine::Ref<ProgressBarMono> m_mono;
    const engine::Maybe<foundation::LocalisationManager> m_localisationManager;
};

// The bar of one partner of a trade: tells what the partner gets or gives instead of a target.
class TradeProgressBarView : public ProgressBarView {
public:
    TradeProgressBarView(engine::Maybe<foundation::LocalisationManager> localisationManager, ProgressBarMono& mono, bool isOpponent);

    // Writes the amount: "+250" for the opponent, "-250" for the player.
    void SetTradingAmountText(int amount);
    void SetProgressText(int, int) override {}

private:
    const char* const m_progressPrefix;
};

}  // namespace presentation
