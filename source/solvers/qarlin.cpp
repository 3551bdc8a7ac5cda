/*
 * Solves a dense system A x = b, leaving x in b, also where A is singular or close to it. The
 * solving entries end in QARLIN, which gathers the arguments in a LinearSystem and has QARLINequil
 * factorise, solve and check. LU comes first unless the options skip it; otherwise QR with an
 * estimated rank gives a minimum norm solution, whose residual decides whether it is accepted. The
 * factors stay in work and iwork, described by mode: 0 there asks for new ones, and any other
 * value requires both arrays as the last call left them.
 */
#include "solvers/qarlin.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"
#include "model_call.h"
#include "solvers/dense_factors.h"
#include "solvers/lapack.h"
#include <algorithm>
#include <cfloat>
#include <cmath>

// LAPACK's own handler of wrong arguments ends the process.
extern "C" void xerbla_(const char*, const int*, std::size_t) {}

namespace {

// Bits that can be combined. They are read only while factorising, so they do nothing in a call
// that reuses factors.
enum Options { skipLU = 1, equilibrate = 2 };
// The contents of mode: the low two bits give the kind of factors, the higher bits the scaling
// they were made with. For example, 0x102 is QR of a matrix with scaled rows.
enum HeldFactors {
    noFactors,
    factorsLU,
    factorsQR,
    factorsMask = 3,
    scaledRows = 0x100,
    scaledColumns = 0x200
};
enum class Outcome { regular, minimumNorm, refused };

// A const reference to this protects the pointers, not their targets: b, work, iwork and mode are
// all written through it.
struct LinearSystem {
    int sysNr;
    const double* A;
    int lda, n;
    double *b, *work;
    int *iwork, &mode;
    const double* xStart;
    const char* const* names;
    const int* relax;
    const double* resScale;

    // work is cut into an n by n matrix and six vectors, so it needs n * n + 6 * n numbers, 27 for
    // n = 3; iwork needs 2 * n + 1. Each initialiser uses earlier fields, so their order matters.
    double* factors = work;
    double* reflections = factors + std::size_t(n) * n;
    double* rankReflections = reflections + n;
    double* residual = rankReflections + n;
    double* rightSide = residual + n;
    double* rowScale = rightSide + n;
    double* columnScale = rowScale + n;
    int* pivots = iwork;
    int* rank = iwork + n;
    int* undetermined = rank + 1;

    // About 2.2e-9, or 2.2e-5 with relax[0] set. Both factorisations use it, and it is the least
    // bound for a residual. A relax array needs at least three entries.
    double tolerance = (relax && relax[0] ? 1e11 : 1e7) * DBL_EPSILON;
    bool acceptAnything = relax && relax[2];

    OrthogonalFactors orthogonal() const { return {n, factors, n, pivots, reflections, rankReflections}; }
    // The kind is tested first because only the QR path stores a rank; after LU that place means
    // nothing.
    bool leavesVariablesOpen() const { return (mode & factorsMask) == factorsQR && *rank < n; }
};

}    // namespace

static const int one = 1;

// False for NaN too, as no comparison with it holds.
static bool isUsable(double value) { return std::abs(value) < DBL_MAX; }

static std::string shortName(const char* name) {
    const std::string text = name;
    return text.size() > 140 ? text.substr(0, 140) + "..." : text;
}

// This only informs. The solve goes on, and the checks of its result decide.
static void checkRightSide(const LinearSystem& s) {
    for (int i = 0; i < s.n; i++)
        if (!isUsable(s.b[i]))
            simConsoleWrite(clocSprintf("Rhs component %d of system %d is %e", i + 1, s.sysNr, s.b[i]));
}

namespace {
struct ScaleFactors {
    bool usable = false;    // not where a row or column is zero
    double smallestRow, smallestColumn, largestElement;
};
}    // namespace

static ScaleFactors findScaleFactors(const LinearSystem& s) {
    ScaleFactors scale;
    int info;
    dgeequ_(&s.n, &s.n, s.A, &s.lda, s.rowScale, s.columnScale, &scale.smallestRow, &scale.smallestColumn,
            &scale.largestElement, &info);
    // dgeequ sets info above 0 at a row or column of zeros, and the scale factors are then
    // incomplete.
    scale.usable = info == 0;
    return scale;
}

// Copies the matrix to its factors' place, with rows and columns scaled where that helps. Returns which.
static int copyMatrix(const LinearSystem& s, const ScaleFactors& scale) {
    const std::ptrdiff_t n = s.n, lda = s.lda;
    // A may have lda above n, while the copy is packed. A itself stays intact, since residuals and
    // repeated factorisations need it.
    for (int j = 0; j < n; j++) std::copy(s.A + j * lda, s.A + j * lda + n, s.factors + j * n);
    if (!scale.usable) return 0;
    char scaled;
    // dlaqge scales only where the factors differ enough to matter, and answers N, R, C or B for
    // both. The answer must reach mode, or solveWithFactors would treat b as unscaled.
    dlaqge_(&s.n, &s.n, s.factors, &s.n, s.rowScale, s.columnScale, &scale.smallestRow, &scale.smallestColumn,
            &scale.largestElement, &scaled, 1);
    const bool both = scaled == 'B';
    return (both || scaled == 'R' ? scaledRows : 0) | (both || scaled == 'C' ? scaledColumns : 0);
}

// Returns the rank that the precision of the numbers allows. A rank that is given is taken instead of the
// reliable one.
static int factorise(const LinearSystem& s, int options, int givenRank) {
    const ScaleFactors scale = options & equilibrate ? findScaleFactors(s) : ScaleFactors{};
    int scaled = copyMatrix(s, scale);

    // A row or column of zeros already proves the matrix singular, so LU is not tried. A given
    // rank also goes straight to QR.
    const bool zeroRowOrColumn = (options & equilibrate) && !scale.usable;
    if (!(options & skipLU) && !zeroRowOrColumn && givenRank == 0) {
        if (factorLU(s.n, s.factors, s.n, s.tolerance, s.pivots, s.reflections, s.undetermined)) {
            s.mode = scaled | factorsLU;
            return s.n;
        }
        // LU worked in the place of the copy, so QR needs a fresh one.
        scaled = copyMatrix(s, scale);
    }

    const OrthogonalFactors qr = s.orthogonal();
    factorQR(qr, s.rankReflections);
    // estimateRanks is lent residual and rightSide, so neither may hold anything of value while
    // this function runs.
    const Ranks ranks =
        givenRank ? Ranks{givenRank, givenRank} : estimateRanks(qr, s.tolerance, s.residual, s.rightSide);
    // The factors are cut to the careful rank; the larger possible one is returned so that
    // QARLINequil can try again with it.
    reduceToRank(qr, ranks.reliable);
    *s.rank = ranks.reliable;
    s.mode = scaled | factorsQR;
    return ranks.possible;
}

// Takes the caller's matrix and not the factors, so the residual also shows what the factorisation
// lost.
static void subtractProduct(const LinearSystem& s, const double* x, double* result) {
    const double minusOne = -1, plusOne = 1;
    dgemv_("N", &s.n, &s.n, &minusOne, s.A, &s.lda, x, &one, &plusOne, result, &one, 1);
}

static void solveWithFactors(const LinearSystem& s) {
    // The factors belong to the scaled matrix, so b is scaled by rows before the solve and the
    // result by columns after it. With a row scale of 0.5 a component 4 enters as 2.
    if (s.mode & scaledRows)
        for (int i = 0; i < s.n; i++) s.b[i] *= s.rowScale[i];
    if ((s.mode & factorsMask) == factorsLU) {
        // LU leaves no variable open, but factorLU was handed this array, and report reads it as
        // flags.
        std::fill(s.undetermined, s.undetermined + s.n, 0);
        solveLU(s.n, s.factors, s.n, s.pivots, s.b);
    } else {
        multiplyByQ(s.orthogonal(), s.b);
        solveReduced(s.orthogonal(), *s.rank, s.b, s.undetermined, s.residual);
    }
    if (s.mode & scaledColumns)
        for (int i = 0; i < s.n; i++) s.b[i] *= s.columnScale[i];
}

static Outcome checkSolution(const LinearSystem& s) {
    Outcome outcome = Outcome::regular;
    for (int i = 0; i < s.n; i++) {
        if (isUsable(s.b[i])) continue;
        simConsoleWrite(
            s.names ? clocSprintf("In system %d %s = %e", s.sysNr, shortName(s.names[i]).c_str(), s.b[i])
                    : clocSprintf("Solution component %d of system %d is %e", i + 1, s.sysNr, s.b[i]));
        // With acceptAnything the message still appears, but the solve counts as successful.
        if (!s.acceptAnything) outcome = Outcome::refused;
    }
    return outcome;
}

static double sumOfMagnitudes(const double* x, int n) {
    double sum = 0;
    for (int i = 0; i < n; i++) sum += std::abs(x[i]);
    return sum;
}

static double largestResidual(const LinearSystem& s) {
    // The negated test also catches a NaN scale.
    if (!s.resScale || !(*s.resScale >= 0)) return s.tolerance;
    const double start = s.xStart ? sumOfMagnitudes(s.xStart, s.n) : 0;
    // A right side that is small beside the start values tightens the bound. With *resScale = 1,
    // start values summing to 100 and a right side to 2, size is 0.02 and the bound 2e-5; without
    // start values size is capped at 1 and the bound is 0.001. It reads rightSide because b holds
    // the solution by now.
    const double size = sumOfMagnitudes(s.rightSide, s.n) / (start + s.tolerance);
    return std::max(s.tolerance, 0.001 * *s.resScale * std::min(1.0, size));
}

static Outcome checkResidual(const LinearSystem& s, double bound) {
    Outcome outcome = Outcome::minimumNorm;
    for (int i = 0; i < s.n; i++) {
        // A NaN residual fails this test and is reported like one that is too large.
        if (std::abs(s.residual[i]) <= bound) continue;
        simConsoleWrite(
            clocSprintf("Residual component %d of system %d is %e", i + 1, s.sysNr, s.residual[i]));
        if (!s.acceptAnything) outcome = Outcome::refused;
    }
    return outcome;
}

// When the solution of a fresh factorisation does not fulfil the system, more of its rank may help.
static Outcome QARLINequil(const LinearSystem& s, int options, int givenRank = 0) {
    int possibleRank = 0;
    if ((s.mode & factorsMask) == noFactors) possibleRank = factorise(s, options, givenRank);
    if (!s.leavesVariablesOpen()) {
        solveWithFactors(s);
        return checkSolution(s);
    }

    const int n = s.n;
    // This must come after factorise, which lends rightSide out. The copy serves the residual, its
    // bound and a second attempt, as b is overwritten.
    std::copy(s.b, s.b + n, s.rightSide);
    // Solving for the distance from xStart makes that distance the part kept small, so open
    // variables stay near their start values and not near zero. The start is added back at the
    // end.
    if (s.xStart) subtractProduct(s, s.xStart, s.b);
    solveWithFactors(s);

    std::copy(s.rightSide, s.rightSide + n, s.residual);
    if (s.xStart) subtractProduct(s, s.xStart, s.residual);
    subtractProduct(s, s.b, s.residual);
    const double bound = largestResidual(s);
    const auto isNumber = [](double r) { return !std::isnan(r); };
    const auto tooLarge = [&](double r) { return std::abs(r) > bound; };
    // A second attempt gets the original b and the possible rank. With n = 3, reliable rank 2 and
    // possible rank 3, it solves at full rank and leaves by the first branch. It cannot repeat
    // itself, since a given rank is stored and returned alike. Reused factors leave possibleRank
    // at 0 and are not retried.
    if (*s.rank < possibleRank && std::all_of(s.residual, s.residual + n, isNumber) &&
        std::any_of(s.residual, s.residual + n, tooLarge)) {
        std::copy(s.rightSide, s.rightSide + n, s.b);
        s.mode = noFactors;
        return QARLINequil(s, options, possibleRank);
    }
    const Outcome outcome = checkResidual(s, bound);
    if (s.xStart)
        for (int i = 0; i < n; i++) s.b[i] += s.xStart[i];
    return outcome;
}

static void report(const LinearSystem& s, double time, const char* firstLine, const char* lastLine) {
    const int warning = 1;
    unitPutTextReal(warning, firstLine, time);
    unitPutTextInt(warning, "...    Linear system of equations number = ", s.sysNr);
    unitPutText(warning, s.names ? "... Variables which cannot be uniquely computed:"
                                 : "...    Variables X(i) which cannot be uniquely computed:");
    // After a refused LU solution no flag is set and the list stays empty.
    for (int i = 0; i < s.n; i++) {
        if (!s.undetermined[i]) continue;
        if (s.names)
            unitPutTextReal(warning, shortName(s.names[i]) + " = ", s.b[i]);
        else
            unitLogTextInt("...     ", i + 1);
    }
    unitPutText(warning, lastLine);
}

// Returns 0 in either outcome; failure shows in failed alone, and b is overwritten even then. A is
// needed also when mode says that factors are held, because the residual is formed from it.
int QARLIN(int sysNr, int options, const double* A, int lda, int n, double* b, const double* xStart,
           double time, int eventFlag, const int* trace, double* work, int* iwork, int& mode,
           const char* const* names, int& failed, const int* relax, const double* resScale) {
    failed = 0;
    const LinearSystem system{sysNr, A, lda, n, b, work, iwork, mode, xStart, names, relax, resScale};
    checkRightSide(system);
    const Outcome outcome = QARLINequil(system, options);

    // A minimum norm solution is mentioned only with eventFlag 1 and the trace bit, whereas a
    // refusal is reported regardless.
    if (outcome == Outcome::minimumNorm && eventFlag == 1 && trace && (*trace & Trace::minimumNorm))
        report(system, time, "... System of equations is singular at Time = ",
               "... Simulation continues with minimum norm solution.");
    if (outcome == Outcome::refused) {
        report(system, time, "LINEAR SYSTEM OF EQUATIONS IS SINGULAR AT TIME = ",
               "... NOT ACCEPTING SINCE TOO LARGE RESDIUAL");
        failed = 1;
    }
    return 0;
}

// Without xStart the solution itself has minimum norm, and without relax and resScale the residual
// must stay within about 2.2e-9.
int QARLINnamed(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                int eventFlag, const int* trace, double* work, int* iwork, int& mode,
                const char* const* names, int& failed) {
    return QARLIN(sysNr, options, A, lda, n, b, nullptr, time, eventFlag, trace, work, iwork, mode, names,
                  failed, nullptr, nullptr);
}

// relax can loosen the tolerance or accept any result; with no resScale the residual bound is the
// tolerance itself.
int QARLINrelaxed(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                  int eventFlag, const int* trace, double* work, int* iwork, int& mode,
                  const char* const* names, int& failed, const int* relax) {
    return QARLIN(sysNr, options, A, lda, n, b, nullptr, time, eventFlag, trace, work, iwork, mode, names,
                  failed, relax, nullptr);
}

// Without names the messages give variables by their index, starting at 1.
int QARLINplain(int sysNr, int options, const double* A, int lda, int n, double* b, double time,
                int eventFlag, const int* trace, double* work, int* iwork, int& mode, int& failed) {
    return QARLIN(sysNr, options, A, lda, n, b, nullptr, time, eventFlag, trace, work, iwork, mode, nullptr,
                  failed, nullptr, nullptr);
}

int QARLINclear(double* A, int lda, int n, double* b, int& ierr) {
    // With n above lda the columns would overlap, so nothing is cleared and ierr is 1.
    ierr = n > lda;
    if (ierr) {
        unitPutLine(1, "--- Too large matrix. MaxMat in dsmodel needs to be increased.");
        return 0;
    }
    // Clears the first n rows of each column; rows from n to lda keep their contents. The wide
    // type keeps j * lda from overflowing an int.
    for (int j = 0; j < n; j++) std::fill(A + j * std::ptrdiff_t(lda), A + j * std::ptrdiff_t(lda) + n, 0.0);
    std::fill(b, b + n, 0.0);
    return 0;
}
