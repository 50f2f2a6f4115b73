/*
 * Runs the skill-testing question between asking for a prize and redeeming it. The screen draws a
 * question and hands it to its view with an end time; the view then keeps the time label and the
 * buttons up to date while the player types. A right answer swaps the screen for the redemption, a
 * wrong one for a popup that leads back to the screen below. The view must exist before a question
 * is drawn, because the question goes straight to it.
 */
#include "game/sweepstakes/redemption/canadian_math_question_popups.h"

#include "engine/app/engine.h"
#include "engine/data/fields.h"
#include "engine/data/type_registry.h"
#include "engine/scene/stage.h"
#include "engine/ui/text_field.h"
#include "game/sweepstakes/redemption/redemption_interaction.h"
#include "kit/foundation/texts/localised_text_label.h"

namespace sweepstakes {

class FMCanadianMathQuestionValidationQuestion : public FMSweepStakesPopup {
public:
    engine::Ref<engine::Label> ExpressionText;
    engine::Ref<engine::TextField> InputField;
    engine::Ref<foundation::LocalisedTextLabel> TimeLabel;

    // Shows one of three looks. While time is left, an empty field shows the inactive submit
    // button and a filled one the active button. When time is up both are hidden, and the time-up
    // button and the inactive field and label take over.
    void SetTimeUpMode(bool isTimeUp) {
        const bool isEmpty = InputField->Text().empty();
        m_inactiveSubmitButton->SetActive(isEmpty && !isTimeUp);
        m_activeSubmitButton->SetActive(!isEmpty && !isTimeUp);
        for (const auto& part : {m_timeUpButton, m_inactiveInputField, m_inactiveTimeLabel}) part->SetActive(isTimeUp);
        for (const auto& part : {m_activeInputField, m_activeTimeLabel}) part->SetActive(!isTimeUp);
    }

    void Describe(engine::Fields& f) override {
        FMSweepStakesPopup::Describe(f);
        f("ExpressionText", ExpressionText)("InputField", InputField)("TimeLabel", TimeLabel)("TimeUpButton", m_timeUpButton);
        f("InactiveSubmitButton", m_inactiveSubmitButton)("ActiveSubmitButton", m_activeSubmitButton);
        f("InactiveInputField", m_inactiveInputField)("ActiveInputField", m_activeInputField);
        f("InactiveTimeLabel", m_inactiveTimeLabel)("ActiveTimeLabel", m_activeTimeLabel);
    }

protected:
    std::unique_ptr<framework::FlowView> CreateFlowView() override;

private:
    engine::Ref<engine::SceneObject> m_inactiveSubmitButton, m_activeSubmitButton, m_timeUpButton;
    engine::Ref<engine::SceneObject> m_inactiveInputField, m_activeInputField, m_inactiveTimeLabel, m_activeTimeLabel;
};

class FVCanadianMathQuestionValidationQuestion : public FVSweepStakesPopup {
public:
    explicit FVCanadianMathQuestionValidationQuestion(FMCanadianMathQuestionValidationQuestion& mono)
        : FVSweepStakesPopup(mono), m_questionMono(mono) {}

    // Starts a round, the first or a retry. It has to come before the view is presented, as
    // Refresh works from the end time set here.
    void Ask(const std::string& question, engine::DateTime endTime) {
        m_endTime = endTime;
        // Emptied before SetTimeUpMode, which reads the field: an old answer would bring up the
        // active submit button.
        m_questionMono.InputField->SetText({});
        m_questionMono.ExpressionText->SetText(question + "=?");
        m_questionMono.SetTimeUpMode(false);
    }

    const std::string& Input() const { return m_questionMono.InputField->Text(); }
    // The end time itself counts as up already.
    bool IsTimeUp() const { return Now() >= m_endTime; }

protected:
    void StateEntry_Presenting() override {
        // Comes before the base's entry, so that the popup doesn't appear with an old time or the
        // wrong buttons.
        Refresh();
        FVSweepStakesPopup::StateEntry_Presenting();
    }

    void StateUpdate_Interactive() override {
        // Typing sends nothing to this view, so the field is looked at on each update; that is how
        // the submit button follows the text.
        Refresh();
        FVSweepStakesPopup::StateUpdate_Interactive();
    }

private:
    void Refresh() {
        m_questionMono.TimeLabel->SetText(ShortTimeUntil(m_endTime));
        m_questionMono.SetTimeUpMode(IsTimeUp());
    }

    FMCanadianMathQuestionValidationQuestion& m_questionMono;
    engine::DateTime m_endTime;
};

// Stands below the view's class, which has to be complete to be made here.
std::unique_ptr<framework::FlowView> FMCanadianMathQuestionValidationQuestion::CreateFlowView() {
    return std::make_unique<FVCanadianMathQuestionValidationQuestion>(*this);
}

// Adds no parts to the common popup, but needs a type of its own to be registered and paired with
// its screen.
class FMCanadianMathQuestionIncorrectAnswer : public FMSweepStakesPopup {};

static const engine::Registered<FMCanadianMathQuestionValidationQuestion> s_mathQuestion;
static const engine::Registered<FMCanadianMathQuestionIncorrectAnswer> s_incorrectAnswer;

FSCanadianMathQuestionValidationQuestion::FSCanadianMathQuestionValidationQuestion(ISweepStakeServicesPackage& services,
                                                                                   Redemption redemption)
    : Screen(services), m_redemption(std::move(redemption)) {}

void FSCanadianMathQuestionValidationQuestion::OnViewProvided() {
    FSSweepStakesBase::OnViewProvided();
    // The result can be ignored here, because StateEntry_Active leaves when there is no question.
    Reset();
}

void FSCanadianMathQuestionValidationQuestion::StateEntry_Active() {
    FSSweepStakesBase::StateEntry_Active();
    // Without a question nothing can be answered, so the player goes back to the screen below.
    if (!m_question) Stack()->Pop();
}

// Draws another question and counts the full time from now. If none comes out, the view is left as
// it was and the caller has to close the screen.
bool FSCanadianMathQuestionValidationQuestion::Reset() {
    m_question = CanadianMathQuestion::AskANewQuestion(m_services.stage->GetEngine().Random());
    if (!m_question) return false;
    View()->Ask(m_question->text, Now() + engine::TimeSpan::Minutes(k_durationInMinutes));
    return true;
}

FSSweepStakesBase::ProcessResult FSCanadianMathQuestionValidationQuestion::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() == k_retryMessage) {
        if (!Reset()) Stack()->Pop();
    } else if (message.AsString() != "Submit") {
        return FSSweepStakesBase::ProcessMessage(message);
    } else if (m_question && m_question->IsAnsweredBy(View()->Input())) {
        // Swapping takes the question off the stack, so closing the redemption later doesn't bring
        // it back.
        Stack()->Swap(NewState<FSRedemptionInteraction>(m_redemption));
    } else {
        // A missing question ends up here too. The question is replaced, so another try has to
        // start from the screen below.
        Stack()->Swap(NewState<FSCanadianMathQuestionIncorrectAnswer>());
    }
    return ProcessResult::OK_ActionedExclusive;
}

FSCanadianMathQuestionIncorrectAnswer::FSCanadianMathQuestionIncorrectAnswer(ISweepStakeServicesPackage& services) : Screen(services) {}

FSSweepStakesBase::ProcessResult FSCanadianMathQuestionIncorrectAnswer::ProcessMessage(const IFlowMessage& message) {
    if (message.AsString() != "OK") return FSSweepStakesBase::ProcessMessage(message);
    // Uncovers the screen that lay under the question, since the question itself was swapped away.
    Stack()->Pop();
    return ProcessResult::OK_ActionedExclusive;
}

}  // namespace sweepstakes
