#pragma once
#include "integrators/roots_state.h"
#include "visit_fields.h"

// What LSODE and LSODAR keep between calls.
struct integNordsieckState {
    // The history: column j holds H^j / j! times the j-th derivative at TN.
    std::vector<double> YH;
    double TN = 0, H = 0;
    int METH = 1, NQ = 1;    // formulas (1 Adams, 2 BDF) and order of the next step
    int MAXORD = 0;          // of these formulas

    // The last step.
    double HU = 0;
    int MUSED = 0, NQU = 0;

    // Choice of the next step.
    double HMIN = 0, HMXI = 0;    // limits; 1 / HMAX
    double RMAX = 0;              // by how much it may grow
    int IALTH = 0;                // steps until it is considered

    // Corrector.
    int MITER = 0;    // 0 functional iteration, else with the matrix I - H EL0 J: 1 from JAC, 2 from
                      // differences, 4 and 5 the same for bands
    double EL0 = 1, CRATE = 0;                     // first coefficient; rate of convergence
    double RC = 0;                                 // H EL0 in units of that in the matrix
    bool IPUP = false;                             // a new matrix is due
    bool JCUR = false;                             // it is of this step
    int NSLP = 0;                                  // its step
    std::vector<double> Y, EWT, SAVF, ACOR, WM;    // iterate, 1 / weights, derivative, correction, matrix
    std::vector<int> pivots;

    // LSODAR: choice of the formulas.
    int MXORDN = 0, MXORDS = 0, JTYP = 0;    // orders of Adams and BDF formulas; MITER of the latter
    int ICOUNT = 0;                          // steps until it is considered
    double PDEST = 0, PDLAST = 0;            // Lipschitz constants, of this step and the last known one
    double PDNORM = 0;                       // norm of the Jacobian
    bool IRFLAG = false;                     // the step is as long as is stable, or longer

    // The calls.
    bool INIT = false;            // a step was taken since the start
    bool eventPending = false;    // the model was not yet asked whether it wants an event at TN
    int NST = 0, NSLAST = 0;      // steps since the start, until this call
    int NHNIL = 0;                // warnings of steps too short to change TN
    int unmoved = 0;              // steps in a row that did not
    int ILLIN = 0, NTREP = 0;     // refused calls, and starts with T = TOUT, in a row
    RootSearch roots;
};

void visitFields(integNordsieckState& s, auto&& visitor) {
    visitEach(s, visitor, s.YH, s.TN, s.H, s.METH, s.NQ, s.MAXORD, s.HU, s.MUSED, s.NQU, s.HMIN, s.HMXI,
              s.RMAX, s.IALTH, s.MITER, s.EL0, s.CRATE, s.RC, s.IPUP, s.JCUR, s.NSLP, s.Y, s.EWT, s.SAVF,
              s.ACOR, s.WM, s.pivots, s.MXORDN, s.MXORDS, s.JTYP, s.ICOUNT, s.PDEST, s.PDLAST, s.PDNORM,
              s.IRFLAG, s.INIT, s.eventPending, s.NST, s.NSLAST, s.NHNIL, s.unmoved, s.ILLIN, s.NTREP,
              s.roots);
}
