/*
 * Works out from the options which files a call reads and writes, before they are touched, and
 * guards them against each other. filesRead and results give each path with its kind;
 * overwriteComplaint compares them and returns the reason for a refusal, while removeStaleFiles
 * deletes what an earlier run left under the names of the coming outputs. The lists have to follow
 * what the run really opens: a file left out of them is not protected.
 */
#include "driver/run_files.h"
#include "experiment/sim_input.h"
#include "platform/output_file.h"
#include "platform/paths.h"
#include "signals/signal_queries.h"
#include <filesystem>

// For Action::writeInput this is the file to be written, which is why filesRead leaves it out and
// otherOutputs adds it.
std::string inputFile(const Options& options) {
    return options.files.empty() ? "dsin.txt" : options.files.front();
}
std::string outputFile(const Options& options, const std::string& usual) {
    return options.files.size() > 1 ? options.files[1] : usual;
}

// Three or more file names rule a run out, as there is one input and one output. results and
// removeStaleFiles then have nothing to do.
bool startsRun(const Options& options) {
    const bool isRun = options.action == Action::simulate || options.action == Action::linearize ||
                       options.action == Action::trim;
    return isRun && !options.complaint && options.files.size() < 3;
}

// The kind decides whether an output may replace an input at the same path.
struct RunFile {
    std::string path;
    FileKind kind;
};

// Fixed names that no option changes. They are checked as outputs and also removed as stale.
static std::vector<RunFile> sideFiles() {
    return {{"dsshare.txt", FileKind::matrices},
            {"diagnostics.txt", FileKind::other},
            {"diagnostics_summary.txt", FileKind::other},
            {"eventlog.txt", FileKind::other}};
}

static std::vector<RunFile> filesRead(const Options& options) {
    std::vector<RunFile> files;
    if (options.action != Action::writeInput) files.push_back({inputFile(options), FileKind::experiment});
    if (!options.defaultsFile.empty()) files.push_back({options.defaultsFile, FileKind::experiment});
    // A named signal file counts even if the model has no inputs; the usual one counts only if it
    // has some.
    if (!options.inputSignalFile.empty())
        files.push_back({options.inputSignalFile, FileKind::trajectory});
    else if (sigInputCount() > 0)
        files.push_back({"dsu.txt", FileKind::trajectory});
    // Paths with '#' stand for open descriptors, so there is no file to protect.
    if (options.multiRun)
        for (const std::string& path : {options.multiInFile, options.multiHeaderFile})
            if (!path.starts_with('#')) files.push_back({path, FileKind::table});
    return files;
}

// Without a name on the command line the experiment decides on the form of the result, and so on its name. A
// pipe can be read once only.
static std::string expectedResult(const Options& options) {
    // A trim takes its form from the -b option, so the experiment need not be read.
    if (options.action == Action::trim)
        return outputFile(options, options.binary ? "dsres.mat" : "dsres.txt");
    std::error_code error;
    // Anything but a regular file is left unread, and the initial values of OutputSettings decide
    // instead.
    const bool isFile = std::filesystem::is_regular_file(inputFile(options), error);
    const OutputSettings output = isFile ? aqarvionOutput(inputFile(options)) : OutputSettings();
    const std::string form = output.lform ? ".mat" : ".txt";
    if (options.action == Action::linearize) return outputFile(options, "dslin" + form);
    const std::optional<int> number = options.resultNumber;
    // Numbering starts behind the given one: -N 4 makes dsres5 the first result. Only this first
    // name is given, and none without -N.
    if (options.multiRun) return number ? "dsres" + std::to_string(*number + 1) + form : "";
    return output.lres ? outputFile(options, "dsres" + form) : "";
}

static std::vector<RunFile> results(const Options& options) {
    if (!startsRun(options)) return {};
    const FileKind kind = options.action == Action::trim       ? FileKind::experiment
                          : options.action == Action::simulate ? FileKind::trajectory
                                                               : FileKind::matrices;
    std::vector<RunFile> files{{expectedResult(options), kind}};
    if (options.multiRun) files.push_back({options.multiOutFile, FileKind::other});
    // Drops results that are not stored or go to a descriptor, so callers get real paths only.
    std::erase_if(files, [](const RunFile& file) { return file.path.empty() || file.path.starts_with('#'); });
    return files;
}
std::vector<std::string> resultFiles(const Options& options) {
    std::vector<std::string> paths;
    for (const RunFile& file : results(options)) paths.push_back(file.path);
    return paths;
}

// Those that another output would spoil.
static std::vector<RunFile> logAndStates(const Options& options) {
    std::vector<RunFile> files;
    if (options.logFile != "nolog") files.push_back({options.logFile, FileKind::other});
    // Other actions leave no final states, even though the option has a default name.
    if (options.action == Action::simulate && options.finalStatesFile != "nolog")
        files.push_back({options.finalStatesFile, FileKind::experiment});
    return files;
}

static std::vector<RunFile> otherOutputs(const Options& options) {
    std::vector<RunFile> files = logAndStates(options);
    for (const RunFile& file : sideFiles()) files.push_back(file);
    if (options.verify) files.push_back({"dsinver.txt", FileKind::experiment});
    if (options.action == Action::writeInput) files.push_back({inputFile(options), FileKind::experiment});
    return files;
}

static std::string holdsTwo(const std::string& path) {
    return "File \"" + path + "\" would hold two outputs of this call.\n";
}
std::string overwriteComplaint(const Options& options, const std::string& path, FileKind kind) {
    // Outputs of these two kinds are also checked under the name that unfinishedFile gives, not
    // just under their own.
    const bool isWhole = kind == FileKind::experiment || kind == FileKind::matrices;
    const auto beginsIn = [&](const std::string& file) {
        return isWhole && !file.empty() && sameFile(unfinishedFile(path), file);
    };
    // The same path is allowed if the kinds agree: "-t dsin.txt dsin.txt" replaces an experiment
    // by an experiment. With -s a trajectory would replace it, and the call is refused if a result
    // is to be stored.
    for (const RunFile& input : filesRead(options))
        if ((input.kind != kind && sameFile(path, input.path)) || beginsIn(input.path))
            return "File \"" + input.path + "\" is an input of this call and would be written over.\n";
    return beginsIn(options.logFile) ? holdsTwo(options.logFile) : "";
}
std::string overwriteComplaint(const Options& options) {
    // A device or pipe can take several outputs, so sharing one is no conflict. A path that does
    // not exist yet is not a device.
    const auto isDevice = [](const std::string& path) {
        std::error_code error;
        return std::filesystem::exists(path, error) && !std::filesystem::is_regular_file(path, error);
    };
    const std::vector<RunFile> ofRun = results(options);
    // First each output against the inputs, then below the results against the log and the final
    // states. The first conflict found is the one reported.
    for (const std::vector<RunFile>& outputs : {ofRun, otherOutputs(options)})
        for (const RunFile& output : outputs)
            if (std::string text = overwriteComplaint(options, output.path, output.kind); !text.empty())
                return text;
    for (const RunFile& result : ofRun)
        for (const RunFile& other : logAndStates(options))
            if (sameFile(result.path, other.path) && !isDevice(result.path)) return holdsTwo(result.path);
    return "";
}

static bool isRead(const Options& options, const std::string& path) {
    for (const RunFile& input : filesRead(options))
        if (sameFile(path, input.path)) return true;
    // Whether the model has inputs is not known yet.
    return sameFile(path, inputFile(options)) || sameFile(path, "dsu.txt");
}

// Without a name on the command line those of both forms.
static std::vector<std::string> staleFiles(const Options& options) {
    std::vector<std::string> files;
    for (const RunFile& file : sideFiles()) files.push_back(file.path);
    // Beside an input it may be the only whole copy: a killed run can leave a mounted file half written.
    if (!isRead(options, options.finalStatesFile)) files.push_back(unfinishedFile(options.finalStatesFile));
    // A series of runs keeps its old results; only side files and unfinished final states are
    // listed.
    if (options.multiRun) return files;
    if (options.files.size() > 1)
        files.push_back(options.files[1]);
    else
        for (const char* form : {".txt", ".mat"})
            files.push_back((options.action == Action::linearize ? "dslin" : "dsres") + std::string(form));
    return files;
}
void removeStaleFiles(const Options& options) {
    if (!startsRun(options)) return;
    for (const std::string& path : staleFiles(options))
        if (!sameFile(path, options.logFile) && !isRead(options, path)) removeOutput(path);
}
