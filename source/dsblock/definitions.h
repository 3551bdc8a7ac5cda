#pragma once
#include "signals/signal_table.h"

// Variables on their way from the model into the table of signals. Each is counted against the numbers that
// the model announced. After the first failure, which prints a message, all others are ignored.

struct SignalDefinitions {
    std::array<int, 7> signals{}, elements{};    // announced, by the groups X, U, Y, Z, W, D and the aliases
    std::array<int, 7> definedSignals{}, definedElements{};
    bool failed = false;
};
struct ParameterDefinitions {
    int parameters = 0, elements = 0;
    int definedParameters = 0, definedElements = 0;
    bool failed = false;
};

// 1 in place of 0 for a failure; the checks tell whether all that was announced is there.
int BLO3PSTART(int parameters, int elements, int stringParameters);
int BLO3SSTART(const std::array<int, 7>& signals, const std::array<int, 7>& elements);
int BLO3PCHK();
int BLO3SCHK();

void BLO3PD(std::string_view name, std::string_view description, const Dimensions& dims = {});
void BLO3PS(std::string_view name, std::string_view value);
void BLO3PFL(int flags);    // of the last definition

void BLO3SX(std::string_view name, std::string_view description);    // a state
void BLO3SD(std::string_view name, std::string_view description);    // a state derivative
void BLO3SU(std::string_view name, std::string_view description);
void BLO3SY(std::string_view name, std::string_view description);
void BLO3SW(std::string_view name, std::string_view description);
void BLO3TZ(std::string_view name, std::string_view description, const Dimensions& dims);

// Aliases name an element, from 1, of a group; typ is Group + 1.
void BLO3SA(std::string_view name, std::string_view description, int typ, int index, int sign);
void BLO3TA(std::string_view name, std::string_view description, const Dimensions& dims, int typ, int first,
            int sign);
void BLO3SAN(std::string_view name, std::string_view description, std::string_view referenceName, int sign);

void blo3co(double value);    // the last definition is a constant
void BLO3SFL(int flags);
