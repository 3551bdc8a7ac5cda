/*
 * Unpacks the model's variable records and hands them to the definition calls and the tables of
 * start values. modelDeclareVariables defines each record and stores the values of parameters and
 * states; modelStoreStartValues later goes through the records again for start values, limits and
 * nominal values. The second pass numbers variables by position alone, so it relies on the index
 * check of the first and must get the same records.
 */
#include "dsblock/declare_variables.h"
#include "dsblock/definitions.h"
#include "messages/numbered_messages.h"
#include "signals/initial_variables.h"

// What the bits of a record say.
static const int stringParameter = 0;
// Flags of 0x62 mean kind 2, initial kind 0, constant, and attributes 1.
static int kindOf(const ModelVariableRecord& r) { return r.flags & 7; }
static int initialKindOf(const ModelVariableRecord& r) { return r.flags >> 3 & 3; }
static bool isConstant(const ModelVariableRecord& r) { return r.flags & 0x20; }
// Shares its bits with the initial kind and the constant mark, so it is meaningful for aliases
// only.
static int targetOf(const ModelVariableRecord& r) { return r.flags >> 3 & 7; }
static int attributesOf(const ModelVariableRecord& r) { return r.flags >> 6; }

static void define(const ModelVariableRecord& r) {
    switch (kindOf(r)) {
    case stringParameter: return BLO3PS(r.name, r.description);
    case Category::parameter: BLO3PD(r.name, r.description); return BLO3PFL(attributesOf(r));
    case Category::state: BLO3SX(r.name, r.description); break;
    case Category::derivative: BLO3SD(r.name, r.description); break;
    case Category::output: BLO3SY(r.name, r.description); break;
    case Category::input: BLO3SU(r.name, r.description); break;
    case Category::auxiliary: BLO3SW(r.name, r.description); break;
    case Category::alias:
        // The model counts from 0, the tables from 1. An alias has no start value; the field
        // carries its sign, and 0 counts as negative.
        BLO3SA(r.name, r.description, targetOf(r), r.index + 1, r.start > 0 ? 1 : -1);
        return BLO3SFL(attributesOf(r));
    }
    const bool mayBeConstant = kindOf(r) >= Category::output;
    // Neither this call nor the next names a signal, so both must directly follow its definition.
    if (mayBeConstant && isConstant(r)) blo3co(r.start);
    BLO3SFL(attributesOf(r));
}

int modelDeclareVariables(std::span<const ModelVariableRecord> records, BlockVectors& vectors,
                          std::vector<double>& X) {
    std::array<int, 3> next{};    // string parameters, parameters, states
    for (const ModelVariableRecord& r : records) {
        define(r);
        const int kind = kindOf(r);
        if (kind > Category::state) continue;
        // Checked before the index is used below, so values land in the order of definition: a
        // second state must have index 1.
        if (r.index != next[kind]) {
            dserrFormat(2, "Variable \"%s\" has the index %d in place of %d.\n", {}, {r.index, next[kind]},
                        {std::string(r.name)});
            return 1;
        }
        if (kind == stringParameter)
            vectors.strings[r.index] = r.description;
        else
            (kind == Category::parameter ? vectors.DP : X)[r.index] = r.start;
        next[kind]++;
    }
    return 0;
}

void modelStoreStartValues(std::span<const ModelVariableRecord> records, BlockVectors& vectors) {
    std::array<int, Category::alias> number{};
    for (const ModelVariableRecord& r : records) {
        const int kind = kindOf(r);
        if (kind == stringParameter || kind == Category::alias) continue;
        // Counted for each kind passed on, since sigSetStartValues expects numbers from 1 without
        // gaps.
        const int i = number[kind]++;
        sigSetStartValues(kind, i + 1, r.start, r.min, r.max, r.nominal, initialKindOf(r));
        // Nobody computes the constants among them.
        if (kind == Category::output) vectors.Y[i] = r.start;
        if (kind == Category::auxiliary) vectors.W[i] = r.start;
        if (kind == Category::derivative) vectors.F[i] = r.start;
    }
}
