/*
 * Holds the printf-style texts for setting up and running a simulation: checks of tolerances, step
 * sizes, grids and method choice, failures reported during integration, and wrong results from the
 * model's own subroutines. A message is found by its position, and the values it reports are
 * filled in when it is printed. Some texts also state what happens next, such as a changed grid,
 * an assumed default or the end of the integration. Those words only describe: the code that
 * raises the message has to carry out the action, so the two must be changed together.
 */
#include "messages/numbered_messages.h"

// The index is the message number, 0 to 79, so entries can't be removed or reordered; 39 is a
// filler. Some numbers share a text (41 and 61, 52 and 59), while 36 and 71 differ only in the
// fallback grid, 3 or 1. Entry 47 takes the time and three integers, the limit fMax being needed
// twice, before and after the actual count. Entry 37 alternates index and time: integer, double,
// integer, double. The method numbers in the table of entry 10 recur in 45 and 51 (lsodar 4, dassl
// 8), so renumbering touches all three. A literal percent sign must be doubled.
const char* const dserrsTexts[80] = {
    /*  0 */ "No error text available (wrong error number %d).\n",
    /*  1 */
    "Only numeric calculation of Jacobian possible, therefore\n"
    "code for symbolic Jacobian will not be used.\n",
    /*  2 */
    "ODE integration method not allowed, if F5 equation activated\n"
    "(F5=1: solve overdetermined DAE using stabilization equation).\n",
    /*  3 */
    "DAE integration method %s not allowed for overdetermined\n"
    "DAE with actual setting of F3/F4/F5\n"
    "(F3 = %d, F4 = %d, F5 = %d).\n",
    /*  4 */
    "HDAE integration method MEXX not allowed for HDAE, if\n"
    "F3 equation activated (F3=1: use index-1 condition during integration).\n",
    /*  5 */
    "Final simulation time tEnd (=%e) must be greater than or\n"
    "equal to initial time t0 (=%e).\n",
    /*  6 */
    "Communication time gride size dT (=%e)\n"
    "must be greater than or equal to zero.\n",
    /*  7 */
    "Either communication grid size dT (=%e) or\n"
    "number of communication intervalls nCom (=%d)\n"
    "must be greater than zero.\n",
    /*  8 */
    "Number of communication intervals nCom (=%d)\n"
    "must be greater than or equal to zero.\n",
    /*  9 */
    "Relative tolerance TolRel (=%e) must be\n"
    "greater than zero.\n",
    /* 10 */
    "Integration method %d is not defined.\n"
    "Allowed integration methods are:\n"
    "\n"
    "        |         | model |       |        | dense | state |\n"
    "method  | imethod | typ   | stiff | order  | output| event |\n"
    "--------+---------+-------+-------+--------+-------+-------+\n"
    "deabm   |    1    |   ode |   no  |  1-12  |  yes  |   no  |\n"
    "lsode1  |    2    |   ode |   no  |  1-12  |  yes  |   no  |\n"
    "lsode2  |    3    |   ode |  yes  |  1-5   |  yes  |   no  |\n"
    "lsodar  |    4    |   ode |  both |1-12,1-5|  yes  |  yes  |\n"
    "dopri5  |    5    |   ode |   no  |   5    |   no  |   no  |\n"
    "dopri8  |    6    |   ode |   no  |   8    |   no  |   no  |\n"
    "grk4t   |    7    |   ode |  yes  |   4    |   no  |   no  |\n"
    "dassl   |    8    |   dae |  yes  |  1-5   |  yes  |  yes  |\n"
    "odassl  |    9    |  hdae |  yes  |  1-5   |  yes  |  yes  |\n"
    "mexx    |   10    |  hdae |   no  |  2-24  |   no  |   no  |\n"
    "euler   |   11    |   ode |   no  |   1    |   no  |  yes  |\n"
    "rkfix2  |   12    |   ode |   no  |   2    |   no  |  yes  |\n"
    "rkfix3  |   13    |   ode |   no  |   3    |   no  |  yes  |\n"
    "rkfix4  |   14    |   ode |   no  |   4    |   no  |  yes  |\n"
    "--------+---------+-------+-------+--------+-------+-------+\n",
    /* 11 */
    "Integration method %s is not allowed, since for a\n"
    "DAE-model only DAE integration methods are possible\n"
    "(use method=DASSL).\n",
    /* 12 */
    "ODE integration method %s is not allowed for a\n"
    "HDAE-model, if algebraic equations are present.\n"
    "(DIM(13) of blockB = NF2 = %d,\n"
    " DIM(14) of blockB = NF3 = %d,\n"
    " DIM(15) of blockB = NF4 = %d)\n",
    /* 13 */
    "HDAE integration method MEXX is not allowed for a\n"
    "HDAE-model, if algebraic equations are present\n"
    "(DIM(13) of blockB = NF2 = %d). \n",
    /* 14 */
    "Type of communication grid \"Grid = %d\", must be 1..5.\n"
    "(Grid = 1: equidistant grid\n"
    "      = 2: vector of (monotonically increasing) grid points\n"
    "      = 3: automatic selection of grid by integrator\n"
    "      = 4: grid controlled by model (call to \"increment\" or to \"blosst\")\n"
    "      = 5: grid controlled by hardware-clock).\n",
    /* 15 */ "Parameter nT (= %d) must be greater than 0.\n",
    /* 16 */
    "Type of integrator behaviour at communication grid points\n"
    "Dense = %d, must be 1, 2 or 3\n"
    "(Dense = 1: step exactly to communication grid points and\n"
    "            restart integration.\n"
    "       = 2: step exactly to communication grid points and\n"
    "            continue integration.\n"
    "       = 3: interpolate at communication grid points if possible\n"
    "            by integration method). \n",
    /* 17 */
    "Type of event grid EvGrid = %d, must be 0 or 1.\n"
    "(EvGrid= 0: Event points are not included in the output\n"
    "       = 1: Event points are included in the output).\n",
    /* 18 */
    "Event order of input functions EvUord = %d, must be\n"
    "greater than or equal to 0\n"
    "(If EvU = 1 then\n"
    "   EvUord =  0: discontinuities of input function points induce\n"
    "                time events\n"
    "          =  1: discontinuities in the function values and in its\n"
    "                first derivative induce time events\n"
    "          ...\n"
    " else EvUord has not effect (Discontinuities of inputs functions\n"
    "      do never induce time events).\n",
    /* 19 */
    "Type of error message Error = %d, must be 0, 1 or 2\n"
    "(Error = 0: print only one warning message of every message type,\n"
    "            if integration can be potentially continued.\n"
    "       = 1: print warning message, if integration can be potentially\n"
    "            continued.\n"
    "       = 2: print error message and terminate integration, even if\n"
    "            it may be possible to continue integration).\n",
    /* 20 */ "Parameter Jac = %d, must be 0 or 1.\n",
    /* 21 */ "Parameter xd0Comp = %d, must be 0 or 1.\n",
    /* 22 */ "Parameter f3 = %d, must be 0 or 1.\n",
    /* 23 */ "Parameter f4 = %d, must be 0 or 1.\n",
    /* 24 */ "Parameter f5 = %d, must be 0 or 1.\n",
    /* 25 */
    "Parameter Debug = %d, must be 0 or 1.\n"
    "(Debug = 0: do not print Debug information\n"
    "       = 1: print Debug information of priority \"PriDebug\").\n",
    /* 26 */ "Parameter PriDebug = %d, must be > 0.\n",
    /* 27 */
    "Parameter fMax (= %d) must be greater than\n"
    "or equal to 0\n"
    "(fMax = 0: Number of function evaluations is not restricted\n"
    "      > 0: Integration is stopped after fMax evaluations of\n"
    "           right hand side).\n",
    /* 28 */
    "Parameter OrdMax (= %d) must be greater than or equal to 0.\n"
    "(OrdMax = 0: order of integration method is not restricted\n"
    "        > 0: maximum order of integration method, if method order\n"
    "             can be varied).\n",
    /* 29 */
    "Parameter hMax (= %e) must be greater than or equal to 0.\n"
    "(hMax = 0: maximum stepsize of integration method is not restricted\n"
    "      > 0: maximum stepsize of integration method).\n",
    /* 30 */
    "Parameter hMin (= %e) must be greater than or equal to 0.\n"
    "(hMin = 0: minimum stepsize of integration method is not restricted\n"
    "      > 0: minimum stepsize of integration method).\n"
    "hmin is presently only available for method LSODAR\n",
    /* 31 */
    "Parameter h0 (= %e) must be greater than or equal to 0.\n"
    "(h0 = 0: initial stepsize of integration method is selected\n"
    "         by integration method.\n"
    "    > 0: initial stepsize of integration method to be used).\n",
    /* 32 */
    "Parameter tEps (= %e) must be greater than or equal to 0\n"
    "(tEps >= 0: bound to check, whether two time instants should be treated\n"
    "            as equal).\n",
    /* 33 */
    "Parameter EvEps (= %e) must be > 0\n"
    "(EvEps > 0: hysteresis epsilon at event points).\n",
    /* 34 */
    "Parameter EvIter (= %d) must be > 0\n"
    "(EvIter > 0: maximum number of iterations at an event).\n",
    /* 35 */
    "Parameter DelayMin (= %e) must be\n"
    "greater than or equal to 0\n"
    "(DelayMin >= 0: minimum time increment in delay buffers).\n",
    /* 36 */
    "Grid = 2 and no communication time grid vector tgrid\n"
    "is provided. Grid is changed to 3 (automatic mode).\n",
    /* 37 */
    "Time instants of communication time grid vector tCom\n"
    "are not strict monotonically increasing\n"
    "(tCom( %d ) = %e,\n"
    " tCom( %d ) = %e).\n",
    /* 38 */
    "Final time tEnd (=%e) must be greater than or\n"
    "equal to initial time t0 (=%e).\n",
    /* 39 */ "Wrong error text (number 39)\n",
    /* 40 */
    "Parameters dT (communication grid-size) and nCom (number of\n"
    "communication intervals) are both zero. This is not allowed.\n"
    "Integration will be terminated. Modify dT or nCom to prevent this\n"
    "message.\n",
    /* 41 */
    "The next discontinuous point of the input signals (= %e)\n"
    "is located before the current time instant (= %e).\n"
    "This is probably a programming error.\n",
    /* 42 */
    "In DSblock-subroutine blockS dimension of the state vector\n"
    "modified to NX = DIMNEW(1) = %d. However, in DS-block subroutine\n"
    "blockB, the maximum number of state variables was defined to be\n"
    "NXMAX = DIM(1) = %d. Integration will be terminated.\n"
    "Modify blockS or blockB subroutine to prevent this message.\n",
    /* 43 */
    "In DSblock-subroutine blockS dimension of the vector of\n"
    "indicator signals modified to NZ = DIMNEW(2) = %d.\n"
    "However, in DS-block subroutine blockB, the maximum number of\n"
    "indicator signals was defined to be NZMAX = DIM(4) = %d.\n"
    "Integration will be terminated. Modify blockS or blockB subroutine\n"
    "to prevent this message.\n",
    /* 44 */
    "DSblock-subroutine blockS, argument HCROSS (%d) was\n"
    "set to %d. However, HCROSS(i) must be -1, 0 or 1.\n"
    "Integration will be terminated.\n",
    /* 45 */
    "Integration will be terminated, since actual number of\n"
    "indicator signals NZ = %d is not zero and the choosen\n"
    "integration method %s cannot handle state events.\n"
    "Use one of the integration methods with root finder\n"
    "(e.g. lsodar (=4) or dassl (=8)).\n",
    /* 46 */
    "Error in subroutine aadsbs. Should never occur.\n"
    "Variable ACTION (= %d) is wrong.\n",
    /* 47 */
    "At current time instant T = %e more than\n"
    "fMax = %d evaluations of the right hand side\n"
    "(Actual number of function evaluations: %d,\n"
    " Defined maximum number of function\n"
    " evaluations                          : %d).\n",
    /* 48 */
    "At time T = %e in current integration interval\n"
    "T_interval = %e ... %e\n"
    "a large amount of work has been expended\n"
    "(about 500 steps) in the integrator. Probably the communication\n"
    "interval is too large or the system is stiff.\n",
    /* 49 */
    "At current time T = %e\n"
    "the error tolerances are too stringent. The tolerances were\n"
    "increased to appropriate values.\n"
    "(e.g. %s (%d) = %e).\n",
    /* 50 */
    "At current time T = %e the local error test cannot be satisfied\n"
    "either because a solution is infinite (i.e. unstable system), or \n"
    "because a component of TolAbs is zero and the computed solution is\n"
    "zero too. Integration is terminated.\n",
    /* 51 */
    "At time T = %e, in current integration interval\n"
    "T_interval = %e ... %e\n"
    "a large amount of work has been expended (about 500 steps) in the\n"
    "integrator. Either the communication interval is too large or the\n"
    "problem is stiff. In the latter case use a stiff solver instead\n"
    "(e.g. lsodar (=4) or dassl (=8)).\n",
    /* 52 */
    "At time T = %e and stepsize\n"
    "H = %e the code had repeated error test failures\n"
    "on the last attempted step. A singularity in the solution may be\n"
    "present. (For DAEs: Provide initial values of X and of XD which\n"
    "are consistent). Integration will be terminated.\n",
    /* 53 */
    "At time T = %e and stepsize\n"
    "H = %e the corrector could not converge.\n"
    "Repeated convergence test failures occurred on the last attempted step\n"
    "in the code. An inaccurate or ill-conditioned Jacobian may be the\n"
    "problem. Integration will be terminated.\n",
    /* 54 */
    "At time T = %e and stepsize\n"
    "H = %e the matrix of partial derivatives\n"
    "(= Jacobian) is singular. Some of the model equations may be redundant.\n"
    "The code cannot solve the problem as stated. It is possible that the\n"
    "redundant equations could be removed, and then the code could solve the\n"
    "problem. It is also possible that a solution to your problem either does\n"
    "not exist or is not unique. Integration will be terminated.\n",
    /* 55 */
    "At time T = %e the code had multiple\n"
    "convergence test failures, preceeded by multiple error test failures,\n"
    "on the last attempted step. It is possible that your problem is\n"
    "ill-posed, and cannot be solved using this code. Or, there may be a\n"
    "discontinuity or singularity in the solution.\n"
    "Integration will be terminated.\n",
    /* 56 */
    "At time T = %e and stepsize\n"
    "H = %e the corrector could not\n"
    "converge because IRES was equal to minus one.\n"
    "Integration will be terminated.\n",
    /* 57 */
    "At time T = %e and stepsize\n"
    "H = %e the corrector could not\n"
    "converge because IRES was equal to minus two.\n"
    "Integration will be terminated.\n",
    /* 58 */
    "At time T = %e and stepsize\n"
    "H = %e the DAE-solver failed to\n"
    "compute the initial derivative of the state vector XD. This could\n"
    "happen because the initial approximation to XD was not very good,\n"
    "or if a XD consistent with the initial X does not exist. The problem\n"
    "could also be caused by an inaccurate or singular iteration matrix.\n"
    "Integration will be terminated.\n",
    /* 59 */
    "At time T = %e and stepsize\n"
    "H = %e the code had repeated error test failures\n"
    "on the last attempted step. A singularity in the solution may be\n"
    "present. (For DAEs: Provide initial values of X and of XD which\n"
    "are consistent). Integration will be terminated.\n",
    /* 60 */ "Input parameter %s (= %d) must be 0 or 1.\n",
    /* 61 */
    "The next discontinuous point of the input signals (= %e)\n"
    "is located before the current time instant (= %e).\n"
    "This is probably a programming error.\n",
    /* 62 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "Argument INFO (=%d) has to be 0, 1 or 2.\n",
    /* 63 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "Dimension of the state vector modified to NX = DIMNEW(1) = %d.\n"
    "However, in DS-block subroutine blockB, the maximum number of state\n"
    "variables was defined to be NXMAX = DIM(1) = %d.\n"
    "Integration will be terminated. Modify blockV or blockB subroutine\n"
    "to prevent this message.\n",
    /* 64 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "Dimension of the state vector changed from NX = %d to\n"
    "NX = DIMNEW(1) = %d. However, INFO parameter is set to zero\n"
    "(= do not restart integration). Integration will be terminated.\n"
    "Set INFO=1 in subroutine blockV to prevent this message.\n",
    /* 65 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "Dimension of the vector of indicator signals modified to\n"
    "NZ = DIMNEW(2) = %d. However, in DS-block subroutine blockB,\n"
    "the maximum number of indicator signals was defined to be\n"
    "NZMAX = DIM(4) = %d. Integration will be terminated.\n"
    "Modify blockV or blockB subroutine to prevent this message.\n",
    /* 66 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "Dimension of the vector of indicator functions changed from\n"
    "NZ = %d to NZ = DIMNEW(2) = %d. However, INFO parameter\n"
    "is set to zero (= do not restart integration). Integration will be\n"
    "terminated. Set INFO=1 in subroutine blockV to prevent this message.\n",
    /* 67 */
    "Error in DSblock subroutine blockV at time T = %e.\n"
    "A new time event was defined (TEVENT(1) = %e) although the\n"
    "last defined time event (TEVENT(1) = %e) has not been reached\n"
    "yet. Integration will be terminated.\n",
    /* 68 */
    "Warning in DSblock subroutine blockV at time T = %e.\n"
    "Argument IPRIOR (= %d) has to be in the range\n"
    "0 < IPRIOR <= 100. Integration continues with IPRIOR = 50.\n",
    /* 69 */
    "EvU (= %d) must be 0 or 1.\n"
    "(EvU = 0: Discontinuities of input functions never induce time events.\n"
    "     = 1: Discontinuities of input functions induce time events\n"
    "          according to EvUord)\n",
    /* 70 */
    "When using integration method rkfix, an automatic communication\n"
    "time grid (grid=3) is not possible.\n",
    /* 71 */
    "Grid = 2 and no communication time grid vector tgrid\n"
    "is provided. Grid is changed to 1 (equidistant mode).\n",
    /* 72 */
    "Grid = 4, but no stepsize was set in the model.\n"
    "Grid is changed to 1 (equidistant mode).\n",
    /* 73 */
    "Parameter \"fexcep\" (= %d) must be 0 or 1. fexcep=1 assumed.\n"
    "(0/1 floating exception crashes/stops qarvion).\n",
    /* 74 */
    "Parameter \"shared\" (= %d) must be 0, 1 or 2. shared=1 assumed.\n"
    "(type of process communication, if grid = 5\n"
    " = 0: no communication (single process, no hardware clock)\n"
    " = 1: no communication (single process, hardware clock)\n"
    " = 2: shared memory (multiple processes, hardware clock)).\n",
    /* 75 */
    "Parameter \"tscale\" (= %e) must be > 0.\n"
    "(tscale = simulation-clock/hardware-clock, if grid=5\n"
    "        > 1: simulation is too slow; scale hardware-clock\n"
    "        = 1: simulation-time = real-time (hardware-clock)\n"
    "        < 1: hardware-clock is too slow; scale simulation).\n",
    /* 76 */ "Programming error in aadsfi: nwiter (=%d) > niter (%d).\n",
    /* 77 */
    "Integration method %s is not allowed, since for an\n"
    "inline DAE-model only IDASSL is allowed.\n",
    /* 78 */ "IDASSL is only allowed for an inline DAE model\n",
    /* 79 */ "Inline integration can only be combined with Euler.\n",
};
