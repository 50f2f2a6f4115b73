/*
 * Makes a sum with a whole answer and checks what the player types against it. The answer is drawn
 * first, and each step is then found from the value that it has to give, so the chain grows from
 * its last step to its first. The finished chain is written out and worked out again by a parser
 * before it is given away. An attempt can fail by bad luck, so AskANewQuestion repeats it up to a
 * limit, and callers have to be ready for none.
 */
#include <fmt/core.h>
#include <muParser.h>

#include "engine/base/random.h"
#include "engine/base/text.h"
#include "game/sweepstakes/redemption/canadian_math_question.h"
#include "kit/foundation/log_utils.h"
#include "kit/foundation/utils/text_utils.h"

namespace sweepstakes {

namespace {

using Operator = CanadianMathQuestion::OperatorType;

// The check compares one less than the number of operations, so twelve still pass.
constexpr int k_maxAncestors = 11;

// One step of the sum: "operand op constant", such as "84 / 7".
struct Operation {
    Operator op;
    // The text shows the operand of the first step only; for a later step it is the result of the
    // step before.
    int operand, constant;
};

// Finds the step backwards, so that its result is exactly the value. For 12, a divisor of 7 gives
// "84 / 7", which leaves no remainder.
std::optional<Operation> OperationThatGives(int value, Operator op, int maxDivisor, engine::Random& random) {
    if (op == Operator::Divide) {
        const int divisor = random.Int(2, maxDivisor);
        return Operation{op, value * divisor, divisor};
    }
    if (op == Operator::Multiply) {
        std::vector<int> factors;
        // Stopping below half the value keeps the operand above 2: 10 can become "5 * 2", but not
        // "2 * 5". Primes have no factor here, and neither has 4.
        for (int factor = 2; factor < value / 2; ++factor) {
            if (value % factor == 0) factors.push_back(factor);
        }
        if (factors.empty()) return std::nullopt;
        const int factor = random.Choose(factors);
        return Operation{op, value / factor, factor};
    }
    if (op != Operator::Add && op != Operator::Subtract) foundation::LogUtils::ErrorLog("Unreachable");
    // The upper bound is exclusive, so for 10 the term is at most 8 and a sum starts from at least
    // 2.
    const int term = random.Int(1, value - 1);
    return Operation{op, op == Operator::Add ? value - term : value + term, term};
}

// Opens one bracket for each step and closes it after that step, so the sum runs from left to
// right whatever the operators' precedence. The signs are picked by the order of OperatorType, as
// are the words in InWords. The chain must not be empty.
std::string InSymbols(const std::vector<Operation>& chain) {
    std::string text = std::string(chain.size(), '(') + std::to_string(chain.front().operand);
    for (const Operation& step : chain) text += fmt::format(" {} {})", " /*+-"[static_cast<int>(step.op)], step.constant);
    return text;
}

std::string InWords(const std::vector<Operation>& chain) {
    constexpr const char* k_words[] = {"", "divided by", "multiplied by", "add", "minus"};
    std::vector<std::string> steps;
    for (const Operation& step : chain) steps.push_back(fmt::format("{} {}", k_words[static_cast<int>(step.op)], step.constant));
    return std::to_string(chain.front().operand) + " " + engine::Join(steps, ", then ");
}

// Checks the answer with a parser that knows nothing of how the question was made. The parser's optimiser would turn a division
// into a product, which isn't exact.
bool ComesTo(const std::string& expression, int answer) {
    try {
        mu::Parser parser;
        parser.EnableOptimizer(false);
        parser.SetExpr(expression);
        // Comparing doubles for equality works here, as each step on the way gives a whole number.
        return parser.Eval() == answer;
    } catch (const mu::ParserError&) {
        return false;
    }
}

}  // namespace

std::optional<CanadianMathQuestion> CanadianMathQuestion::AskANewQuestion(engine::Random& random) {
    for (int attempt = 0; attempt < MaxFailedGenerationAttempts; ++attempt) {
        if (auto question = GenerateQuestion({}, random)) return question;
    }
    return std::nullopt;
}

std::optional<CanadianMathQuestion> CanadianMathQuestion::GenerateQuestion(const Rules& rules, engine::Random& random) {
    const auto fail = [](const std::string& why) {
        foundation::LogUtils::ErrorLog(why, true);
        return std::nullopt;
    };
    if (rules.NumOperations - 1 > k_maxAncestors) return fail(fmt::format("Infinite loop while generating expression: {}", k_maxAncestors));
    if (rules.NumOperations < 1) return fail("Failed to generate expression");

    // An empty list of operators means the default four.
    const std::vector<Operator> operators = rules.AvailableOps.empty() ? Rules().AvailableOps : rules.AvailableOps;
    const int answer = random.Int(rules.MinAnswerValue, rules.MaxAnswerValue);
    std::vector<Operation> chain;
    // Each new step goes to the front, and its operand is what the next one has to give. From 42:
    // "60 - 18", then "12 * 5" for 60, then "84 / 7" for 12, which reads "(((84 / 7) * 5) - 18)".
    for (int value = answer; std::ssize(chain) < rules.NumOperations; value = chain.front().operand) {
        const std::optional<Operation> step = OperationThatGives(value, random.Choose(operators), rules.MaxDivisor, random);
        // Not logged, as a product drawn for a prime is ordinary bad luck.
        if (!step) return std::nullopt;
        chain.insert(chain.begin(), *step);
    }

    const std::string expression = InSymbols(chain);
    if (!ComesTo(expression, answer)) return fail(fmt::format("Expression is not valid: {} = {}", expression, answer));
    return CanadianMathQuestion{rules.ShowHumanReadable ? InWords(chain) : expression, answer};
}

bool CanadianMathQuestion::IsAnsweredBy(std::string_view input) const {
    const std::string written = foundation::WithPlainDigits(engine::Trim(input));
    // One plus is taken off, so "+42" counts as 42. "+-42" keeps its plus, or it would be read as
    // a negative number.
    const bool hasPlus = written.starts_with('+') && !written.starts_with("+-");
    return engine::ParseInt(std::string_view(written).substr(hasPlus ? 1 : 0)) == answer;
}

}  // namespace sweepstakes
