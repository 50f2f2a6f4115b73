/*
 * Turns counts and shares into the slider position and the label of a progress bar. Set writes
 * both at once, while the count animation steps the share animation frame by frame and reads the
 * slider back to find the number to show, so the label follows the easing of the bar. A trade bar
 * shares the slider and the number format, but writes a signed amount into a label of its own.
 */
#include "kit/presentation/hud_widgets/progress_bar_view.h"

#include "engine/app/engine.h"
#include "engine/base/numbers.h"
#include "kit/foundation/texts/localisation_manager.h"
#include "kit/foundation/texts/localised_text_label.h"
#include "kit/presentation/hud_widgets/progress_bar_mono.h"

namespace presentation {

namespace {

// A total of 0 counts as nothing reached, which avoids a division by zero. The share is not
// limited here: 30 of 120 gives 0.25, but 150 of 120 gives 1.25, which SetValue later cuts to 1.
float ShareOf(int count, int total) { return total == 0 ? 0 : static_cast<float>(count) / static_cast<float>(total); }

}  // namespace

ProgressBarView::ProgressBarView(engine::Maybe<foundation::LocalisationManager> localisationManager, ProgressBarMono& mono)
    : m_mono(mono), m_localisationManager(localisationManager) {}

void ProgressBarView::SetValue(float value) { m_mono->SetSliderValue(glm::clamp(value, 0.f, 1.f)); }

void ProgressBarView::Set(int current, int target) {
    SetValue(ShareOf(current, target));
    SetProgressText(current, target);
}

void ProgressBarView::SetProgressText(int progress, int target) {
    if (const auto label = m_mono->SliderLabel()) label->Localise({GetLocalisedNumber(progress), GetLocalisedNumber(target)});
}

std::string ProgressBarView::GetLocalisedNumber(double value) const {
    if (m_localisationManager) return m_localisationManager->NumbersLocalisationManager().FormatDoubleToString(value);
    return std::to_string(engine::ToInt<std::int64_t>(value));
}

// Equal counts are shown at once, without the begin and end events. Otherwise the end event comes
// only once the routine has been stepped to its end, so a caller that waits for it must keep
// stepping.
engine::Routine ProgressBarView::AnimateProgressSequence(int from, int to, int total) {
    if (from == to) {
        Set(from, total);
        co_return;
    }
    m_mono->OnProgressBarAnimationBeginsEvent().Raise();
    engine::Routine filling = AnimateProgressSequence(ShareOf(from, total), ShareOf(to, total));
    while (filling.Step()) {
        // With a total of 100 and the slider at 0.5, the label says 50. As SetValue keeps the
        // slider within 0 and 1, a count above the total appears only with the last text after the
        // loop.
        SetProgressText(engine::ToInt(m_mono->GetNormalisedSliderValue() * static_cast<float>(total)), total);
        co_yield engine::k_nextFrame;
    }
    SetProgressText(to, total);
    m_mono->OnProgressBarAnimationEndsEvent().Raise();
}

engine::Routine ProgressBarView::AnimateProgressSequence(float fromValue, float toValue) {
    const glm::vec2 durations = m_mono->MinMaxDuration();
    // The way to go picks a duration between the two limits: with limits of 0.5 and 2, a way of
    // 0.4 takes 0.5 + 1.5 * 0.4 = 1.1. A falling bar has a negative way, which is clamped to 0 and
    // takes the shortest time.
    const float duration = glm::mix(durations.x, durations.y, glm::clamp(toValue - fromValue, 0.f, 1.f));
    // A duration of 0 skips the loop, and with it the division by the duration.
    for (float elapsed = 0; elapsed < duration; elapsed += m_mono->GetEngine().Time().Delta()) {
        const float progress = glm::clamp(m_mono->SliderPresentCurve().Evaluate(elapsed / duration), 0.f, 1.f);
        SetValue(glm::mix(fromValue, toValue, progress));
        co_yield engine::k_nextFrame;
    }
    // The loop ends without drawing the full duration, so the exact end value is set here.
    SetValue(toValue);
}

TradeProgressBarView::TradeProgressBarView(engine::Maybe<foundation::LocalisationManager> localisationManager, ProgressBarMono& mono,
                                           bool isOpponent)
    : ProgressBarView(localisationManager, mono), m_progressPrefix(isOpponent ? "+" : "-") {}

// Does nothing on a bar that is not of the trade kind or has no amount label.
void TradeProgressBarView::SetTradingAmountText(int amount) {
    const auto* mono = dynamic_cast<const TradeProgressBarMono*>(&Mono());
    if (mono && mono->TradeAmountLabel()) mono->TradeAmountLabel()->SetText(m_progressPrefix + GetLocalisedNumber(amount));
}

}  // namespace presentation
