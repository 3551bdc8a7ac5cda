#include "wheels/contact.h"

const WheelNumbers& numbersOfWheel(int wheel) {
    static constexpr WheelNumbers numbers[] = {{{4, 8}, {2, 10}, 51, 78, 102},
                                               {{3, 9}, {1, 11}, 48, 79, 104},
                                               {{6, 10}, {5, 12}, 62, 80, 106},
                                               {{5, 11}, {4, 13}, 55, 81, 108}};
    return numbers[wheel - 1];
}
