/*
 * Writes the rows of a run to its result file. resOpen describes the columns, sizes a buffer in
 * the precision of the file and opens it; resStoreRow picks the described signals out of a full
 * row, and resCloseAt ends the file. The state is in the ResultWriter of the current instance,
 * where isOpen decides whether storing and closing do anything. When the file fails, the text is
 * taken from the message buffer.
 */
#include "results/result_writer.h"
#include "instance/sim_instance.h"
#include "signals/result_description.h"
#include <limits>
#include <new>

static const int growingMatrix = 1;    // the second one; the first holds constants

// NaN fails both comparisons and stays NaN; 1e39 becomes the largest float, about 3.4e38.
float resClampFloat(double x) {
    const double largest = std::numeric_limits<float>::max();
    return float(x >= largest ? largest : x < -largest ? -largest : x);
}

static int reportFailure() {
    simMessage(2, amatMessageBuffer());
    return 1;
}

static void forgetFile(ResultWriter& writer) {
    // These two flags outlive the file. All else goes back to its defaults, which also frees the
    // buffers and the description.
    writer = {.resultStarted = writer.resultStarted, .reportOnSignal = writer.reportOnSignal};
}

// Opening

static bool describeColumns(ResultWriter& writer, bool indexAbscissa) {
    writer.description = sigResultDescription(writer.valueIndex, indexAbscissa);
    if (!writer.description) return false;
    try {
        const size_t n = writer.valueIndex.size();
        // Only one of the two buffers gets a size: storeRow takes the doubles when singles is
        // empty.
        if (writer.description->data[growingMatrix].type() == MatrixType::doubleMatrix)
            writer.doubles.resize(n);
        else
            writer.singles.resize(n);
        return true;
    } catch (const std::bad_alloc&) {
        simMessage(2, "Not enough storage for work arrays\n");
        return false;
    }
}

int resOpen(const std::string& path, bool indexAbscissa) {
    const OutputSettings& output = simInstance().output;
    ResultWriter& writer = simInstance().results;
    int& storeAll = simIUSER().storeAll;
    forgetFile(writer);
    writer.reportOnSignal = false;
    if (output.lres == 0) {
        storeAll = 0;
        writer.resultStarted = true;
        return 0;
    }

    if (!describeColumns(writer, indexAbscissa)) {
        forgetFile(writer);
        return 1;
    }
    storeAll = output.lw;
    if (atrajPutOpen(path, *writer.description, growingMatrix, output.lform != 0, writer.file)) {
        forgetFile(writer);
        return reportFailure();
    }
    // The file has them now.
    writer.description->name = writer.description->descriptions = writer.description->dataInfo = {};
    writer.isOpen = true;
    return 0;
}

// Rows

static int storeRow(ResultWriter& writer, const std::vector<double>& signals) {
    const std::vector<int>& index = writer.valueIndex;
    int failed;
    if (writer.singles.empty()) {
        for (size_t i = 0; i < index.size(); i++) writer.doubles[i] = signals[index[i]];
        failed = amatPutRdouble(writer.file, writer.doubles.data());
    } else {
        for (size_t i = 0; i < index.size(); i++) writer.singles[i] = resClampFloat(signals[index[i]]);
        failed = amatPutRfloat(writer.file, writer.singles.data());
    }
    return failed ? reportFailure() : 0;
}

int resStoreRow() {
    const RunState& run = simInstance().run;
    ResultWriter& writer = simInstance().results;
    // The file can be open without taking rows: resOpen opens it for any lres but 0, while rows
    // need 1.
    if (!writer.isOpen || simInstance().output.lres != 1 || run.resultState == ResultState::nothing) return 0;
    // An event gives two rows, first the one kept in run.before, then the current one. If the
    // first fails, the second is not tried.
    if (run.resultState == ResultState::rowsOfEvent && storeRow(writer, run.before.values)) return 1;
    if (storeRow(writer, run.row.values)) return 1;
    writer.resultStarted = true;
    return 0;
}

// Closing

int resCloseAt(bool patchFinal, double finalTime) {
    ResultWriter& writer = simInstance().results;
    if (!writer.isOpen) return 0;
    FinalValuePatch& patch = writer.file.patch;
    // Without a placed patch the time is ignored. The value has to be set before atrajPutClose
    // gets the file.
    if (patchFinal && patch.state == FinalValuePatch::State::placed) {
        patch.value = finalTime;
        patch.state = FinalValuePatch::State::waiting;
    }
    const int failed = atrajPutClose(writer.file, *writer.description, growingMatrix);
    // Also after a failure, so a second call finds nothing open and returns 0.
    forgetFile(writer);
    return failed ? reportFailure() : 0;
}
int resClose() { return resCloseAt(false, 0); }

// To be called after resOpen, which clears the flag.
void resReportOnSignal() { simInstance().results.reportOnSignal = true; }
