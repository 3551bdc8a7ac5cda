/*
 * Reads a whole file against a list of expected matrices and looks up names in text matrices.
 * amatReadAll checks the list itself, reads the matrices in the order of the file, and compares
 * presence and sizes at the end, when matrices stored later are known as well. The found flags
 * carry the outcome from reading to the final check, and the first failure ends the work.
 * amatFindNames stands apart and needs no file.
 */
#include "matrixfile/get.h"
#include "messages/text_format.h"
#include <algorithm>
#include <string_view>
#include <unordered_map>

using Equal = AmatReadSpec::Equal;

// What the caller demands must make sense.
static int checkRequest(const AmatGetFile& file, const std::vector<AmatReadSpec>& specs) {
    // Runs before anything is read, so a senseless list leaves its matrices untouched.
    for (size_t i = 0; i < specs.size(); i++) {
        const AmatReadSpec& m = specs[i];
        const struct {
            const char *count, *dimension;
            Equal equal;
            int value, index;
        } sides[] = {{"nrow", "rowDim", m.rowDim, m.matrix.nrow, m.rowIndex},
                     {"ncol", "colDim", m.colDim, m.matrix.ncol, m.colIndex}};
        for (const auto& side : sides) {
            if (side.equal == Equal::free) continue;
            const std::string start =
                clocSprintf("Programming error detected when reading file \"%.400s\":\n", file.path.c_str());
            // A side is either given as a number or tied to another matrix, not both; 0 means no
            // number was given.
            if (side.value != 0)
                return amatFailed(
                    5, start + clocSprintf("Function amatReadAll is called with m[%d].matrix.%s = %d (!= "
                                           "0),\nalthough m[%d].%s > 0. This is not allowed.\n",
                                           int(i), side.count, side.value, int(i), side.dimension));
            // checkFound uses the index without a further test. A matrix may refer to itself:
            // rowDim = columns with its own index demands a square one.
            if (side.index < 0 || side.index >= int(specs.size()))
                return amatFailed(
                    5, start + clocSprintf("Index rowIndex/colIndex (= %d) stored in %d-th matrix "
                                           "\"%.400s\"\nis not in the required range 0 <= Index < %d.\n",
                                           side.index, int(i), m.matrix.name.c_str(), int(specs.size())));
        }
    }
    return 0;
}

static int readMatrices(AmatGetFile& file, std::vector<AmatReadSpec>& specs) {
    for (;;) {
        bool atEnd;
        const std::optional<std::string> name = amatGetNextName(file, atEnd);
        // No name has two causes: the regular end of the file, or a header that cannot be read.
        if (!name) return atEnd ? 0 : 4;
        // The first entry of that name is taken, so a second one in the list would never be found.
        const auto spec = std::find_if(specs.begin(), specs.end(),
                                       [&](const AmatReadSpec& m) { return m.matrix.name == *name; });
        if (spec == specs.end())
            return amatFailed(5, clocSprintf("Matrix \"%.400s\" is not expected on file \"%.400s\".\n",
                                             name->c_str(), file.path.c_str()));
        const int result = amatGetNext(file, spec->matrix);
        // Result 1, a matrix without elements, is no failure here; it only counts as not found,
        // which matters if it is required.
        if (result > 1) return 5;
        // If a name occurs twice on file, the later matrix decides: an empty one sets found back
        // to false.
        spec->found = result == 0;
    }
}

static int sizesDiffer(const AmatGetFile& file, const AmatMatrix& m, const char* side,
                       const AmatMatrix& other, const char* otherSide) {
    return amatFailed(
        5, clocSprintf("Error when reading matrix \"%.100s(%d,%d)\" from file \"%.400s\",\nbecause %.100s "
                       "dimension does not agree with %.100s dimension of\nmatrix \"%.100s(%d,%d)\".\n",
                       m.name.c_str(), m.nrow, m.ncol, file.path.c_str(), side, otherSide, other.name.c_str(),
                       other.nrow, other.ncol));
}

static int checkFound(const AmatGetFile& file, const std::vector<AmatReadSpec>& specs) {
    for (const AmatReadSpec& spec : specs) {
        const AmatMatrix& m = spec.matrix;
        if (!spec.found && spec.required)
            return amatFailed(
                5, clocSprintf("Matrix \"%.400s\" has to be present on file \"%.400s\"\nwhich is not the "
                               "case.\n",
                               m.name.c_str(), file.path.c_str()));
        // An optional matrix that is absent has no sizes to compare.
        if (!spec.found) continue;
        const struct {
            const char* side;
            Equal equal;
            int count, index;
        } sides[] = {{"row", spec.rowDim, m.nrow, spec.rowIndex},
                     {"column", spec.colDim, m.ncol, spec.colIndex}};
        for (const auto& s : sides) {
            if (s.equal == Equal::free) continue;
            const AmatMatrix& other = specs[s.index].matrix;
            // A matrix that was found needs its partner, even if the partner is not marked as
            // required.
            if (!specs[s.index].found)
                return amatFailed(
                    5, clocSprintf("Error when reading matrix \"%.400s(%d,%d)\" from file \"%.400s\",\n"
                                   "because matrix \"%.400s\" is not stored in this file (which is "
                                   "required)\n",
                                   m.name.c_str(), m.nrow, m.ncol, file.path.c_str(), other.name.c_str()));
            const bool rows = s.equal == Equal::rows;
            // If the other matrix is X(10,3), Equal::rows demands a count of 10 and Equal::columns
            // one of 3, whichever side of m is tied.
            if (s.count != (rows ? other.nrow : other.ncol))
                return sizesDiffer(file, m, s.side, other, rows ? "row" : "column");
        }
    }
    return 0;
}

int amatReadAll(AmatGetFile& file, std::vector<AmatReadSpec>& specs) {
    // Lets a list be used again for another file.
    for (AmatReadSpec& spec : specs) spec.found = false;
    int result = checkRequest(file, specs);
    if (!result) result = readMatrices(file, specs);
    if (!result) result = checkFound(file, specs);
    // Reached after a failure too, so the caller cannot go on with this file.
    amatGetClose(file);
    return result;
}

int amatReadClassFile(const std::string& path, const std::string& className, const std::string& version,
                      std::vector<AmatReadSpec>& specs) {
    AmatGetFile file;
    // If opening fails the list stays as it is. Results 4 and 5 can come from opening or from
    // reading, so only the message tells which.
    const int result = amatGetOpen(path, className, version, file);
    return result ? result : amatReadAll(file, specs);
}

std::optional<std::vector<int>> amatFindNames(const AmatMatrix& known, const AmatMatrix& requested,
                                              bool mustExist) {
    const auto* names = std::get_if<std::vector<std::string_view>>(&known.data);
    const auto* wanted = std::get_if<std::vector<std::string_view>>(&requested.data);
    // The keys are views into known, which has to stay unchanged during the search. Empty names
    // are left out, and emplace keeps the first row of a repeated name: known "a", "b", "a" and
    // requested "b", "a", "x" give 1, 0, -1.
    std::unordered_map<std::string_view, int> rowOf;
    if (names)
        for (size_t i = 0; i < names->size(); i++)
            if (!(*names)[i].empty()) rowOf.emplace((*names)[i], int(i));

    std::vector<int> rows;
    // A request that holds no text gives an empty list, not the missing result that stands for an
    // unknown name.
    if (!wanted) return rows;
    for (const std::string_view name : *wanted) {
        const auto found = rowOf.find(name);
        if (found == rowOf.end() && mustExist) {
            // Only the message is of use here; the caller sees the failure by the missing result.
            amatFailed(1, clocSprintf("Name \"%.400s\" in matrix \"%.400s\" is unknown.\n",
                                      std::string(name).c_str(), requested.name.c_str()));
            return std::nullopt;
        }
        rows.push_back(found == rowOf.end() ? -1 : found->second);
    }
    return rows;
}
