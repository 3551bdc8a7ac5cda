/*
 * Turns the command line into an Options value and holds the two help texts. readOptions walks the
 * words that begin with '-', letter by letter, and a Parser fills its Options through flag or, for
 * letters with a value, argument. A mistake does not stop the walk and is not printed here: it is
 * stored in options.complaint, which the caller has to look at before acting on the rest. The
 * words after the options become the file names.
 */
#include "driver/options.h"
#include "messages/log.h"
#include "messages/text_format.h"
#include <cstring>

namespace {

struct Parser {
    Options options;
    // Counts calls of choose, not different actions: "-ss" gives 2 and is refused just like "-st".
    int actions = 0;
    std::string program;

    void complain(const std::string& text) {
        // Tests whether a complaint is present, not whether it has any text, so the first one
        // stays in either case.
        if (!options.complaint) options.complaint = text;
    }
    void choose(Action action) {
        options.action = action;
        actions++;
    }
    // Both multi-run letters count as an action as well, so "-sm" gives 2 and ends in a complaint.
    void chooseMultiRun(bool quiet) {
        choose(Action::simulate);
        options.multiRun = true;
        options.quiet |= quiet;
    }
    bool flag(char letter);
    void argument(char letter, const char* value);
};

}    // namespace

// Letters that take the next word as their value. They are looked up before flag is asked, so each
// needs its case in Parser::argument.
static const char lettersWithArgument[] = "N123cdfuw";

bool Parser::flag(char letter) {
    switch (letter) {
    case 'e': choose(Action::examples); return true;
    case 'h': choose(Action::usage); return true;
    case 'i': choose(Action::writeInput); return true;
    case 'l': choose(Action::linearize); return true;
    case 's': choose(Action::simulate); return true;
    case 't': choose(Action::trim); return true;
    case 'm': chooseMultiRun(false); return true;
    case 'M': chooseMultiRun(true); return true;
    // The assignment itself yields true, which tells readOptions that the letter is known.
    case 'R': return options.rowsPerPoint = true;
    case 'b': return options.binary = true;
    case 'n': return options.defaultKinds = true;
    case 'o': return options.oldFormat = true;
    case 'p': return options.linePrefix = true;
    case 'r': return options.timerDefaults = true;
    case 'v': return options.verify = true;
    default: return false;
    }
}

void Parser::argument(char letter, const char* value) {
    if (!value) {
        // Four letters get a message that names them; for the others a complaint is still
        // recorded, so the call counts as faulty.
        const bool isNamed = std::strchr("cduw", letter);
        complain(isNamed ? clocSprintf("%s: argument for option -%c is missing.\n", program.c_str(), letter)
                         : "");
        return;
    }
    switch (letter) {
    case 'N': options.resultNumber = clocAtoi(value); break;
    case '1': options.multiInFile = value; break;
    case '2': options.multiHeaderFile = value; break;
    case '3': options.multiOutFile = value; break;
    case 'c': options.command = value; break;
    case 'd': options.defaultsFile = value; break;
    case 'f': options.finalStatesFile = value; break;
    case 'u': options.inputSignalFile = value; break;
    case 'w': options.logFile = value; break;
    }
}

Options readOptions(int argc, char** argv) {
    Parser parser;
    Options& options = parser.options;
    if (argc > 0) options.programPath = argv[0];
    parser.program = simBaseName(options.programPath);

    int next = 1;
    // The first word without '-' ends the options; an option written after a file name is taken as
    // a file name too.
    while (next < argc && argv[next][0] == '-') {
        // next already points behind the present word once the letters are read. In "-su u.mat", s
        // chooses the action and u then takes "u.mat".
        for (const char* letter = argv[next++] + 1; *letter; letter++) {
            if (std::strchr(lettersWithArgument, *letter)) {
                // The next word is taken as it is, even if it begins with '-'. With no word left,
                // argument gets a null pointer and complains.
                parser.argument(*letter, next < argc ? argv[next++] : nullptr);
                break;    // the rest of the word does not count
            }
            if (!parser.flag(*letter))
                parser.complain(clocSprintf("%s: illegal option \"%c\".\n", parser.program.c_str(), *letter));
        }
    }
    // Checked after the walk, so a complaint about a single letter takes precedence over this one.
    if (parser.actions > 1) parser.complain("only ONE of the action options \"ehilst\" is allowed.\n");
    if (next < argc) options.files.assign(argv + next, argv + argc);
    // options refers into the local parser; returning by value copies it out before parser is
    // destroyed.
    return options;
}

// Written by hand: a new letter needs its line here, and the defaults quoted must agree with the
// initial values in Options.
std::string usageText(const std::string& program) {
    return "  Usage: " + program + R"usage( [-ehilst] [-bdfoprvc] [file_in [file_out]]
         simulate, trim, linearize a model with qarvion
  Use at most ONE of the ACTION options (default: -s)
    -e       list command examples
    -h       list this command summary
    -i       generate Qarvion input file
    -l       linearize at initial value
    -s       simulate
    -t       trim (= implicit for -l,-s; initial value calculation)
    -m       multi-simulation
    -M       multi-simulation and stdout redirected to nul
    -N num   multi-simulation result files start as dsres<num>.mat  Use any of the additional options
    -1 file  set default input file for multi-simulation (default multIn.csv) #5 means file-descriptor 5
    -2 file  set default output header file for multi-simulation (default multOutHeader.csv)
    -3 file  set default output file for multi-simulation (default multOut.csv)
    -b       generate file in binary format (only for -i, -t)
    -c cmd   execute command cmd after simulation end
    -d file  use input defaults from "file"
    -f file  store final states on "file" (default: "dsfinal.txt"; no log for file="nolog" only for -s)
    -n       if -t successful, use default weights in output file (only for -t)
    -o       generate input file in old format (only for -i)
    -p       precede output lines by program name (useful for multi-processes)
    -r       generate Qarvion input file using timer defaults (only for -i)
    -u file  read input signals from "file" (default: "dsu.txt")
    -v       verify input (store complete input in "dsinver.txt")
    -w file  write log output (default: "dslog.txt"; no log for file="nolog"))usage";
}

// The extern declaration in the header gives this constant external linkage; without it a const
// pointer would be visible in this file only.
const char* const examplesText = R"(  Examples for using qarvion:

    qarvion -i                     -- generate qarvion input file dsin.txt
    qarvion -ib dsin.mat           -- generate qarvion input file dsin.mat
                                   -- in Matlab binary format
    qarvion -s                     -- simulate (read from dsin.txt and
                                   -- write on dsres.mat or dsres.txt)
    qarvion -tn dsin.txt dsin2.txt -- perform initial value calculation
                                   -- (read from dsin.txt, write to dsin2.txt)
    qarvion -s  dsin2.txt res.mat  -- perform simulation
                                   -- (read from dsin2.txt, write to res.mat)
    qarvion -s -u u.mat            -- perform simulation using input signals
                                   -- from u.mat
)";
