#pragma once
#include "model_description.h"
#include <array>

// What a model says of itself before it declares its variables.
struct ModelInformation {
    std::array<int, 3> INFO{};    // model type, step events, analytic Jacobian
    std::array<int, 8> SIG{};     // numbers of signals
    std::array<int, 20> DIM{};    // lengths of vectors
    int stringParameters = 0;
};
namespace Info {
enum { modelType, stepEvents, analyticJacobian };
}
namespace Sig {
enum { X, U, Y, Z, W, parameters, aliases, aliasElements };
}
namespace Dim {
enum { X, U, Y, Z, W, DP, IP, LP, DUSER, IUSER, LUSER, F_1, F_2 };    // F_1: the derivatives
}

ModelInformation modelInformation(const ModelDescription&);

// 1, after a message about the first value that cannot be.
int checkInformation(const ModelInformation&, const std::string& blockName);
