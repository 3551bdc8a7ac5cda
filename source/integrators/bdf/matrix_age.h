#pragma once

// Whether an iteration matrix fits the step: a new one is due, it belongs to this attempt or to an earlier
// one.
enum class MatrixAge { due, current, earlier };
