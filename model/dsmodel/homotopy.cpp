/*
 * Leads a failed initialization from simplified equations to the actual ones by raising
 * homotopyLambda from 0 to 1. modelHomotopy mixes both sides by that number, while
 * continueHomotopy reads the status of each try and starts, advances, retreats or gives up. Values
 * are saved after a success and restored after a failure, so each try begins at a point that was
 * solved.
 */
#include "dsmodel/homotopy.h"
#include "dsmodel/model_error.h"
#include "dsmodel/section_end.h"
#include "messages/log.h"

double modelHomotopy(double actual, double simplified, ModelInstance& m) {
    // Tells continueHomotopy that the model has simplified equations at all; without this mark a
    // failure is final.
    m.homotopyUsed = 1;
    return (1 - m.homotopyLambda) * simplified + m.homotopyLambda * actual;
}

static bool isModelError(int status) { return status >= 1 && status <= 4; }

static void start(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    // Allows one start for each initCount, so a failed homotopy does not begin again for the same
    // initialization.
    m.homotopyTriedAt = m.initCount;
    m.homotopyActive = 1;
    if (!(call.IUSER->trace & Trace::quiet))
        modelMessage("Trying to solve non-linear system using global homotopy-method.");
}

static void stepForward(ModelInstance& m) {
    // The step doubles only after more than six steps beyond the point of the last retreat. After
    // one to 0.1 with a step of 0.01, lambda has to pass 0.16.
    if (m.homotopyStep < 0.08 && m.homotopyLambda > m.homotopyAccepted + 6 * m.homotopyStep)
        m.homotopyStep *= 2;
    m.homotopyLambda += m.homotopyStep;
    // Lands on the actual equations exactly, whether the sum overshoots or rounding leaves it just
    // short.
    if (m.homotopyLambda > 0.999999999) m.homotopyLambda = 1;
}

static void stepBack(ModelInstance& m) {
    // A failure at 0.30 with a step of 0.04 goes back to 0.26 and tries 0.28 next.
    m.homotopyLambda -= m.homotopyStep;
    m.homotopyAccepted = m.homotopyLambda;
    m.homotopyStep *= 0.5;
    m.homotopyLambda += m.homotopyStep;
    modelMessage("Error: reducing step size for homotopy.");
}

static void giveUp(const ModelInstance& m) {
    if (m.homotopyLambda <= 0)
        modelMessage("Error: could not solve simplified initialization for homotopy method.");
    else if (m.homotopyAccepted > 0)
        modelMessage("Error: adaptive homotopy method got stuck after starting. Can set scripting flag "
                     "Advanced.DebugHomotopy=true; simulate again, and open continuation.csv to investigate");
    else
        modelMessage("Error: adaptive homotopy method could not start using actual - check that actual and "
                     "simplified arguments are similar.");
}

bool continueHomotopy(ModelCallArguments& call) {
    ModelInstance& m = call.instance;
    const int status = call.statusWord;
    if (status == 0 || status == Status::terminate || status == Status::terminatePending) return false;

    if (!m.homotopyActive) {
        if (!isModelError(status) || !m.homotopyUsed || m.homotopyTriedAt == m.initCount) return false;
        start(call);
        m.homotopyLambda = 0;
        acceptHomotopyValues(call);
    } else if (status == Status::startHomotopy && m.homotopyLambda != 0) {
        m.homotopyLambda = 0;
        acceptHomotopyValues(call);
    } else if (status == Status::homotopyStep) {
        acceptHomotopyValues(call);
        stepForward(m);
    } else if (m.homotopyLambda > 0 && m.homotopyStep > 1e-4) {
        stepBack(m);
        restoreHomotopyValues(call);
    } else {
        giveUp(m);
        return false;
    }
    return true;
}
