#pragma once
#include <string>
#include <tuple>
#include <vector>

struct ModelError {
    std::string text;
};

// End the evaluation of the model with a report, which lists the functions that are running.
[[noreturn]] void modelError(const std::string& text);
[[noreturn]] void domainError(const std::string& argument, double value, const std::string& function);
[[noreturn]] void divisionByZero(const std::string& numerator, double n, const std::string& denominator,
                                 double d);
[[noreturn]] void failedAssertion(const std::string& condition, const std::string& message);
void modelAssert(bool condition, const auto& text, const char* message) {
    if (!condition) failedAssertion(text, message);
}

// Prints a report at the given level: 1 is a warning and returns 0, any other one ends the evaluation.
int modelRaise(const std::string& text, int level);
void modelMessage(const std::string& text);    // a line in the log

std::string fillIn(const char* text, const std::vector<std::string>& names);

// An expression of the model: %1 stands for the full name of the first variable. It becomes a text, of at
// most 400 characters, only when a report needs it.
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
