#include "driver/run_files.h"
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
    return "";
}

static bool isRead(const Options& options, const std::string& path) {
    for (const RunFile& input : filesRead(options))
        if (sameFile(path, input.path)) return true;
    // Whether the model has inputs is not known yet.
    return sameFile(path, inputFile(options)) || sameFile(path, "dsu.txt");
}

void removeStaleFiles(const Options& options) {
    std::vector<std::string> stale(std::begin(sideFiles), std::end(sideFiles));
    if (options.files.size() > 1)
        stale.push_back(options.files[1]);
    else if (options.action == Action::linearize)
        stale.insert(stale.end(), {"dslin.txt", "dslin.mat"});
    else
        stale.insert(stale.end(), {"dsres.txt", "dsres.mat"});
    std::error_code ignored;
    for (const std::string& path : stale)
        // A device or a pipe that takes the results stays.
        if (std::filesystem::is_regular_file(path, ignored) && !isRead(options, path))
            std::filesystem::remove(path, ignored);
}
