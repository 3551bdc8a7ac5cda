/*
 * Holds the message texts of the integrators in one constant table, with the error number as the
 * index. rpderr_ passes the table to print, which chooses the entry, and dserrFormat then fills in
 * the values and sends the message on. Entry 0 serves the numbers outside 1 to 50 and gets the
 * number as its only value, so 99 reads as wrong error number 99. The include is needed for
 * linking too: its extern declaration gives this constant array external linkage, without which
 * numbered_messages.cpp could not reach it.
 */
#include "messages/numbered_messages.h"

// The place in the list decides the number; the numbers in front are only labels. A text put in
// between would move the later ones away from their numbers, also from 34, 36 and 50, which
// rpderr_ reports as warnings. So an unused number keeps a filler, as entry 29 does. The size must
// agree with the header, and a shorter list would end in null pointers. Reals and integers come
// from separate lists: entry 34 takes the first real for T, the first integer for the index of EWT
// and the second real for its value. A %s would stay as written, because rpderr_ passes no
// strings.
const char* const rpderrTexts[51] = {
    /*  0 */ "No error text available (wrong error number %d).\n",
    /*  1 */ "Some element of INFO vector is not zero or one.\n",
    /*  2 */ "Number of equations NEQ (=%d) <= 0.\n",
    /*  3 */ "Maximum order MAXORD (=%d) out of range.\n",
    /*  4 */
    "Length needed for double precision work array DUM is %d,\n"
    "exceeds actual length = %d.\n",
    /*  5 */
    "Length needed for integer work array IDUM is %d,\n"
    "exceeds actual length = %d.\n",
    /*  6 */ "Some element of relative tolerance vector RTOL is < 0.\n",
    /*  7 */ "Some element of absolute tolerance vector ATOL is < 0.\n",
    /*  8 */
    "All elements of relative and absolute tolerance vectors\n"
    "RTOL and ATOL are zero.\n",
    /*  9 */ "INFO(4) = 1 and TSTOP (=%e) before TOUT (=%e).\n",
    /* 10 */ "Maximum step size HMAX (=%e) < 0.0.\n",
    /* 11 */
    "Next output time TOUT (=%e) before last\n"
    "output time T (=%e).\n",
    /* 12 */ "INFO(8)=1 and required initial stepsize H0=0.0\n",
    /* 13 */ "Some element of error weight vector WT is <= 0.0\n",
    /* 14 */
    "Next output point TOUT (=%e) too close to\n"
    "initial/event time T (=%e) to start integration.\n",
    /* 15 */
    "INFO(4)=1 and TSTOP (=%e) before actual\n"
    "time instant T (=%e).\n",
    /* 16 */
    "Lower band width ML (=%d) of Jacobian out of range\n"
    "(either < 0 or > number of equations NEQ).\n",
    /* 17 */
    "Upper band width MU (=%d) of Jacobian out of range\n"
    "(either < 0 or > number of equations NEQ).\n",
    /* 18 */
    "Output time TOUT is equal to starting time T (=%e).\n"
    "This is not allowed for the used integrator. Other integrators\n"
    "may support T=TOUT on the first call.\n",
    /* 19 */ "Number of root equations NG (=%d) < 0.\n",
    /* 20 */ "A root too near to initial point detected.\n",
    /* 21 */
    "INFO(1) = -1. May have one of the following reasons:\n"
    "- Wrong initialization of INFO(1)\n"
    "- The last call of the integrator terminated with negative IDID\n"
    "  and no appropriate action was taken (or action was taken and\n"
    "  INFO(1) was not reset to 0 or 1)\n"
    "- An error occured on the last call of the integrator and the\n"
    "  integrator was called again with INFO(1)=-1.\n",
    /* 22 */ "Consecutive occurences of illegal input (5 times).\n",
    /* 23 */
    "Some element of crossing type vector JCROSS is not -1, 0 or 1\n"
    "(JCROSS(%d) = %e).\n",
    /* 24 */
    "An apparent infinite loop has been detected. The integrator has made\n"
    "repeated calls (5 times) at time T = %e and integration has\n"
    "not advanced. Check the way you have set the parameters for the\n"
    "call to the code, particularly INFO(1).\n",
    /* 25 */
    "Output time TOUT is equal to starting time T (=%e).\n"
    "This is not allowed on continuation calls.\n",
    /* 26 */
    "Not allowed to change the value of the actual time instant T.\n"
    "T was changed from %e to %e.\n",
    /* 27 */
    "The direction of integration was changed at time TOUT = %e,\n"
    "without restarting the code.\n",
    /* 28 */ "INFO(1) = 1, but integrator was not initialized.\n",
    /* 29 */ "Wrong error text (number 29)\n",
    /* 30 */ "Wrong error text (number 30)\n",
    /* 31 */
    "Number of equations (NEQ) increased between calls of integrator\n"
    "(NEQ_OLD = %d, NEQ_NEW = %d).\n",
    /* 32 */ "At time T (=%e), length LDUM (=%d) of work array DUM too small\n",
    /* 33 */ "At time T (=%e), length LIDUM (=%d) of work array IDUM too small\n",
    /* 34 */
    "At time T (=%e), weighted error tolerance EWT(%d) (=%e)\n"
    "has become less or equal 0.\n",
    /* 35 */ "Wrong error text (number 35)\n",
    /* 36 */
    "At time T (=%e) next step size H (=%e) too small\n"
    "(T + H = T on the next step). Solver will continue.",
    /* 37 */ "Wrong error text (number 37)\n",
    /* 38 */ "Wrong error text (number 38)\n",
    /* 39 */ "Wrong error text (number 39)\n",
    /* 40 */ "Wrong error text (number 40)\n",
    /* 41 */ "Wrong error text (number 41)\n",
    /* 42 */ "Required minimum stepsize HMIN (=%e) < 0\n",
    /* 43 */ "Weighted error tolerance EWT (%d) (=%e) is negative.\n",
    /* 44 */ "Wrong error text (number 44)\n",
    /* 45 */ "Wrong error text (number 45)\n",
    /* 46 */ "Wrong error text (number 46)\n",
    /* 47 */ "Wrong error text (number 47)\n",
    /* 48 */ "Interpolation of derivative of order K (=%d) is not allowed.\n",
    /* 49 */
    "Interpolation was required for a time instant T (=%e), which\n"
    "is not in the current interval of integration\n"
    "TCUR - HU (=%e) ... TCUR (=%e), where\n"
    "TCUR is the current time instant and HU is the last stepsize used.\n",
    /* 50 */ "Above warning will be suppressed in the sequel, printed (%d) times.\n",
};
