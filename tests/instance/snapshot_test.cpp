/*
 * Takes snapshots of a run in memory and puts them back. Most tests follow one pattern: reach a
 * time, take the state, go on, return to the snapshot, repeat the way and compare the two ends bit
 * for bit. Others check that the visitor behind the snapshots meets each field once, that slots
 * keep their memory, and that an instance refuses a snapshot of another model or of a different
 * start. A small model with an external object serves for the last of these.
 */
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "functions/external_objects.h"
#include "instance/hosted_model.h"
#include "instance/snapshot.h"
#include "instance/stopping_run.h"
#include "models/models.h"
#include "models/record_flags.h"
#include "trajectory/trajectory.h"
#include <cmath>
#include <set>

// A list of fields that is not complete must not compile.
namespace {
// The array must count as one field, although an initializer without inner braces could fill its
// three elements singly.
struct Counts {
    int steps = 0;
    std::array<double, 3> errors{};
    std::vector<std::string> names;
};
struct MoreCounts : Counts {
    int events = 0;
};
}    // namespace
static_assert(hasFields<Counts, 3> && !hasFields<Counts, 2> && !hasFields<Counts, 4>);
// The base counts as one field, so there are two here and not four.
static_assert(hasFields<MoreCounts, 2> && !hasFields<MoreCounts, 1>);

// Their number can be right while one is named twice and another not at all.
namespace {
// Notes address and size of what it is shown, and counts in twice how often a pair comes again.
struct Places {
    std::set<std::pair<const void*, size_t>> places;
    int twice = 0;
    void operator()(auto&... fields) { (visit(fields), ...); }
    // Numbers and enums are noted as they are. A container that can be resized is noted itself, so
    // that an empty one counts too, and then its elements are visited. What has size_bytes() but
    // no resize(), such as a std::span, is passed over, since it only views memory. Anything else
    // goes to visitParts, which brings its parts back to this visitor.
    void visit(auto& field) {
        if constexpr (std::is_arithmetic_v<std::remove_cvref_t<decltype(field)>> ||
                      std::is_enum_v<std::remove_cvref_t<decltype(field)>>) {
            twice += !places.insert({&field, sizeof field}).second;
        } else if constexpr (requires { field.resize(1); }) {
            twice += !places.insert({&field, sizeof field}).second;
            for (auto& element : field) visit(element);
        } else if constexpr (!requires { field.size_bytes(); }) {
            visitParts(field, *this);
        }
    }
};
}    // namespace
TEST(Snapshots, copyEachFieldOnce) {
    StoppingRun run(inputsModel, 8);
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    Places places;
    visitFields(run.instance, places);
    // Without this a visitor that reached hardly any field would also find none twice.
    EXPECT_GT(places.places.size(), 300u);
    EXPECT_EQ(places.twice, 0);
}

TEST(Snapshots, letARunGoOnAsItDidBefore) {
    // The bounce at sqrt(2 / 9.81) = 0.4515 lies between the snapshot at 0.4 and the end at 0.9,
    // so the restored run has to find it again. Until then the ball falls freely: 1 - 9.81 * 0.4 *
    // 0.4 / 2 = 0.2152. With fixed steps x is only roughly right, hence the tolerance of 0.5, but
    // the repeated way must still match to the bit.
    const struct {
        const char* name;
        const ModelDescription& model;
        std::vector<int> algorithms;
        double saved, xSaved, x, tolerance;    // the first state at the snapshot and at 0.9
    } cases[] = {                              // One bounce, at sqrt(2 / g).
                 {"ball", ballModel, {4, 8, 9}, 0.4, 1 - 9.81 * 0.08, 0.6026543, 1e-5},
                 {"ball with fixed steps", ballModel, {11, 14}, 0.4, 1 - 9.81 * 0.08, 0.6026543, 0.5},
                 {"echo", echoModel, {4, 8}, 0.6, 0.445, 0.2755, 1e-4},
                 {"inputs", inputsModel, {1, 2, 3, 4, 5, 6, 7, 8, 10, 15}, 0.4, 0, 1 - std::exp(-0.8), 1e-5}};
    for (const auto& c : cases) {
        for (const int algorithm : c.algorithms) {
            SCOPED_TRACE(c.name + std::to_string(algorithm));
            StoppingRun run(c.model, algorithm);
            if (&c.model == &inputsModel) blockVectors().DP[0] = 0.5;    // tOn
            ASSERT_TRUE(run.prepare());
            ASSERT_TRUE(run.reach(c.saved)) << run.messages;
            const FmuStateSlot saved = run.state();
            EXPECT_NEAR(run.run.row.X()[0], c.xSaved, c.tolerance);
            ASSERT_TRUE(run.reach(0.9));
            const FmuStateSlot first = run.state();
            EXPECT_NEAR(run.run.row.X()[0], c.x, c.tolerance);

            EXPECT_EQ(setFMUState(&run.instance, saved.get()), 0);
            // Taking a snapshot right after setting one must give the same bits. This also shows
            // that the run really went back before it is sent to 0.9 again.
            EXPECT_TRUE(sameBits(run.state(), saved));
            ASSERT_TRUE(run.reach(0.9));
            EXPECT_TRUE(sameBits(run.state(), first));
        }
    }
}

// Before the first step an integrator has no history, and delays have none before the start.
TEST(Snapshots, leadBackToTheSetUp) {
    StoppingRun run(echoModel, 8);
    const FmuStateSlot setUp = run.state();
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.5));
    const FmuStateSlot first = run.state();
    // Leads back to before prepare(), so the run must be prepared a second time, and the past that
    // the delay had gathered up to 0.5 must be gone.
    EXPECT_EQ(setFMUState(&run.instance, setUp.get()), 0);
    EXPECT_TRUE(modelInstance().delays[0].times.empty());
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.5));
    EXPECT_TRUE(sameBits(run.state(), first));
}

TEST(Snapshots, useTheirSlotAgain) {
    StoppingRun run(echoModel, 4);
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    FmuStateSlot slot = run.state();
    // A second snapshot of the same size must be written over the first without a new allocation,
    // so the address of the reals has to stay.
    const double* const place = slot->state.reals.data();
    ASSERT_TRUE(run.reach(0.4));
    EXPECT_EQ(getFMUState(&run.instance, slot), 0);
    EXPECT_EQ(slot->state.reals.data(), place);
    EXPECT_TRUE(sameBits(slot, run.state()));

    // Gives back the memory of the state but leaves the snapshot object in the slot, which can
    // then be filled again. An empty slot to free and a null snapshot to set are both accepted
    // with 0.
    EXPECT_EQ(freeFMUstate(&run.instance, slot), 0);
    ASSERT_TRUE(slot);
    EXPECT_EQ(slot->state.reals.capacity(), 0);
    EXPECT_EQ(getFMUState(&run.instance, slot), 0);
    EXPECT_TRUE(sameBits(slot, run.state()));
    FmuStateSlot empty;
    EXPECT_EQ(freeFMUstate(&run.instance, empty), 0);
    EXPECT_EQ(setFMUState(&run.instance, nullptr), 0);
}

TEST(Snapshots, belongToOneModel) {
    // The runs are temporaries that end with their initializers, so these snapshots outlive the
    // instances they were taken from.
    FmuStateSlot ofBall = StoppingRun(ballModel, 4).state(), ofStiff = StoppingRun(stiffModel, 4).state();
    StoppingRun run(pendulumModel(), 4);
    ASSERT_TRUE(run.prepare());
    ASSERT_TRUE(run.reach(0.2));
    const FmuStateSlot before = run.state();
    for (const FmuStateSlot* other : {&ofBall, &ofStiff}) {
        // A refused snapshot gives 2 and leaves the run as it was, while a call without an
        // instance gives 99 further down.
        EXPECT_EQ(setFMUState(&run.instance, other->get()), 2);
        EXPECT_TRUE(run.says("setFMUState: Dimension missmatch beween fmuStates")) << run.messages;
        // Empties the messages, so that the second snapshot has to produce its own.
        run.takeMessages();
        EXPECT_TRUE(sameBits(run.state(), before));
    }
    FmuStateSlot slot;
    EXPECT_EQ(getFMUState(nullptr, slot), 99);
    EXPECT_TRUE(run.says("getFMUState Fatal error, should not happen")) << run.messages;
}

// x' is in an object that the model makes of a parameter when it starts.
static const ModelVariableRecord rateVariables[] = {{Flags::parameter, "rate", "", 1, 0, 0, 0, 0},
                                                    {Flags::state, "x", "", 0, 0, 0, 0, 0},
                                                    {Flags::derivative, "der(x)", "", 0, 0, 0, 0, 0}};
static const ModelDescription rateModel{
    .variables = []() -> std::span<const ModelVariableRecord> { return rateVariables; },
    .equations =
        [](ModelCallArguments& call) {
            sections(call, [&] {
                const auto destroy = [](void* rate) { delete static_cast<double*>(rate); };
                // The object takes its value from the parameter once, in the initial pass. The
                // derivative reads the object and not DP[0], so a snapshot of x suits only an
                // instance whose object was made with the same rate.
                if (openInitialPass(call))
                    constructObject(0, true, destroy, [&] { return new double(call.DP[0]); });
                if (openLevel(call, 2)) call.F[0] = *objectIn<double>(0);
                modelPreUpdate(call, SectionEnd::simulation);
            });
        }};

TEST(Snapshots, goToInstancesThatHaveStartedAlike) {
    HostedModel first(rateModel), other(rateModel), alike(rateModel, 4, 0, "alike.mat");
    first.set("rate", 2);
    other.set("rate", 3);
    alike.set("rate", 2);
    FmuStateSlot setUp, saved, later;
    ASSERT_EQ(getFMUState(first.instance, setUp), 0);
    first.stepTo(0.5);
    ASSERT_EQ(getFMUState(first.instance, saved), 0);

    ASSERT_EQ(simApiInitialize(other.instance), 1);
    // Both are refused for different reasons: other has started, but with rate 3, and alike has
    // rate 2 but has not started yet. Neither may have moved from time 0.
    for (HostedModel* model : {&other, &alike}) {
        EXPECT_EQ(setFMUState(model->instance, saved.get()), 2);
        EXPECT_NE(model->messages.find("must have started with the parameters of the snapshot"),
                  std::string::npos);
        EXPECT_EQ(simApiTime(model->instance), 0);
    }
    // Once alike has started with the same rate it takes the snapshot of first. From x = 1 at 0.5
    // it goes on at rate 2 and reaches 2 at time 1.
    alike.stepTo(0.1);
    EXPECT_EQ(setFMUState(alike.instance, saved.get()), 0);
    alike.stepTo(1);
    EXPECT_NEAR(alike.get("x"), 2, 1e-6);

    // Its results go on, though the other instance had no file.
    simApiFree(std::exchange(alike.instance, nullptr), 1);
    const std::unique_ptr<Atrajectory> result = atrajRead("alike.mat", MatrixType::doubleMatrix);
    ASSERT_TRUE(result);
    EXPECT_EQ(atrajRowCount(*result), 2 + 6);    // the last one twice

    // Back to the set-up and forth
    ASSERT_EQ(getFMUState(first.instance, later), 0);
    // The set-up was taken before the start, yet first accepts the later snapshot from there,
    // unlike alike before its start, because first has already started once with rate 2.
    EXPECT_EQ(setFMUState(first.instance, setUp.get()), 0);
    EXPECT_EQ(setFMUState(first.instance, later.get()), 0);
    first.stepTo(1);
    EXPECT_NEAR(first.get("x"), 2, 1e-6);
}
