/*
 * Stores a value for each variable that is no alias, in one vector per kind, and binds the
 * declarations to these places. records() takes the start values from there. A run points
 * parameters, derivatives, outputs and auxiliaries at the caller's block, copies states and inputs
 * in, and marks what the equations have to compute. A mark that is left after the initialization
 * shows that an equation or a start value is missing.
 */
#include "dsmodel/component_vectors.h"
#include "dsmodel/model_error.h"
#include <algorithm>
#include <set>

static std::vector<double>& of(std::array<std::vector<double>, 7>& vectors, Kind kind) {
    return vectors[int(kind)];
}

ComponentVectors::ComponentVectors(Declarations& declarations) : declarations(declarations) {
    declarations.refuseClashes();
    of(own, Kind::kept).resize(declarations.kept.size());
    // Start values are appended in the order of declaration. The place where each one lands has to
    // be its index, since records() reads it back by kind and index.
    for (size_t i = 0; i < declarations.variables.size(); i++)
        if (const Kind kind = declarations.variables[i].kind; kind != Kind::alias)
            of(own, kind).push_back(declarations.starts[i]);
    // The addresses are taken after the last push_back, which may move a vector and leave older
    // addresses dangling.
    for (size_t kind = 0; kind < own.size(); kind++) places[kind] = own[kind].data();
    declarations.bind(places);
}

// The spans point into the vectors, so these have to keep their size as long as a caller holds the
// result.
std::array<std::span<std::byte>, 3> ComponentVectors::keptBytes() {
    const auto bytes = [&](Kind kind) { return std::as_writable_bytes(std::span(of(own, kind))); };
    return {bytes(Kind::kept), bytes(Kind::state), bytes(Kind::input)};
}

int ComponentVectors::stateIndex(const Variable& variable) const {
    const std::vector<double>& states = own[int(Kind::state)];
    // The index is the distance from the first state: with 5 states, 0 to 4 pass and 5 is refused.
    const ptrdiff_t index = placeOf(variable) - states.data();
    if (index >= 0 && size_t(index) < states.size()) return int(index);
    throw std::logic_error(nameOf(variable) + " is no state");
}

std::vector<ModelVariableRecord> ComponentVectors::records() {
    std::vector<ModelVariableRecord> records;
    records.reserve(declarations.variables.size());
    // Without this a second call would list the variables twice.
    computed.clear();
    lasting.clear();
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        records.push_back(declarations.record(i));
        const Declaration& d = declarations.variables[i];
        if (d.kind == Kind::alias) continue;
        // What counts is the value that stands there now, even if it was set after the
        // declaration. The copy in declarations.starts is what refuseLateStarts compares with
        // later.
        records.back().start = declarations.starts[i] = own[int(d.kind)][d.index];
        if (records.back().isComputed) sort(d, records.back().start);
    }
    for (const auto& [variable, remembered] : declarations.remembered)
        records[variable].remembered = remembered;
    hasNewRecords = true;
    return records;
}

std::vector<ModelVariableRecord> withoutTwins(std::vector<ModelVariableRecord> records) {
    std::set<std::string_view> names;
    for (const ModelVariableRecord& r : records)
        if (!names.insert(r.name).second)
            throw std::logic_error("Two variables have the name " + std::string(r.name));
    return records;
}

// ---- The start of a run ----

// What a variable holds until an equation computes it. A Real counts as 0 till then.
static double mark(const Declaration& d) { return d.code & typeBits ? notComputed : 1.25e-300; }

// Discrete variables keep their start value in `lasting`. Of the others only those that start at 0
// get a mark. Neighbours with the same mark grow into one range: indices 4, 5 and 6 become begin 4
// and end 7, and index 8 opens the next.
void ComponentVectors::sort(const Declaration& d, double start) {
    if (d.code & discreteBit) return lasting.push_back({d.kind, d.index, start});
    if (start != 0) return;

    Computed* const last = computed.empty() ? nullptr : &computed.back();
    if (last && last->kind == d.kind && last->mark == mark(d) && last->end == d.index)
        last->end++;
    else
        computed.push_back({d.kind, d.index, d.index + 1, mark(d)});
}

void ComponentVectors::startAnew(ModelCallArguments& call) {
    const bool starts = call.instance.initCallWord && openNewParameters(call);    // from known values, too
    // This has to come before the loops below, or it would wipe out what they write to kept
    // variables.
    if (starts) std::ranges::fill(of(own, Kind::kept), 0);
    if (!initial(call)) return;
    // Repeated in every pass for which initial(call) holds. The marks are set only where the run
    // starts, so that later passes don't lose what is already computed.
    for (const Lasting& variable : lasting) places[int(variable.kind)][variable.index] = variable.start;
    for (const Computed& c : computed)
        if (starts) std::fill(places[int(c.kind)] + c.begin, places[int(c.kind)] + c.end, c.mark);
}

// The runtime takes start values with the records, and no others.
void ComponentVectors::refuseLateStarts() const {
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const Declaration& d = declarations.variables[i];
        if (d.kind != Kind::alias && own[int(d.kind)][d.index] != declarations.starts[i])
            throw std::logic_error(std::string(declarations.record(i).name) +
                                   " gets a start value after the runtime has taken it");
    }
}

// Looks for the exact mark, so a Real that is computed as 0 isn't taken for missing. Names are
// collected only after a mark is found, and missing states are reported before anything else.
void ComponentVectors::needValues() const {
    const auto isMissing = [&](const Computed& c) {
        const double* const values = places[int(c.kind)];
        return std::find(values + c.begin, values + c.end, c.mark) != values + c.end;
    };
    if (std::ranges::none_of(computed, isMissing)) return;
    const std::string states = missingOnes(true);
    throw std::logic_error(states.empty() ? "Nothing computes " + missingOnes(false) +
                                                ", or only from what is computed later"
                                          : "Nothing says where " + states + " starts");
}

// A plain copy of a missing value is missing, too.
std::string ComponentVectors::missingOnes(bool states) const {
    constexpr int shown = 5;
    std::string names;
    int count = 0;
    for (size_t i = 0; i < declarations.variables.size(); i++) {
        const Declaration& d = declarations.variables[i];
        const bool isMissing = d.kind != Kind::alias && places[int(d.kind)][d.index] == mark(d);
        // The count grows only for variables that pass both tests before it. With seven missing
        // ones the text has five names and ends with "and 2 others".
        if (!isMissing || (d.kind == Kind::state) != states || ++count > shown) continue;
        names += (count > 1 ? ", " : "") + std::string(declarations.record(i).name);
    }
    return count > shown ? names + " and " + std::to_string(count - shown) + " others" : names;
}

// ---- The vectors of the block ----

void ComponentVectors::bind(const ModelCallArguments& call) {
    // States, inputs and kept values stay in the own vectors. The other four kinds follow the
    // caller, and the declarations are bound again only if one of the addresses has moved.
    std::array<double*, 7> wanted = places;
    wanted[int(Kind::parameter)] = call.DP;
    wanted[int(Kind::derivative)] = call.F;
    wanted[int(Kind::output)] = call.Y;
    wanted[int(Kind::auxiliary)] = call.W;
    if (wanted == places) return;
    places = wanted;
    declarations.bind(places);
}

ComponentVectors::AtFixedPlace::AtFixedPlace(ComponentVectors& vectors, ModelCallArguments& call)
    : vectors(vectors), call(call), names(vectors.declarations), X(call.X), U(call.U) {
    vectors.bind(call);
    std::vector<double>&states = of(vectors.own, Kind::state), &inputs = of(vectors.own, Kind::input);
    std::copy_n(X, states.size(), states.data());
    std::copy_n(U, inputs.size(), inputs.data());
    call.X = states.data();
    call.U = inputs.data();
}
// As a destructor this also runs when the pass throws, so the caller gets his own pointers back in
// any case. States are copied out, with whatever the equations changed in them; inputs are not.
ComponentVectors::AtFixedPlace::~AtFixedPlace() {
    std::ranges::copy(of(vectors.own, Kind::state), X);
    call.X = X;
    call.U = U;
}
