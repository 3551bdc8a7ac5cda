#pragma once

// Numbers under which the model keeps something for one component. Another component with one of them would
// spoil its results without a message, so it is refused.
enum class Numbered { relation, table };
void claim(Numbered what, int first, int count);

template <Numbered what, int count = 1> class OwnNumber {
public:
    OwnNumber(int first) : first(first) { claim(what, first, count); }
    operator int() const { return first; }

private:
    const int first;
};
template <int count> using OwnRelations = OwnNumber<Numbered::relation, count>;
template <int count> using OwnTables = OwnNumber<Numbered::table, count>;
using OwnRelation = OwnRelations<1>;
using OwnTable = OwnTables<1>;
