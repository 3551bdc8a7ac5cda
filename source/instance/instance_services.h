#pragma once
#include <cstdint>
#include <span>
#include <string>
struct SimInstance;

// What a host can ask of an instance besides running it. A call that gets an instance makes it the current
// one as long as it lasts; the others act on the current one.

// How hosts name a variable: by its category, and its number within the category, from 0.
using ValueReference = uint32_t;
constexpr ValueReference valueReference(int category, int index) {
    return uint32_t(category) << 24 | uint32_t(index);
}
constexpr int categoryOf(ValueReference reference) { return reference >> 24 & 0xf; }
constexpr int indexOf(ValueReference reference) { return reference & 0xffffff; }

// The texts of the string parameters
constexpr size_t longestText = 500;
int instStringVarsAlloc();    // from now on the host may use them; -1: it may already
void instStringVarsFree();
const char* instGetString(SimInstance*, int category, int index);                     // null: there is none
int instSetString(SimInstance*, int category, int index, const std::string& text);    // 1, or 0 if refused

// The derivatives of [xd; y] by [x; u] at the present point. They are computed when they are asked for.
void instJacobianOutdated();                      // a state, an input, a parameter or the time has changed
int instJacobianAlloc(int nx, int nu, int ny);    // -1: no memory
void instJacobianFree();
// 0, -1 no memory, -2 the model's Jacobian failed, -3 no run, -4 its evaluations failed
int instJacobianUpdate(SimInstance*);
// result: how much the unknowns change when the knowns change by `seed`. 0, 1 wrong reference, 2 no Jacobian
int instDirectionalDerivative(SimInstance*, std::span<const ValueReference> unknowns,
                              std::span<const ValueReference> knowns, const double* seed, double* result);

// Inputs that go on as polynomials between the steps of the host. Each step starts at an anchor.
int SetRealInputDerivatives(SimInstance*, std::span<const ValueReference> inputs, const int* orders,
                            const double* values);    // 1, or 0 if one cannot be stored
int instInputDerivativeSet(int order, SimInstance*, int input, double value);    // 0, or -1 if refused
void instInputDerivativesAnchor(SimInstance*, double time);
void instInputDerivativesFree(SimInstance*);

// First derivatives of outputs, from their change since the previous output point; without a run 0.
void instKeepOutputs();                // before the run goes on to the next one
void integKeepStepValues(double T);    // before the last step on the way there, at T
int GetRealOtuputDerivatives(SimInstance*, std::span<const ValueReference> outputs, const int* orders,
                             double* values);    // 1, or 0 where the model can't be evaluated
