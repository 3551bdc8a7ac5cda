/*
 * Writes the data and the progress of a search for initial values to the log, and tells from the
 * trace bits whether that is wanted. ivpPrintData gives a full dump as commented matrices,
 * ivpPrintTable a short table with tuners and residues side by side. Both just read the IvpData
 * and print whatever the last evaluation left there; whether to call them is up to the caller, who
 * can ask ivpTraces.
 */
#include "initial/initial_report.h"
#include "instance/sim_instance.h"
#include "matrixfile/put.h"
#include "messages/text_format.h"
#include <algorithm>
#include <cmath>

using Values = std::vector<double>;
using Names = std::vector<std::string>;

// Follows the pointers at the time of the call, so the result is a copy of what the model holds at
// that moment. None of them may be null.
static Values valuesAt(const auto& pointers) {
    Values values;
    for (const double* pointer : pointers) values.push_back(*pointer);
    return values;
}

void ivpPrintData(const IvpData& ivp) {
    simMessage(0, "\nInitial value data structure:\n\n");
    simMessage(0, clocSprintf("  number of tuners           : %d\n  number of residue equations: %d\n"
                              "  number of desired values   : %d\n\n",
                              ivp.nTuner(), ivp.nResidue(), ivp.nDesired()));
    AmatPutFile log;
    // If the stream cannot be attached, the counts above are all that appears, and the caller is
    // not told.
    if (amatPutAttach(simInfoStream(), "????", log)) return;
    const auto print = [&](const char* what, const char* name, const Values& values, const Names& rows) {
        simMessage(0, std::string("\n... ") + what + ":\n");
        // Every vector is written as one column. The desired outputs have no names in IvpData, so
        // they come with empty rows and get 0 as the last argument.
        amatPutMatrixCommented(log, {name, int(values.size()), 1, values}, "", {rows.begin(), rows.end()},
                               rows.empty() ? 0 : 4);
    };

    print("Initial tuner values", "tuner", ivp.tuner, ivp.tunerNames);
    print("Magnitude of Tuners for optimization", "tunerScale", ivp.tunerScale, ivp.tunerNames);
    print("Tuner weights for optimization", "tunerWeight", ivp.tunerWeight, ivp.tunerNames);
    print("Desired tuner values for optimization", "desiredTuner", ivp.desiredTuner, ivp.tunerNames);
    print("Minimum tuner values for optimization", "tunerMin", ivp.tunerMin, ivp.tunerNames);
    print("Maximum tuner values for optimization", "tunerMax", ivp.tunerMax, ivp.tunerNames);

    // These are read from the model itself, so they mean something only after an evaluation; the
    // optimiser's report therefore calls this after its first one.
    print("Initial values of FIXED explicit solvable variables (der(x), y)", "fixedOutputPointer",
          valuesAt(ivp.fixedOutputPointer), ivp.residueNames);
    print("Magnitude of FIXED explicit solvable variables", "residueScale", ivp.residueScale,
          ivp.residueNames);
    print("Required values of FIXED explicit solvable variables", "fixedOutput", ivp.fixedOutput,
          ivp.residueNames);
    print("Initial residue values", "residue", ivp.residue, ivp.residueNames);

    print("Initial values of DESIRED explicit solvable variables (der(x), y)", "desiredOutputPointer",
          valuesAt(ivp.desiredOutputPointer), {});
    print("Pre-defined values of DESIRED explicit solvable variables", "desiredOutput", ivp.desiredOutput,
          {});
    print("Magnitude of DESIRED explicit solvable variables for optimization", "outputScale", ivp.outputScale,
          {});
    print("Weights of DESIRED explicit solvable variables", "outputWeight", ivp.outputWeight, {});
}

// The heading counts too, so a column is never narrower than its title, even without any names: at
// least 6 for the tuners and 13 for the residues.
static int columnWidth(const Names& names, const std::string& heading) {
    return int(std::max(heading.size(), size_t(amatLongestRow({names.begin(), names.end()}))));
}

void ivpPrintTable(const IvpData& ivp, bool withCriterion) {
    const std::string tuners = "tuners", residues = "residues from";
    const int tunerWidth = columnWidth(ivp.tunerNames, tuners);
    const int residueWidth = columnWidth(ivp.residueNames, residues);

    const std::string header = clocSprintf("    %-*s    values      |tuner-initial| | %-*s  residue values\n",
                                           tunerWidth, tuners.c_str(), residueWidth, residues.c_str());
    simMessage(0, header);
    // The header's size includes its line break. Four blanks and size - 3 dashes make the rule end
    // two characters beyond the heading's text.
    simMessage(0, "    " + std::string(header.size() - 3, '-') + '\n');
    // Tuner and residue in one row have nothing to do with each other but their index. With 3
    // tuners and 2 residues the third row ends after the bar. The solvers are chosen only where
    // there are at least as many tuners as residues, so no residue is left out there.
    for (int i = 0; i < ivp.nTuner(); i++) {
        // The second number is the distance from desiredTuner, which holds the value that the
        // experiment's table gave.
        std::string row = clocSprintf("    %-*s %14.6e %14.6e  |", tunerWidth, ivp.tunerNames[i].c_str(),
                                      ivp.tuner[i], std::abs(ivp.tuner[i] - ivp.desiredTuner[i]));
        if (i < ivp.nResidue())
            row += clocSprintf("  %-*s %14.6e", residueWidth, ivp.residueNames[i].c_str(), ivp.residue[i]);
        simMessage(0, row + '\n');
    }
    if (withCriterion) simMessage(0, clocSprintf("    scaled criteria = %e\n", ivp.criterion));
}

// One common bit is enough, so callers can join several kinds of trace with |.
bool ivpTraces(int bits) { return simIUSER().trace & bits; }
