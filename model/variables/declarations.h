#pragma once
#include "model_description.h"
#include "text_memory.h"
#include "variables/variables.h"
#include <map>
#include <vector>

// Its code holds the data type and attributes: the first ones of a ModelVariableRecord.
inline constexpr uint16_t typeBits = 3, discreteBit = 64, loadBit = 128;

// What is stored of a variable. A start takes as long as the memory that it touches, so this is small: names
// are put together when somebody asks for them.
struct Declaration {
    const char* name;
    const char* description;
    Variable* variable;    // none when it is only a further name
    int32_t component;
    int32_t index;    // in the vector of its kind; of an alias, the declaration of the variable that it names
    uint16_t code;
    Kind kind;
    bool isConstant;
    bool isSettled : 1;          // keeps its value from the start of a run on
    bool startIsComputed : 1;    // of a state
    uint8_t row, column;
    uint8_t order : 4, described : 4;    // how often name and description are to be derived
};

// What the runtime is to remember of a variable. The components say it before they are bound.
Remembered& remembered(const Variable& variable);

// Takes the declarations of all components that are constructed while it lives.
struct Declarations {
    Declarations();
    ~Declarations();
    static const Declarations& latest();

    // While a model runs, the names are its own, also when those of another one were made later.
    class InUse {
    public:
        explicit InUse(Declarations&);
        ~InUse();
        InUse(const InUse&) = delete;

    private:
        Declarations* const before;
    };

    // The vectors of the model, one for each Kind: their start values, and where they are from now on.
    std::vector<double> startValues(Kind kind) const;
    void bind(const std::array<double*, 7>& vectors);

    // Both for variables[i], once the vectors are bound. The texts of a record live as long as the
    // declarations.
    ModelVariableRecord record(size_t i) const;
    double value(size_t i) const;

    struct Limits {
        size_t variable;
        double min, max, nominal;
    };
    struct Holder {
        const char* name;
        int32_t holder;
        int32_t number = 0;                // among several of this name
        size_t first = 0;                  // its variables begin here
        Stored stored = Stored::always;    // and all that it holds
    };
    std::vector<Declaration> variables;
    std::vector<double> starts;    // one for each variable; an alias has its sign here
    std::vector<Limits> limits;    // of the few variables that have some
    std::vector<Holder> components{{"", 0}};
    struct Path {
        int32_t component = 0;
        size_t length = 0;
        std::string text;    // and a name behind it
    };
    mutable Path latestPath;    // most variables follow another one of their component
    mutable TextMemory texts;
    std::vector<Kept*> kept;
    std::map<std::pair<Numbered, int>, int32_t> owners;    // components, of numbers
    struct Clash {
        Numbered what;
        int number;
        int32_t component;    // that wants it, too
    };
    std::vector<Clash> clashes;
    void refuseClashes() const;       // when all components stand, so that it can say which number is free
    int last(Numbered what) const;    // the highest of these numbers
    int count(Numbered what) const;
    std::vector<std::function<void(bool anew)>> tables;
    void readTables(bool anew) const;           // behind the parameters; anew: their data may be others
    std::map<size_t, Remembered> remembered;    // by variable, of those that have some
    struct Copy {
        size_t declaration;
        const Variable* variable;
        double factor = 1;
        const double* from = nullptr;
        double* to = nullptr;
    };
    std::vector<Copy> handedOn, followers;    // of what is settled, and of what moves

    // The component under construction, and what its holder says of it.
    int32_t component = 0;
    Given given = computed();
    Role role = Role::moving;
    Declaration& add(const Declaration& declaration, double start);
    const Declaration& connect(const Variable& name, const Variable& variable, double sign);
    void name(const Label& label, Description description, const Variable& variable, double sign);
    void nameAll(int32_t component);
    void name(const Label& label, Description description, double constant, bool isBoolean);
    void copy(const Label& label, Description description, const Variable& variable, double factor);
    void handOn(const Variable& variable);
    bool isConstant(const Variable& variable) const;
    void handOver() const;    // the copies of what is settled, once the parameters stand
    void move() const;        // the others, with the outputs

private:
    void name(Declaration further, size_t variable, double sign);
    const Declaration& connect(size_t name, size_t variable, double sign);
    double sign(size_t i) const;        // against the variable that it names
    std::array<double*, 7> places{};    // of the vectors
    Declarations* const before;         // taken up again at the end of this one
};
