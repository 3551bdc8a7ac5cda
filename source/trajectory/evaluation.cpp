/*
 * Evaluates chosen signals of a trajectory at a time, stretch by stretch between the jumps of its
 * data. atrajEvalInit sets up the signals, with one state for each data matrix they use, and finds
 * the stretches at the begin time. The evaluation moves each state to the interval of the time but
 * keeps it in its stretch, so beyond a jump a signal is held or extended. atrajEventDone moves on
 * to the next stretches, and the caller has to call it when the pending event is reached.
 */
#include "matrixfile/get.h"
#include "messages/text_format.h"
#include "trajectory/interpolation.h"
#include "trajectory/trajectory.h"
#include <algorithm>
#include <cstdlib>

// Stretches between two jumps

// Values up to here are equal to the given one.
template <class T> static T upTo(T value) {
    // With a tolerance of 0.01, 100 gives 101 and -100 gives -99: the result is above the value
    // for either sign. Around zero a relative step would vanish, hence the fixed one.
    const T tolerance = abscissaTolerance<T>;
    if (value > tolerance) return value * (1 + tolerance);
    if (value < -tolerance) return value * (1 - tolerance);
    return 2 * tolerance;
}

// Sets lo and hi to the first and last point of the stretch that holds the time. For the abscissa
// 0, 1, 1, 2 the time 0.5 gives 0..1 with a jump at 1; the time 1 already gives 2..3, behind the
// jump. Needs at least one row.
template <class T>
static void findStretch(const std::vector<T>& abscissa, int nrow, double time, AtrajMatrixState& s) {
    const T* a = abscissa.data();
    const auto jumpEndsAt = [&](int i) { return i > 0 && i < nrow && a[i] <= upTo(a[i - 1]); };

    // The last point up to the time; behind a jump, if one is there.
    int i = std::max(0, int(std::upper_bound(a, a + nrow, upTo(T(time))) - a) - 1);
    // More than two points may share a time; the last of them begins the new stretch.
    if (jumpEndsAt(i))
        while (jumpEndsAt(i + 1)) i++;

    s.lo = s.hi = s.cur = i;
    while (s.lo > 0 && !jumpEndsAt(s.lo)) s.lo--;
    while (s.hi + 1 < nrow && !jumpEndsAt(s.hi + 1)) s.hi++;
    // Rows behind hi mean that a jump follows; otherwise eventTime is the end of the data.
    s.found = s.hi + 1 < nrow;
    s.eventTime = a[s.hi];
}

static void findStretches(Atrajectory& traj, double time) {
    AtrajEval& eval = *traj.eval;
    for (AtrajMatrixState& s : eval.states) {
        const AmatMatrix& matrix = traj.data[s.matrix];
        if (const auto* values = std::get_if<std::vector<float>>(&matrix.data))
            findStretch(*values, matrix.nrow, time, s);
        else
            findStretch(std::get<std::vector<double>>(matrix.data), matrix.nrow, time, s);
    }

    // The first jump, else the end of all data.
    eval.eventPending =
        std::any_of(eval.states.begin(), eval.states.end(), [](const auto& s) { return s.found; });
    const AtrajMatrixState* next = nullptr;
    // Two matrices without jumps that end at 5 and 8 give 8; if one of them jumps at 3, the event
    // is 3 and the other one is passed over.
    for (const AtrajMatrixState& s : eval.states) {
        if (eval.eventPending && !s.found) continue;
        if (!next || (eval.eventPending ? s.eventTime < next->eventTime : s.eventTime > next->eventTime))
            next = &s;
    }
    eval.nextEvent = next ? next->eventTime : 0;
}

double atrajNextEvent(const Atrajectory& traj, int& pending) {
    // Without an evaluation, pending is left as it was.
    if (!traj.eval) return 0;
    pending = traj.eval->eventPending;
    return traj.eval->nextEvent;
}

void atrajEventDone(Atrajectory& traj) {
    // At the time of a jump findStretch takes the points behind it, so matrices that jump there
    // move on. If no event is pending, the final stretches stay.
    if (traj.eval && traj.eval->eventPending) findStretches(traj, traj.eval->nextEvent);
}

// Choice of signals

static int checkTypes(const Atrajectory& traj) {
    // Indexed by the value of MatrixType, so the order must agree with it.
    static const char* const typeNames[] = {"voidMatrix", "integerMatrix", "realMatrix", "doubleMatrix",
                                            "charMatrix"};
    const MatrixType type = traj.data[0].type();
    if (type != MatrixType::realMatrix && type != MatrixType::doubleMatrix)
        return amatFailed(
            2, clocSprintf("Trajectory data has not real or double precision type\n(data_%d.type = "
                           "\"%.400s\").\n",
                           1, typeNames[int(type)]));
    // evaluate reads all matrices as one type, which is taken from the first.
    for (const AmatMatrix& matrix : traj.data)
        if (matrix.type() != type)
            return amatFailed(2, "Trajectory has different precisions for its data matrices.\n");
    return 0;
}

// Fills a signal from its row of dataInfo.
static int chooseSignal(Atrajectory& traj, int row, AtrajSignal& signal) {
    AtrajEval& eval = *traj.eval;
    // The matrix is stored by columns: from info, a step of nrow leads to the next entry of the
    // same row.
    const int *info = std::get<std::vector<int>>(traj.dataInfo.data).data() + row, nrow = traj.dataInfo.nrow;
    const int nData = int(traj.data.size());
    const long column = info[nrow];    // the smallest int has no opposite
    const int matrix = row == 0 && info[0] == 0 ? nData - 1 : info[0] - 1;    // all have the abscissa
    if (matrix < 0 || matrix >= nData)
        return amatFailed(
            2, clocSprintf("Wrong argument traj->info of function atrajEvalInit\n(data matrix index (= %d) "
                           "is out of range 1..%d).\n",
                           matrix + 1, nData));
    const AmatMatrix& data = traj.data[matrix];
    // A negative column stands for the negated signal: -3 gives index 2 and sign -1.
    if (column == 0 || std::abs(column) > data.ncol)
        return amatFailed(
            2, clocSprintf("Wrong argument traj->info of function atrajEvalInit\n(column (= %ld) is out of "
                           "range 1..%d).\n",
                           std::abs(column), data.ncol));
    if (data.nrow < 1) return amatFailed(2, "Trajectory has no data.\n");

    // Signals of one matrix share a state, so their interval is searched once per evaluation.
    size_t state = 0;
    while (state < eval.states.size() && eval.states[state].matrix != matrix) state++;
    if (state == eval.states.size()) eval.states.push_back({.matrix = matrix});
    signal = {int(state),     row,           int(std::abs(column)) - 1, column < 0 ? -1 : 1,
              info[2 * nrow], info[3 * nrow]};
    return 0;
}

static void listUnknown(const std::string& name) {
    std::string& text = amatMessageBuffer();
    const std::string line = clocSprintf("   %s\n", name.c_str());
    // Keeps the message short: a name that would bring it to 1500 characters is left out.
    if (text.size() + line.size() < 1500) text += line;
}

static int chooseSignals(Atrajectory& traj, const std::vector<std::string>* names) {
    std::vector<int> rows(traj.name.nrow);
    for (size_t i = 0; i < rows.size(); i++) rows[i] = int(i);
    // A name that is not found has a negative row here.
    if (names) rows = *amatFindNames(traj.name, amatTextMatrix("", *names), false);

    int result = 0;
    traj.eval->signals.resize(rows.size());
    for (size_t k = 0; k < rows.size(); k++) {
        if (rows[k] >= 0) {
            if (chooseSignal(traj, rows[k], traj.eval->signals[k])) return 2;
            continue;
        }
        // Cleared at the first unknown name only, so that the list gathers all of them.
        if (result == 0) amatMessageBuffer().clear();
        listUnknown((*names)[k]);
        result = 1;
    }
    return result;
}

// Returns 0 if all is chosen, 1 if some names are unknown but the rest can be evaluated, and 2 on
// failure, which leaves no evaluation behind. Null names choose all signals, while an empty list
// is an error.
int atrajEvalInit(Atrajectory& traj, const std::vector<std::string>* names, double x0) {
    atrajEvalReset(traj);
    if (names && names->empty()) return amatFailed(2, clocSprintf("Argument nname=%d is wrong.\n", 0));
    if (traj.data.empty()) return amatFailed(2, "Trajectory has no data.\n");
    if (checkTypes(traj)) return 2;

    traj.eval.emplace();
    const int result = chooseSignals(traj, names);
    if (result == 2)
        atrajEvalReset(traj);
    else
        findStretches(traj, x0);
    return result;
}

void atrajEvalReset(Atrajectory& traj) { traj.eval.reset(); }

// Evaluation

// Goes to the interval of a time, mostly a step away.
template <class T> static void locate(const T* a, T time, AtrajMatrixState& s) {
    // The last point that begins an interval, or the single point of a stretch that has just one.
    const int last = std::max(s.lo, s.hi - 1);
    s.cur = std::clamp(s.cur, s.lo, last);
    // A time on a point belongs to the interval that ends there: from 0 in 0, 1, 2, 3, the time 2
    // stops at 1. Starting from the last place makes small steps cheap.
    if (a[s.cur] <= time)
        while (s.cur < last && a[s.cur + 1] < time) s.cur++;
    else
        while (s.cur > s.lo && a[s.cur] > time) s.cur--;
}

template <class T> static double signalValue(const T* a, const T* y, const AtrajMatrixState& s,
                                             const AtrajSignal& signal, T time) {
    const bool extends = signal.extrapolation == 1;
    if (s.lo == s.hi) return y[s.hi];
    // Behind these two tests the time lies inside the stretch, so cur + 1 is a valid point.
    if (time >= a[s.hi]) return extends ? linear(a, y, s.hi - 1, s.hi, time) : y[s.hi];
    if (time < a[s.lo]) return extends ? linear(a, y, s.lo, s.lo + 1, time) : y[s.lo];
    if (signal.interpolation == 0) return linear(a, y, s.cur, s.cur + 1, time);
    // The spline gets the points of the stretch alone, with cur counted from lo, so it does not
    // smooth over a jump.
    return convexSpline(a + s.lo, y + s.lo, s.hi - s.lo + 1, s.cur - s.lo, signal.interpolation, time);
}

template <class T, class Value> static int evaluate(Atrajectory& traj, double x, Value* values) {
    if (!traj.eval) return amatFailed(1, "Unexpected null-pointer");
    AtrajEval& eval = *traj.eval;
    // On failure all outputs become 0, even those already computed.
    const auto failed = [&](const std::string& text) {
        std::fill_n(values, eval.signals.size(), Value(0));
        return amatFailed(1, text);
    };
    if (!std::holds_alternative<std::vector<T>>(traj.data[0].data))
        return failed(
            clocSprintf("Signal \"%.400s\" has not type \"%s\".\n",
                        atrajSignalName(traj, eval.signals.empty() ? 0 : eval.signals[0].row).c_str(),
                        std::is_same_v<T, double> ? "doubleMatrix" : "realMatrix"));

    // Rounded to the type of the data, so that it compares equal to an abscissa of the same time.
    const T time = T(x);
    const auto column = [&](int matrix, int k) {
        return std::get<std::vector<T>>(traj.data[matrix].data).data() + size_t(k) * traj.data[matrix].nrow;
    };
    for (AtrajMatrixState& s : eval.states) locate(column(s.matrix, 0), time, s);

    for (size_t i = 0; i < eval.signals.size(); i++) {
        const AtrajSignal& signal = eval.signals[i];
        // Signals without a state are passed over, and their output keeps what the caller had
        // there.
        if (signal.state < 0) continue;
        if (signal.interpolation < 0 || signal.interpolation > 4)
            return failed(clocSprintf("Interpolation type = %d of signal \"%.400s\" is unknown.\n",
                                      signal.interpolation, atrajSignalName(traj, signal.row).c_str()));
        const AtrajMatrixState& s = eval.states[signal.state];
        values[i] = Value(T(signal.sign * signalValue(column(s.matrix, 0), column(s.matrix, signal.column), s,
                                                      signal, time)));
    }
    return 0;
}

int atrajEvalDouble(Atrajectory& traj, double x, double* values) {
    // The first matrix decides for all, as atrajEvalInit refuses mixed types.
    const bool single = !traj.data.empty() && traj.data[0].type() == MatrixType::realMatrix;
    return single ? atrajEvalRealAsDouble(traj, x, values) : evaluate<double>(traj, x, values);
}
int atrajEvalReal(Atrajectory& traj, double x, float* values) { return evaluate<float>(traj, x, values); }
int atrajEvalRealAsDouble(Atrajectory& traj, double x, double* values) {
    return evaluate<float>(traj, x, values);
}
