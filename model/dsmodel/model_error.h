#pragma once
#include "late_text.h"
#include <tuple>
#include <vector>

struct ModelError {
    std::string text;
};

// Ends the evaluation of the model where a solver has found nothing and said why.
inline void needSolution(bool found) {
    if (!found) throw ModelError{};
}

// Prints a report with the time and the functions that are running. Level 1 is a warning and returns 0, any
// other one ends the evaluation of the model.
int modelRaise(const std::string& text, int level);
[[noreturn]] void modelError(const std::string& text);

// Reports of operations that have no result.
[[noreturn]] void domainError(LateText argument, double value, const char* function);
[[noreturn]] void divisionByZero(LateText numerator, double n, LateText denominator, double d);
[[noreturn]] void powerError(LateText baseText, double base, LateText exponentText, double exponent);
[[noreturn]] void failedAssertion(LateText condition, LateText message);
void failedAssertion(LateText condition, LateText message, int level, int* warned);

// The texts are literals or Expressions.
void modelAssert(bool condition, const auto& text, const auto& message) {
    if (!condition) failedAssertion(text, message);
}
// Level 1 only warns. With a flag it does so once, until somebody clears the flag.
void modelAssertLevel(bool condition, const auto& text, const auto& message, int level,
                      int* warned = nullptr) {
    if (!condition) failedAssertion(text, message, level, warned);
}

std::string fillIn(const char* text, const std::vector<std::string>& names);
std::string nameOf(double number);    // as expressions have it: 0.3 or 3.0

// An expression of the model: %1 stands for the full name of the first variable, or for a number. It becomes
// a text, of at most 400 characters, only when a report needs it. Until then its arguments have to live.
template <class... Named> class Expression {
public:
    Expression(const char* text, const Named&... variables) : text(text), variables(variables...) {}
    operator std::string() const {
        const auto names = [](const Named&... v) { return std::vector<std::string>{nameOf(v)...}; };
        return fillIn(text, std::apply(names, variables));
    }

private:
    const char* text;
    std::tuple<const Named&...> variables;
};

// A library function of the model while it runs, with the text of its call.
struct FunctionNameFrame {
    FunctionNameFrame() : previous(functionNameStack) { functionNameStack = this; }
    ~FunctionNameFrame() { functionNameStack = previous; }
    virtual std::string name() const = 0;

    const FunctionNameFrame* previous;
    static inline const FunctionNameFrame* functionNameStack = nullptr;
};
template <class... Named> struct Running final : FunctionNameFrame {
    Running(const char* call, const Named&... arguments) : call(call, arguments...) {}
    std::string name() const override { return call; }
    Expression<Named...> call;
};
