/*
 * Declares the question that stands before a redemption and the popup for a wrong answer. The
 * first carries the redemption along and passes it on unchanged once the answer is right; the
 * second knows nothing of it and only leads back.
 */
#pragma once

#include "game/sweepstakes/popups/sweep_stakes_popup.h"
#include "game/sweepstakes/redemption/canadian_math_question.h"
#include "game/sweepstakes/redemption/redemption.h"

namespace sweepstakes {

// Sets the skill-testing question, with three minutes to answer. Only the right answer leads on to the prize.
class FSCanadianMathQuestionValidationQuestion : public framework::Screen<FSSweepStakesBase, class FMCanadianMathQuestionValidationQuestion,
                                                                          class FVCanadianMathQuestionValidationQuestion> {
public:
    static constexpr double k_durationInMinutes = 3;
    // Brings a new question with the full time, not the old one again.
    static constexpr const char* k_retryMessage = "Retry";

    FSCanadianMathQuestionValidationQuestion(ISweepStakeServicesPackage& services, Redemption redemption);

protected:
    void OnViewProvided() override;
    void StateEntry_Active() override;
    ProcessResult ProcessMessage(const IFlowMessage& message) override;

private:
    // False when no question could be drawn.
    bool Reset();

    const Redemption m_redemption;
    // Empty until the view is provided, and afterwards if every attempt failed.
    std::optional<CanadianMathQuestion> m_question;
};

class FSCanadianMathQuestionIncorrectAnswer : public framework::Screen<FSSweepStakesBase, class FMCanadianMathQuestionIncorrectAnswer> {
public:
    explicit FSCanadianMathQuestionIncorrectAnswer(ISweepStakeServicesPackage& services);

protected:
    ProcessResult ProcessMessage(const IFlowMessage& message) override;
};

}  // namespace sweepstakes
