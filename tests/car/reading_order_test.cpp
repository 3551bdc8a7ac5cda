/*
 * Finds equations that read a result before the pass has computed it. results() lists where
 * computed values live and what they were; a test overwrites them, evaluates and compares the
 * complete outcome with that of an undisturbed run. If the two differ, readTooEarly halves the
 * overwritten set until one variable is left and returns its name. One test does this for the
 * initialization, the other for a step after it.
 */
#include "car_model.h"
#include "dsmodel/model_with_vectors.h"
#include "equations.h"
#include "values.h"
#include <tuple>

// Whoever reads what a later step of the same pass computes gets its value from before. So no other value
// there may change anything.
class ReadingOrder : public testing::Test {
protected:
    ModelWithVectors model{carModel()};
    void SetUp() override { ASSERT_EQ(model.evaluate(Demand::initialization), 0); }

    struct Result {
        size_t declaration;
        double* value;
        double before;
    };
    using Results = std::span<const Result>;
    std::vector<Result> results() {
        std::vector<Result> results;
        const std::vector<Declaration>& variables = theCar().declarations.variables;
        for (size_t i = 0; i < variables.size(); i++) {
            const Declaration& d = variables[i];
            std::vector<double>* const vector = d.kind == Kind::derivative  ? &model.F
                                                : d.kind == Kind::output    ? &model.Y
                                                : d.kind == Kind::auxiliary ? &model.W
                                                                            : nullptr;
            // Constants and discrete variables are left out, since a step may rightly find their
            // value from before.
            if (!vector || d.isConstant || d.code & discreteBit) continue;
            double& value = vector->at(d.index);
            results.push_back({i, &value, value});
        }
        return results;
    }

    using Outcome =
        std::tuple<std::vector<double>, std::vector<double>, std::vector<double>, std::vector<double>>;
    Outcome outcome() const { return {model.X, model.F, model.Y, model.W}; }

    // The first of them whose value from before matters, or none. outcomeWithout(part) has other values
    // there.
    static std::string readTooEarly(Results results, const auto& outcomeWithout) {
        const Outcome expected = outcomeWithout(Results());
        const auto matter = [&](Results part) { return outcomeWithout(part) != expected; };
        if (!matter(results)) return "";
        // If the first half does not matter by itself, the search goes on in the second. Eight
        // results take three rounds: 4, 2, 1.
        while (results.size() > 1) {
            const Results half = results.first(results.size() / 2);
            results = matter(half) ? half : results.subspan(half.size());
        }
        return std::string(theCar().declarations.record(results[0].declaration).name);
    }
};

TEST_F(ReadingOrder, OfTheStart) {
    // Static, because the equations are a lambda without captures and still have to see them.
    static Results changed;
    static int others;
    others = 0;
    model.model.description.equations = [](ModelCallArguments& call) {
        theCar().vectors.run(call, [&] {
            for (const Result& r : changed)
                if (*r.value == 1.25e-300) *r.value = 1, others++;    // no equation has computed it yet
            equationsOfCar(theCar().car, call);
        });
    };
    const auto start = [&](Results part) {
        changed = part;
        model.evaluate(Demand::initialization);
        return outcome();
    };
    EXPECT_EQ(readTooEarly(results(), start), "");
    // Shows that values were really replaced; otherwise the equality above would prove nothing.
    EXPECT_GT(others, 50'000);
}

TEST_F(ReadingOrder, OfSteps) {
    model.IUSER.hasStepped = 1;    // searches start from the last accepted step
    ASSERT_EQ(model.evaluateAnew(Demand::auxiliaries), 0);
    const Outcome before = outcome();
    std::vector<Result> computed = results();
    const auto step = [&](Results part, double (*change)(double)) {
        // Puts the whole model back, so a trial does not depend on the one before. The pointers in
        // Result point into these vectors, whose storage has to stay in place.
        std::tie(model.X, model.F, model.Y, model.W) = before;
        for (const Result& r : part) *r.value = change(r.before);
        model.evaluateAnew(Demand::auxiliaries);
        return outcome();
    };

    // A value that is still nudged after the step was not computed by it. It is dropped, since
    // changing it may rightly change the outcome.
    step(computed, nudged);
    std::erase_if(computed,
                  [](const Result& r) { return isSame(*r.value, nudged(r.before)); });    // by the start
    EXPECT_GT(computed.size(), 25'000u);
    // Turns 0 into 1 and other numbers into 0, a far bigger change than a nudge.
    const auto other = [](double value) { return double(!value); };
    EXPECT_EQ(readTooEarly(computed, [&](Results part) { return step(part, other); }), "");
}
