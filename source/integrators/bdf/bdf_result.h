#pragma once

// How the way to a new point ended.
enum class BdfResult {
    done,
    needsMatrix,    // the corrector diverged; the matrix from an earlier step may be the reason
    diverged,
    singular,
    residualFailed,     // not at this point
    residualStopped,    // no other point will do
    modelFailed         // nor will another call
};
