/*
 * Looks up a table built into the program by name and hands out its matrix if it has the dimension
 * asked for.
 */
#include "tables/user_tables.h"
#include "tables/builtin_error.h"

namespace {

struct usertabTable {
    std::string name;
    int dimension;
    TableFileMatrix matrix;
};

const usertabTable& findTable(const std::string& name) {
    // Static, so the reference returned stays valid while the program runs. A matrix is given as
    // rows, columns and the values row by row: TestTable_1 begins with the rows 0, 0 and 1, 1.
    static const usertabTable usertab[] = {
        {"TestTable_1", 1, {6, 2, {0, 0, 1, 1, 2, 4, 3, 9, 4, 16, 5, 25}}},
        {"TestTable_2", 1, {4, 3, {0, 0, 0, 1, 2, 0.5, 2, 4, 1, 3, 6, 1.5}}},
        {"TestTable_3", 2, {4, 4, {0, 0, 2, 4, 0, 0, 5, 15, 1, 3, 10, 20, 2, 6, 15, 25}}},
    };
    for (const usertabTable& table : usertab)
        if (table.name == name) return table;
    builtinTableError("The table matrix \"" + name +
                      "\" was not found in the user\n"
                      "supplied function \"usertab\" on file \"usertab.c\".\n");
}

}    // namespace

const TableFileMatrix& usertabGetTable(const std::string& name, int dimension) {
    const usertabTable& table = findTable(name);
    if (table.dimension != dimension)
        builtinTableError(std::to_string(dimension) + "D-interpolation required for " +
                          std::to_string(table.dimension) + "D-table \"" + name + "\"\n");
    return table.matrix;
}
