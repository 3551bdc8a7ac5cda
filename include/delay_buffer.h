#pragma once

// The recent history of a signal.
struct DelayBuffer {};
