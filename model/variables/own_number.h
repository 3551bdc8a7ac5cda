#pragma once
#include <stdexcept>
#include <string>

// Numbers under which the model keeps something for one component. Another component with one of them would
// spoil its results without a message, so it is refused.
enum class Numbered { relation, table, nonlinearSystem, whenClause, delay };
void claim(Numbered what, int first, int count);
int claimNext(Numbered what);
std::string numberedName(Numbered what, int number);    // with its owner

// A number that a component owns. Only OwnNumber gives it.
template <Numbered what> class Owned {
public:
    operator int() const { return number; }

private:
    template <Numbered, int> friend class OwnNumber;
    explicit Owned(int number) : number(number) {}
    int number;
};
using RelationNumber = Owned<Numbered::relation>;

template <Numbered what, int count = 1> class OwnNumber {
public:
    OwnNumber(int first) : first(first) { claim(what, first, count); }
    operator int() const { return first; }
    operator Owned<what>() const { return Owned<what>(first); }
    Owned<what> operator[](int place) const {
        if (place < 0 || place >= count) throw std::logic_error("A component uses a number beyond its own");
        return Owned<what>(first + place);
    }

private:
    const int first;
};
template <int count> using OwnRelations = OwnNumber<Numbered::relation, count>;
template <int count> using OwnTables = OwnNumber<Numbered::table, count>;
using OwnRelation = OwnRelations<1>;
using OwnTable = OwnTables<1>;

// What a component has without a number that anybody sees: const OwnDelay ofGear;
template <Numbered what> class Own {
public:
    Own() : number(claimNext(what)) {}
    operator int() const { return number; }

private:
    const int number;
};
using OwnClause = Own<Numbered::whenClause>;
using OwnDelay = Own<Numbered::delay>;
