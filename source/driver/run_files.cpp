#include "driver/run_files.h"
#include "experiment/sim_input.h"
#include "platform/output_file.h"
#include "platform/paths.h"
#include "signals/signal_queries.h"
#include <filesystem>

static const char* const sideFiles[]{"dsshare.txt", "diagnostics.txt", "diagnostics_summary.txt",
                                     "eventlog.txt"};

std::string inputFile(const Options& options) {
    return options.files.empty() ? "dsin.txt" : options.files.front();
}
std::string outputFile(const Options& options, const std::string& usual) {
    return options.files.size() > 1 ? options.files[1] : usual;
}

struct RunFile {
    std::string path;
    FileKind kind;
};

static std::vector<RunFile> filesRead(const Options& options) {
    std::vector<RunFile> files;
    if (options.action != Action::writeInput) files.push_back({inputFile(options), FileKind::experiment});
    if (!options.defaultsFile.empty()) files.push_back({options.defaultsFile, FileKind::experiment});
    if (!options.inputSignalFile.empty())
        files.push_back({options.inputSignalFile, FileKind::trajectory});
    else if (sigInputCount() > 0)
        files.push_back({"dsu.txt", FileKind::trajectory});
    if (options.multiRun)
        for (const std::string& path : {options.multiInFile, options.multiHeaderFile})
            if (!path.starts_with('#')) files.push_back({path, FileKind::table});
    return files;
}

static std::vector<RunFile> filesWritten(const Options& options) {
    std::vector<RunFile> files;
    for (const char* path : sideFiles) files.push_back({path, FileKind::other});
    if (options.logFile != "nolog") files.push_back({options.logFile, FileKind::other});
    if (options.verify) files.push_back({"dsinver.txt", FileKind::experiment});
    if (options.multiRun && !options.multiOutFile.starts_with('#'))
        files.push_back({options.multiOutFile, FileKind::other});
    if (options.action == Action::writeInput) files.push_back({inputFile(options), FileKind::experiment});
    if (options.action == Action::simulate && options.finalStatesFile != "nolog")
        files.push_back({options.finalStatesFile, FileKind::experiment});

    // Without a name the experiment decides on the form of the result, and so on its name.
    if (options.files.size() < 2) return files;
    const FileKind kind = options.action == Action::trim       ? FileKind::experiment
                          : options.action == Action::simulate ? FileKind::trajectory
                                                               : FileKind::other;
    files.push_back({options.files[1], kind});
    return files;
}

// Without a name on the command line there are two, as the experiment decides on the form.
static std::vector<std::string> possibleResults(const Options& options) {
    const bool isSimulation = options.action == Action::simulate && !options.multiRun;
    const bool linearizes = options.action == Action::linearize;
    if (!isSimulation && !linearizes && options.action != Action::trim) return {};
    if (options.files.size() > 1) return {options.files[1]};
    if (linearizes) return {"dslin.txt", "dslin.mat"};
    return {"dsres.txt", "dsres.mat"};
}

// Which one it is. Nothing: there will be none, or only the run can tell.
static std::string expectedResult(const Options& options) {
    if (options.files.size() > 1) return options.files[1];
    if (options.action == Action::trim) return options.binary ? "dsres.mat" : "dsres.txt";
    SimInput experiment;
    std::error_code error;
    const bool isPipe = !std::filesystem::is_regular_file(inputFile(options), error);
    if (isPipe || aqarvionRead(inputFile(options), experiment)) return "";
    const std::string form = experiment.output.lform ? ".mat" : ".txt";
    if (options.action == Action::linearize) return "dslin" + form;
    return experiment.output.lres ? "dsres" + form : "";
}

static std::string busyComplaint(const Options& options) {
    std::string busy;
    for (const std::string& path : possibleResults(options))
        if (isWrittenElsewhere(path) && path == expectedResult(options)) busy = path;
    const std::string& table = options.multiOutFile;
    if (options.multiRun && !table.starts_with('#') && isWrittenElsewhere(table)) busy = table;
    return busy.empty() ? "" : busyText(busy) + '\n';
}

std::string overwriteComplaint(const Options& options, const std::string& path, FileKind kind) {
    for (const RunFile& input : filesRead(options))
        if (input.kind != kind && sameFile(path, input.path))
            return "File \"" + path + "\" is an input of this call and would be written over.\n";
    return "";
}
std::string overwriteComplaint(const Options& options) {
    for (const RunFile& output : filesWritten(options))
        if (std::string text = overwriteComplaint(options, output.path, output.kind); !text.empty())
            return text;
    return busyComplaint(options);
}

static bool isRead(const Options& options, const std::string& path) {
    for (const RunFile& input : filesRead(options))
        if (sameFile(path, input.path)) return true;
    // Whether the model has inputs is not known yet.
    return sameFile(path, inputFile(options)) || sameFile(path, "dsu.txt");
}

void removeStaleFiles(const Options& options) {
    const std::vector<std::string> results = possibleResults(options);
    for (const std::string& path : results) {
        const bool isLog = sameFile(path, options.logFile) && path != expectedResult(options);
        if (!isLog && !isRead(options, path)) removeOutput(path);
    }
    if (options.action == Action::writeInput) return;
    for (const char* path : sideFiles)
        if (!sameFile(path, options.logFile) && !isRead(options, path)) removeOutput(path);
}
