/*
 * Pairs each setting with its place in a file matrix and with the text that explains it, so that
 * one table serves both reading and writing. The row functions return pointers into the settings
 * struct they are given; rowValues reads through these pointers and setRows writes through them. A
 * value is known by its position alone, so the version passed in has to be that of the file, or
 * values land in the wrong settings. The rows must not outlive the struct. Nothing is shared
 * between calls.
 */
#include "experiment/file_rows.h"
#include <algorithm>
#include <climits>
#include <cmath>

// Builds the help text for the algorithm row. Files from 1.3 on get the range up to 28 and one
// more table line; for older ones the text ends at 14 and that line is an empty string.
static std::string algorithmComment(int version) {
    const bool hasOthers = version >= 3;
    // The first piece has to be a std::string, since two character pointers can't be joined with
    // +.
    return std::string("Algorithm    Integration algorithm as integer (1...") + (hasOthers ? "28" : "14") +
           ")\n"
           "\n"
           "             | model|       |        | dense | state |\n"
           " Algorithm   | typ  | stiff | order  | output| event |\n"
           " ------------+------+-------+--------+-------+-------+\n"
           "  1 | deabm  |  ode |   no  |  1-12  |  yes  |   no  |\n"
           "  2 | lsode1 |  ode |   no  |  1-12  |  yes  |   no  |\n"
           "  3 | lsode2 |  ode |  yes  |  1-5   |  yes  |   no  |\n"
           "  4 | lsodar |  ode |  both |1-12,1-5|  yes  |  yes  |\n"
           "  5 | dopri5 |  ode |   no  |   5    |   no  |   no  |\n"
           "  6 | dopri8 |  ode |   no  |   8    |   no  |   no  |\n"
           "  7 | grk4t  |  ode |  yes  |   4    |   no  |   no  |\n"
           "  8 | dassl  |  dae |  yes  |  1-5   |  yes  |  yes  |\n"
           "  9 | odassl | hdae |  yes  |  1-5   |  yes  |  yes  |\n"
           " 10 | mexx   | hdae |   no  |  2-24  |   no  |   no  |\n"
           " 11 | euler  |  ode |   no  |   1    |   no  |  yes  |\n"
           " 12 | rkfix2 |  ode |   no  |   2    |   no  |  yes  |\n"
           " 13 | rkfix3 |  ode |   no  |   3    |   no  |  yes  |\n"
           " 14 | rkfix4 |  ode |   no  |   4    |   no  |  yes  |\n" +
           (hasOthers ? ">=14| others |  ode |yes/no |  2-5   |   yes |  yes  |\n" : "") +
           " ---+--------+------+-------+--------+-------+-------+\n"
           " euler and rkfix have fixed stepsize.";
}

// Gives six rows for versions below 3 and seven from 3 on. The caller keeps e alive while it uses
// the rows, as they hold addresses and not values.
std::vector<FileRow> experimentRows(ExperimentValues& e, int version) {
    std::vector<FileRow> rows{
        {&e.StartTime, "StartTime    Time at which integration starts\n"
                       "              (and linearization and trimming time)"},
        {&e.StopTime, "StopTime     Time at which integration stops"},
        {&e.Increment, "Increment    Communication step size, if > 0"},
        {&e.nInterval, "nInterval    Number of communication intervals, if > 0"},
        {&e.Tolerance, "Tolerance    Relative precision of signals for\n"
                       "              simulation, linearization and trimming"},
    };
    // This row goes in before the algorithm, not at the end: the sixth value of a file is the
    // algorithm up to 1.2 and the maximum step from 1.3 on, where the algorithm is the seventh.
    if (version >= 3)
        rows.push_back({&e.MaxFixedStep, "MaxFixedStep Maximum step size of fixed step size\n"
                                         "              integrators, if > 0.0"});
    // Pushed last in both cases, because its place depends on the row above.
    rows.push_back({&e.Algorithm, algorithmComment(version)});
    return rows;
}

// Builds all 27 rows first and then cuts the list for version 0, so a new row belongs at the end.
// Rows for int and for double settings stand side by side; the variant in FileRow remembers which
// it is.
std::vector<FileRow> methodRows(MethodValues& m, int version) {
    std::vector<FileRow> rows{
        {&m.grid, "grid     type of communication time grid, defined by\n"
                  "          = 1: equidistant points (\"Increment/nInterval\")\n"
                  "          = 2: vector of grid points (\"tgrid\")\n"
                  "          = 3: variable step integrator (automatically)\n"
                  "          = 4: model (call of \"increment\" in Qarela, e.g.\n"
                  "                      incr=Time > 2 then 0 else 0.1\n"
                  "                      dummy=increment(incr))\n"
                  "          grid = 1,3 is stopped by \"StopTime\"\n"
                  "          grid = 2   is stopped by \"tgrid(last)\"\n"
                  "          grid = 4   runs forever (stopped by model)"},
        {&m.nt, "nt       Use every NT time instant, if grid = 3"},
        {&m.dense, "dense    1/2/3 restart/step/interpolate GRID points"},
        {&m.evgrid, "evgrid   0/1 do not/save event points in comm. time grid"},
        {&m.evu, "evu      0/1 U-discontinuity does not/trigger events"},
        {&m.evuord, "evuord       U-discontinuity order to consider (0,1,...)"},
        {&m.error, "error    0/1/2 One message/warning/error messages"},
        {&m.jac, "jac      0/1 Compute jacobian numerically/by BLOCKJ"},
        {&m.xd0c, "xd0c     0/1 Compute/set XD0"},
        {&m.f3, "f3       0/1 Ignore/use F3 of HDAE (= index 1)"},
        {&m.f4, "f4       0/1 Ignore/use F4 of HDAE (= index 2)"},
        {&m.f5, "f5       0/1 Ignore/use F5 of HDAE (= invar.)"},
        {&m.debug, "debug    flags for debug information (1<<0 uses pdebug) "},
        {&m.pdebug, "pdebug       priority of debug information (1...100)"},
        {&m.fmax, "fmax     Maximum number of evaluations of BLOCKF, if > 0"},
        {&m.ordmax, "ordmax   Maximum allowed integration order, if > 0"},
        {&m.hmax, "hmax     Maximum absolute stepsize, if > 0"},
        {&m.hmin, "hmin     Minimum absolute stepsize, if > 0 (use with care!)"},
        {&m.h0, "h0       Stepsize to be attempted on first step, if > 0"},
        {&m.teps, "teps     Bound to check, if 2 equal time instants"},
        {&m.eveps, "eveps    Hysteresis epsilon at event points"},
        {&m.eviter, "eviter   Maximum number of event iterations"},
        {&m.delaym, "delaym   Minimum time increment in delay buffers"},
        {&m.fexcep, "fexcep   0/1 floating exception crashes/stops qarvion"},
        {&m.tscale, "tscale   clock-time = tscale*simulation-time, if grid = 5\n"
                    "          > 1: simulation too slow\n"
                    "          = 1: simulation-time = real-time\n"
                    "          < 1: simulation too fast"},
        {&m.shared, "shared   (not used)"},
        {&m.memkey, "memkey   (not used)"},
    };
    // Version 0 ends with delaym, the 23rd row; fexcep, tscale, shared and memkey drop out and
    // keep what the struct held. The number counts rows from the top, so a row inserted above
    // delaym would push delaym out.
    if (version < 1) rows.resize(23);
    return rows;
}

// The list grows in the middle, so it is put together piece by piece: 10 rows for version 0, 12
// for versions 1 to 3, and 13 from 4 on.
std::vector<FileRow> outputRows(OutputSettings& o, int version) {
    std::vector<FileRow> rows{
        {&o.lprec, "lprec    0/1 do not/store result data in double"},
        {&o.lx, "lx       0/1 do not/store x  (state variables)"},
        {&o.lxd, "lxd      0/1 do not/store xd (derivative of states)"},
        {&o.lu, "lu       0/1 do not/store u  (input     signals)"},
        {&o.ly, "ly       0/1 do not/store y  (output    signals)"},
        {&o.lz, "lz       0/1 do not/store z  (indicator signals)"},
        {&o.lw, "lw       0/1 do not/store w  (auxiliary signals)"},
    };
    // Stands between lw and lperf; for version 4 this moves every later row down by one.
    if (version >= 4) rows.push_back({&o.la, "la       0/1 do not/store a  (alias     signals)"});
    // Only the description depends on the version here. Both texts belong to the same field,
    // lperf.
    const char* const kind = version >= 4 ? "performance indicators" : "protected signals";
    rows.push_back({&o.lperf, std::string("lperf    0/1 do not/store ") + kind});
    rows.push_back({&o.levent, "levent   0/1 do not/store event point"});
    // Without these two rows, lform directly follows levent in a version 0 file.
    if (version >= 1) {
        rows.push_back({&o.lres, "lres     0/1 do not/store results on result file"});
        rows.push_back({&o.lshare, "lshare   0/1 do not/store info data for shared memory on dsshare.txt"});
    }
    // Last in every version, but at a changing place: row 10 for version 0, row 12 for 1 to 3, row
    // 13 for 4.
    rows.push_back({&o.lform, "lform    0/1 ASCII/Matlab-binary storage format of results\n"
                              "              (for simulation/linearization; not for trimming)"});
    return rows;
}

// The counterpart of setRows: the values come out in row order, so giving them back to setRows
// with rows of the same version restores the settings.
std::vector<double> rowValues(std::span<const FileRow> rows) {
    std::vector<double> values;
    // The generic lambda is compiled for both pointer types. An int fits a double exactly, so
    // nothing is lost on the way.
    for (const FileRow& row : rows)
        values.push_back(std::visit([](const auto* value) { return double(*value); }, row.value));
    return values;
}

// For example, 2.9 gives 2, -2.9 gives -2 and 1e300 gives INT_MAX.
int wholeNumber(double value) {
    // NaN is sorted out first, because clamp would let it through and its conversion to int is
    // undefined. The limits are applied while the value is still a double, since a cast of one
    // that is too large is undefined as well.
    return std::isnan(value) ? 0 : int(std::clamp<double>(value, INT_MIN, INT_MAX));
}

// The two overloads let setRows use one lambda: the type of the target decides whether the value
// is cut to a whole number or stored as it is.
static void set(int& target, double value) { target = wholeNumber(value); }
static void set(double& target, double value) { target = value; }

// Values beyond the last row are ignored. The rows are const, but what they point to is not, so
// this changes the settings struct itself.
void setRows(std::span<const FileRow> rows, const std::vector<double>& values) {
    // The shorter of the two lists ends the loop. An empty list, as from a matrix that the file
    // lacks, therefore changes nothing.
    for (size_t i = 0; i < rows.size() && i < values.size(); i++)
        std::visit([&](auto* target) { set(*target, values[i]); }, rows[i].value);
}

// Column 1 is what setKind in read_input.cpp interprets, and the columns are those of the matrix
// initialValue, so text and code have to change together. The text starts with a line break,
// carries its own # signs and ends without a line break. The two literals are joined by the
// compiler and leave no gap. The extern declaration in the header is needed, as a const at
// namespace scope would otherwise be local to this file.
const char* const initialVariablesComment = R"(
# Matrix with 6 columns defining the initial value calculation
# (columns 5 and 6 are not utilized for the calculation but are
#  reported by qarvion via qarvion -i for user convenience):
#
# column 1: Type of initial value
#           = -2: special case: for continuing simulation (column 2 = value)
#           = -1: fixed value (column 2 = fixed value)
#           =  0: free value, i.e., no restriction (column 2 = initial value)
#           >  0: desired value (column 1 = weight for optimization
#                                column 2 = desired value)
#                 use weight=1, since automatic scaling usually
#                 leads to equally weighted terms
# column 2: fixed, free or desired value according to column 1.
# column 3: Minimum value (ignored, if Minimum >= Maximum).
# column 4: Maximum value (ignored, if Minimum >= Maximum).
#           Minimum and maximum restrict the search range in initial
#           value calculation. They might also be used for scaling.
# column 5: Category of variable.
#           = 1: parameter.
#           = 2: state.
#           = 3: state derivative.
#           = 4: output.
#           = 5: input.
#           = 6: auxiliary variable.
# column 6: Data type of variable and flags according to dsBaseType
#  <value>&3= 0: real.
#  <value>&3= 1: boolean.
#  <value>&3= 2: integer.
#
# Initial values are calculated according to the following procedure:
#
# - If parameters, states and inputs are FIXED, and other variables
#   are FREE, no special action takes place (default setting).
#
# - If there are only FIXED and FREE variables and the number of
#   FREE parameters, states and inputs is IDENTICAL to the number of
#   FIXED state derivatives, outputs and auxiliary variables, a non-linear
#   equation is solved to determine a consistent set of initial conditions.
#
# - In all other cases the following optimization problem is solved:
#      min( sum( weight(i)*( (value(i) - DESIRED(i))/scale(i) )^2 ) )
#   under the constraint that the differential equation is fulfilled
#   at the initial time. In most cases weight(i)=1 is sufficient, due
#   to the automatic scaling (if DESIRED(i) is not close to zero,
#   scale(i) = DESIRED(i). Otherwise, the scaling is based on the
#   nominal value (and maybe minimum and maximum values given in )"
                                            R"(
#   column 3 and 4). If these values are zero, scale(i)=1 is used).
#)";
