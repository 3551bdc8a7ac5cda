/*
 * Runs small models whose variables are members of components, and checks that these meet the
 * vectors of the run that calls them and that mistakes in a model are refused with the full name
 * of what is wrong. A model builds its declarations first, then its components, then the vectors
 * over them. Its equations run inside the vectors' run function, in sections that open level by
 * level. They reach their model through a global pointer, which a test has to set before it
 * evaluates.
 */
#include "dsblock5/delay.h"
#include "dsmodel/component_vectors.h"
#include "dsmodel/homotopy.h"
#include "dsmodel/model_with_vectors.h"
#include "dsmodel/pre_values.h"
#include "dsmodel/relations.h"
#include "dsmodel/section_end.h"
#include "dsmodel/sections.h"
#include "instance/sim_instance.h"
#include <gtest/gtest.h>

namespace {

// A tank that warns as long as it is nearly full, and counts the warnings.
struct Tank : Component {
    using Component::Component;
    Real threshold{"threshold", "Level of the warning [m]", parameter(0.5)};
    RealWithDer level{"level", "Level [m]", state(0)};
    Real inflow{"inflow", "Flow into the tank [m/s]", Given(Kind::input)};
    // Change::state lets pre ask for the value from before the event. The counter below is
    // declared without it, and pre refuses it.
    Boolean warning{"warning", "=true while nearly full", discrete(Change::state)};
    Integer warnings{"warnings", "Warnings so far", discrete()};
    Kept highest;
    Boolean isHigh{"isHigh", "=true above the threshold", discrete()};
    const OwnRelation nearlyFull = 1;
    const OwnClause overflows;
    // Chooses where a plain comparison takes the place of the relation: nowhere, in isHigh, or in
    // the condition of the when-clause.
    enum { nowhere, inVariable, inClause } comparesPlainly = nowhere;

    void fill() {
        level.der = inflow;
        warning = greater(nearlyFull, level, threshold);
        // Counts only the rise of the warning. At levels 0.6, 0.7, 0.4 and 0.6 with a threshold of
        // 0.5 the count goes 1, 1, 1, 2.
        if (warning && !pre(warning)) warnings = warnings + 1;
        highest = std::max<double>(highest, level);
        isHigh = comparesPlainly == inVariable ? level > threshold : warning;
        whenFires(overflows, comparesPlainly == inClause ? level > threshold : warning);
    }
};

struct Model {
    // Members are built from top to bottom, so this order counts: the vectors take the
    // declarations once the tank exists, and the records are read from the finished vectors.
    Declarations declarations;
    Tank tank{"tank"};
    ComponentVectors vectors{declarations};
    std::vector<ModelVariableRecord> records = vectors.records();
};
// The functions of the description capture nothing and find their model here. The fixture's
// constructor sets it; a model that a test makes later does not change it.
Model* model = nullptr;

const ModelDescription description{
    .variables = [] { return std::span<const ModelVariableRecord>(model->records); },
    .equations =
        [](ModelCallArguments& call) {
            model->vectors.run(call, [&] {
                sections(call, [&] {
                    if (openLevel(call, 2)) model->tank.fill();
                    modelPreUpdate(call, SectionEnd::simulation);
                });
            });
        },
    .relations = 1,
    .whenClauses = 1};

class Components : public testing::Test {
protected:
    Components() { model = &components; }
    Model components;
    Tank& tank = components.tank;
};

TEST_F(Components, FindTheirValuesInTheVectorsOfEveryCall) {
    ModelWithVectors run(description);
    ASSERT_EQ(run.evaluate(Demand::initialization), 0);
    run.X = {0.2};
    run.U = {3};
    EXPECT_EQ(run.evaluateAnew(Demand::derivatives), 0);
    EXPECT_EQ(run.F[0], 3);

    // Other vectors of the block, as after another set-up.
    ModelWithVectors other(description);
    // The same tank now serves a second run. Its rate has to go into the vectors of that run,
    // while the first run keeps its 3.
    other.U = {4};
    EXPECT_EQ(other.evaluate(Demand::initialization), 0);
    EXPECT_EQ(other.F[0], 4);
    EXPECT_EQ(run.F[0], 3);
}

TEST_F(Components, HaveRelationsWithFullNamesAndValuesFromBeforeAnEvent) {
    std::vector<std::string> messages;
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        messages.push_back(text);
        return 0;
    };
    ModelWithVectors run(description);
    run.settings.trace = Trace::events;
    ASSERT_EQ(run.evaluate(Demand::initialization), 0);
    // Drops what the initialization wrote, so that the first message left belongs to the first
    // event.
    messages.clear();

    const struct {
        double level;
        bool warning;
        int warnings;
    } events[] = {{0.6, true, 1}, {0.7, true, 1}, {0.4, false, 1}, {0.6, true, 2}};
    for (const auto& e : events) {
        run.X[0] = e.level;
        run.evaluateAnew(Demand::event);
        EXPECT_EQ(tank.warning, e.warning) << e.level;
        EXPECT_EQ(tank.warnings, e.warnings) << e.level;
    }
    EXPECT_EQ(messages[0],
              "Expression tank.level > tank.threshold became true ( (tank.level)-(tank.threshold) = 0.1 )");
    // The callback refers to the local list of messages, so it has to go before the list does.
    simInstance().log.messageCallback = {};
}

// Instances of several models take turns.
TEST_F(Components, KeepTheirNamesWhenAnotherModelIsMade) {
    // A second tank with the same names is declared after the fixture's. The messages of the first
    // one must still carry its full names.
    const Model later;
    ModelWithVectors run(description);
    std::vector<std::string> messages;
    simInstance().log.messageCallback = [&](int, const std::string& text) {
        messages.push_back(text);
        return 0;
    };
    run.settings.trace = Trace::events;
    ASSERT_EQ(run.evaluate(Demand::initialization), 0);
    messages.clear();
    run.X[0] = 0.6;
    run.evaluateAnew(Demand::event);
    simInstance().log.messageCallback = {};
    ASSERT_FALSE(messages.empty());
    EXPECT_TRUE(messages[0].starts_with("Expression tank.level > tank.threshold")) << messages[0];
}

TEST_F(Components, AskOnlyForWhatIsRemembered) {
    ModelWithVectors run(description);
    ModelCallArguments call = run.arguments(Demand::derivatives, 0);
    call.model = &run.model;
    // Makes the call the current one without running the equations, so that the questions below
    // are asked inside a call.
    const RunningCall running(call);
    EXPECT_THROW(pre(tank.warnings), std::logic_error);
    EXPECT_THROW(solutionIndex(tank.level), std::logic_error);
    // The level is the only state of the model, hence index 0. The counter is no state and has no
    // index to give.
    EXPECT_EQ(components.vectors.stateIndex(tank.level), 0);
    EXPECT_THROW(components.vectors.stateIndex(tank.warnings), std::logic_error);
}

TEST_F(Components, WorkWithoutACall) {
    tank.level = 0.6;
    tank.fill();
    EXPECT_TRUE(tank.warning);
    // Outside a call pre gives the value as it now stands. The warning has just become true, so
    // pre is true as well, no rise is seen and the count stays 0.
    EXPECT_EQ(tank.warnings, 0);
}

// A door whose makers forget something.
struct Door : Component {
    using Component::Component;
    // Declared without a start value, so the equations or an assignment before the records are
    // taken must supply one.
    RealWithDer angle{"angle", "Angle [rad]", state()};
    Real torque{"torque", "Torque of the spring [N.m]"};
    Integer notches{"notches", "Notches passed"};
    Boolean isAjar{"isAjar", "=true if neither open nor closed"};
    const OwnRelation isOpen = 1;
    const OwnDelay echo;
};
// What a run of the door leaves out or puts in the wrong place. With nothing forgotten the same
// equations must pass, which shows that a refusal comes from the one change.
enum class Forgotten {
    nothing,
    start,
    rate,
    variable,
    integer,
    integerTooEarly,
    booleanTooEarly,
    relationInShow,
    delayInShow,
    startUntilTooLate
};

struct DoorModel {
    Declarations declarations;
    Door door{"door"};
    ComponentVectors vectors{declarations};
    Forgotten forgotten = Forgotten::nothing;
};
DoorModel* doorModel = nullptr;
// The description is made for a function, not for an object, so this returns whichever door the
// test has set last.
DoorModel& theDoor() { return *doorModel; }

void equationsOfDoor(ModelCallArguments& call) {
    Door& door = theDoor().door;
    const auto forgets = [](Forgotten what) { return theDoor().forgotten == what; };
    theDoor().vectors.run(call, [&] {
        sections(call, [&] {
            if (openStartValues(call) && !forgets(Forgotten::start)) door.angle = 0.5;
            if (openInitialEquations(call)) {
                modelHomotopy(1, 0, call.instance);    // it would try again after a model error
                // A false result ends the pass here, before the levels below are opened.
                if (!endOfInitialization(call)) return;
            }
            if (openLevel(call, 1)) {
                // This read and the next stand before the equations of notches and isAjar, so they
                // meet variables that nothing has computed yet in this call.
                if (forgets(Forgotten::integerTooEarly)) door.torque = int(door.notches);
                if (forgets(Forgotten::booleanTooEarly)) door.torque = door.isAjar ? 1 : 0;
                if (!forgets(Forgotten::integer)) door.notches = int(10 * door.angle);
                door.isAjar = door.angle > 0;
                if (!forgets(Forgotten::variable)) door.torque = -2 * door.angle;
            }
            // The rate is taken from the torque. If the torque is forgotten, the report therefore
            // names both door.der(angle) and door.torque; if only this line is left out, it names
            // the rate alone.
            if (openLevel(call, 2) && !forgets(Forgotten::rate)) door.angle.der = door.torque;
            // Steps leave out what is only shown. A relation or a delay in here would miss those
            // steps, which is why both are refused.
            if (openLevel(call, 3))
                showOnly(call, [&] {
                    if (forgets(Forgotten::relationInShow)) greater(door.isOpen, door.angle, 0);
                    if (forgets(Forgotten::delayInShow))
                        delayContinuous(call.instance.delays, door.echo, 1, 1, call.time, door.angle,
                                        "angle");
                });
            modelPreUpdate(call, SectionEnd::simulation);
        });
    });
}

TEST(ForgottenDeclarations, AreRefusedByNameAtTheStart) {
    const std::string orTooLate = ", or only from what is computed later";
    const std::pair<Forgotten, std::string> cases[] = {
        {Forgotten::nothing, ""},
        {Forgotten::start, "Nothing says where door.angle starts"},
        {Forgotten::rate, "Nothing computes door.der(angle)" + orTooLate},
        {Forgotten::variable, "Nothing computes door.der(angle), door.torque" + orTooLate},
        {Forgotten::integer, "Nothing computes door.notches" + orTooLate},
        {Forgotten::integerTooEarly, "door.notches is read before an equation computes it"},
        {Forgotten::booleanTooEarly, "door.isAjar is read before an equation computes it"},
        {Forgotten::relationInShow,
         "Relation 1 of door stands where only results are shown, which steps leave out"},
        {Forgotten::delayInShow,
         "Delay 0 of door stands where only results are shown, which steps leave out"},
        {Forgotten::startUntilTooLate, "door.angle gets a start value after the runtime has taken it"}};
    for (const auto& [forgotten, report] : cases) {
        SCOPED_TRACE(report);
        DoorModel door;
        doorModel = &door;
        door.forgotten = forgotten;
        ModelDescription description = describe<theDoor>(equationsOfDoor, {});
        // Static because the function that hands out the records captures nothing. They are read
        // anew for each door, since every case builds its own.
        static std::vector<ModelVariableRecord> records;
        records = door.vectors.records();
        // The records above have already taken the start values, so this one comes too late. The
        // last test assigns before it asks for the records, and there the value counts.
        if (forgotten == Forgotten::startUntilTooLate) door.door.angle = 0.7;
        description.variables = [] { return std::span<const ModelVariableRecord>(records); };
        std::string log;
        simInstance().log.messageCallback = [&](int, const std::string& text) {
            log += text;
            return 0;
        };
        ModelWithVectors run(description);
        std::string refusal;
        try {
            EXPECT_EQ(run.evaluate(Demand::initialization), 0);
        } catch (const std::logic_error& error) {
            refusal = error.what();
        }
        simInstance().log.messageCallback = {};
        EXPECT_EQ(refusal, report);
        // A refusal must not pass for a model error. If it did, the homotopy in the initial
        // equations would begin another try and write about it.
        EXPECT_EQ(log, "");
    }
}

TEST_F(Components, KeepNothingFromAnotherRun) {
    ModelWithVectors run(description);
    // The levels fall from run to run, so a maximum left over would show: after 0.8 the second run
    // would find max(0.8, 0.4) = 0.8 where 0.4 is expected. The last row also sets knownValues,
    // and the maximum still begins anew.
    for (const auto& [level, goesOn] : {std::pair{0.8, 0}, {0.4, 0}, {0.2, 1}}) {
        run.X[0] = level;
        run.IUSER.knownValues = goesOn;
        ASSERT_EQ(run.evaluate(Demand::initialization), 0);
        EXPECT_EQ(tank.highest, level);
    }
}

// No event comes when a plain comparison changes.
TEST_F(Components, NeedRelationsForWhatChangesAtEvents) {
    // Evaluates the derivatives at a new level, with no event, and returns the text of the refusal
    // or nothing.
    const auto refusal = [&](ModelWithVectors& run, double level) -> std::string {
        run.X[0] = level;
        try {
            EXPECT_EQ(run.evaluateAnew(Demand::derivatives), 0);
        } catch (const std::logic_error& error) {
            return error.what();
        }
        return "";
    };
    const std::pair<decltype(tank.comparesPlainly), std::string> cases[] = {
        {Tank::nowhere, ""},
        {Tank::inVariable, "tank.isHigh changes between events: its condition is no relation"},
        {Tank::inClause, "When-clause 0 of tank fires between events: its condition is no relation"}};
    for (const auto& [place, report] : cases) {
        tank.comparesPlainly = place;
        ModelWithVectors run(description);
        ASSERT_EQ(run.evaluate(Demand::initialization), 0);
        EXPECT_EQ(refusal(run, 0.4), "");
        // The initialization and the 0.4 before left the conditions false. At 0.6 a plain
        // comparison turns true at once, whereas the relation waits for an event, so only the
        // plain ones are reported.
        EXPECT_EQ(refusal(run, 0.6), report);
        run.evaluateAnew(Demand::event);
        // The event has brought the conditions up to date at 0.6. The same level changes nothing
        // any more, and even a plain comparison passes.
        EXPECT_EQ(refusal(run, 0.6), "");
    }
}

struct Wheel : Component {
    using Component::Component;
    Real radius{"radius", "Radius [m]", parameter(0.3)};
};
// Both wheels carry the same name, so their radii would both be called wheel.radius.
struct Twins {
    Declarations declarations;
    Wheel left{"wheel"}, right{"wheel"};
    ComponentVectors vectors{declarations};
};
Twins& twins() {
    static Twins twins;
    return twins;
}
TEST(Descriptions, RefuseTwoVariablesOfOneName) {
    std::string refusal;
    try {
        // The equations are borrowed from the tank only to complete the description; the test asks
        // for nothing but the variables.
        describe<twins>(description.equations, {}).variables();
    } catch (const std::logic_error& error) {
        refusal = error.what();
    }
    EXPECT_EQ(refusal, "Two variables have the name wheel.radius");
}

TEST(StartValues, CountUntilTheRuntimeTakesThem) {
    Declarations declarations;
    Door door{"door"};
    ComponentVectors vectors{declarations};
    // Assigned outside a call and before the records are read, this becomes the start value that
    // the declaration left open.
    door.angle = 0.7;
    EXPECT_EQ(vectors.records()[0].start, 0.7);
}

}    // namespace
