/*
 * Prints a block's description as a listing: the texts of the block and of its model, the model's
 * properties, the signal counts and the vector lengths. BLO3WRM reads INFO, SIG and DIM by
 * position, so the label tables and the switch have to follow the enums in model_information.h. It
 * checks nothing and leaves the description as it is.
 */
#include "dsblock/description_print.h"
#include "messages/text_format.h"
#include "messages/unit_lines.h"

// The labels of printTexts are 29 characters long, so their values begin in column 30, counted
// from 1.
static const int valueColumn = 30;

static void printTexts(const char* heading, const DescriptiveTexts& texts) {
    termWriteLines(1, heading + texts.name);
    termWriteLong(0, "   Description text        : " + texts.description, valueColumn);
    termWriteLong(0, "   Version                 : " + texts.version, valueColumn);
    termWriteLong(0, "   Help text               : " + texts.help, valueColumn);
}

static void printNumber(const char* label, int number) {
    termWriteLine(clocSprintf("   %-32s:%8d", label, number));
}

// A type without a text of its own, such as 3, which checkInformation accepts, prints as question
// marks.
static const char* typeText(int modelType) {
    switch (modelType) {
    case 0: return "explicit Ordinary Differential Equation (ODE)";
    case 1: return "Differential Algebraic Equation (DAE)";
    case 2: return "Higher index Differential Algebraic Equation (HDAE)";
    default: return "? ? ? ? ?";
    }
}

void BLO3WRM(const BlockDescription& d) {
    const ModelInformation& m = d.information;
    const auto yesOrNo = [](int value) { return std::string(value ? "yes" : "no"); };

    printTexts("DSblock                    : ", d.block);
    termWriteLine("   Instantiation type      : " +
                  std::string(d.severalAtATime ? "Several models of DSblock can be present at the same time"
                                               : "Only one model of DSblock possible"));
    printTexts("Model                      : ", d.model);
    termWriteLine("   Model type              : " + std::string(typeText(m.INFO[0])));
    termWriteLine("   Step events             : " + yesOrNo(m.INFO[1]));
    termWriteLine("   Analytic Jacobian       : " + yesOrNo(m.INFO[2]));

    static const char* const signals[] = {"State/descriptor", "Input",     "Output",
                                          "Indicator",        "Auxiliary", "Parameter"};
    termWriteLines(1, "Number of signals");
    // SIG goes on with the two alias counts, which are not printed.
    for (int i = 0; i < 6; i++) printNumber(signals[i], m.SIG[i]);

    static const char* const vectors[] = {
        "State/descriptor   X",     "Input              U",     "Output             Y",
        "Indicator          Z",     "Auxiliary          W",     "Double  parameter  DP",
        "Integer parameter  IP",    "Logical parameter  LP",    "Double  work array DUSER",
        "Integer work array IUSER", "Logical work array LUSER", "HDAE right hand side F_1",
        "HDAE right hand side F_2", "HDAE right hand side F_3", "HDAE right hand side F_4",
        "HDAE right hand side F_5"};
    termWriteLines(1, "Dimensions of vectors");
    // DIM has 20 places; the labels cover the first 16. Entry 11 is F_1.
    for (int i = 0; i < 16; i++) printNumber(vectors[i], m.DIM[i]);

    // Covers X to W; parameters have their own heading. modelInformation counts at least one
    // state, so its results always get this heading.
    bool anySignals = false;
    for (int i = 0; i < 5; i++) anySignals |= m.SIG[i] > 0;
    if (anySignals) termWriteLines(1, "Signal definitions:");
    if (m.SIG[Sig::parameters] > 0) termWriteLines(1, "Model parameters:");
}
