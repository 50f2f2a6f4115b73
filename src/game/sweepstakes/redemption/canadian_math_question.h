#pragma once

#include <optional>
#include <string>
#include <vector>

namespace engine {
class Random;
}

namespace sweepstakes {

// The sum that some countries want solved before a prize is given: "(((84 / 7) * 5) - 18)".
struct CanadianMathQuestion {
    enum class OperatorType { None, Divide, Multiply, Add, Subtract };

    struct Rules {
        int MinAnswerValue = 10;
        int MaxAnswerValue = 101;  // exclusive, and so is MaxDivisor
        int NumOperations = 3;
        int MaxDivisor = 15;
        std::vector<OperatorType> AvailableOps{OperatorType::Add, OperatorType::Subtract, OperatorType::Multiply, OperatorType::Divide};
        bool ShowHumanReadable = false;  // "84 divided by 7, then multiplied by 5, then minus 18"
    };

    static constexpr int MaxFailedGenerationAttempts = 100;

    // Draws a question; none when no attempt came out.
    static std::optional<CanadianMathQuestion> AskANewQuestion(engine::Random& random);
    // Makes one attempt, from the answer backwards. It fails when a product is drawn for a value without factors.
    static std::optional<CanadianMathQuestion> GenerateQuestion(const Rules& rules, engine::Random& random);

    // The answer is a whole number, perhaps with a sign and blanks around it.
    bool IsAnsweredBy(std::string_view input) const;

    std::string text;
    int answer = 0;
};

}  // namespace sweepstakes
