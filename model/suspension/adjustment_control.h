/*
 * Decides which adjustments of an axle can be switched on. An axle describes in SwitchesGiven
 * which groups of switches are given, and AdjustmentControl passes the matching entry to each
 * switch when it is built.
 */
#pragma once
#include "variables/variables.h"

// Which switches of an axle are given, and which ones it hands on.
struct SwitchesGiven {
    // Kept in this order by copyOf, which fills them by position.
    Given common, frontOnly, unused;
};
// For handing the switches on to another part: the first two entries become copies, while unused
// is simply false.
constexpr SwitchesGiven copyOf(const SwitchesGiven& g) {
    return {copyOf(g.common), copyOf(g.frontOnly), false};
}

// Switches for adjustments that move during a run.
struct AdjustmentControl : Component, Settled {
    // Without an entry of its own for the spring preload, enable_9 is treated like the unused
    // switches.
    AdjustmentControl(const Name& name, const SwitchesGiven& data)
        : AdjustmentControl(name, data, data.unused) {}
    // Three groups are told apart: enable_10, 16, 19 and 21 follow common, enable_12 and the
    // anti-roll bar follow frontOnly, and enable_9 has its own entry. The component itself takes
    // unused.
    AdjustmentControl(const Name& name, const SwitchesGiven& data, const Given& springPreload)
        : Component(name, data.unused),
          enable_9("enable_9", "=true to enable adjustment 9", springPreload),
          enable_10("enable_10", "=true to enable adjustment 10", data.common),
          enable_12("enable_12", "=true to enable adjustment 12", data.frontOnly),
          enable_16("enable_16", "=true to enable adjustment 16", data.common),
          enable_19("enable_19", "=true to enable adjustment 19", data.common),
          enable_21("enable_21", "=true to enable adjustment 21", data.common),
          enableARBdisconnect("enableARBdisconnect", "=true to disconnect the anti-roll bar",
                              data.frontOnly) {}

    Boolean enable_9, enable_10, enable_12, enable_16, enable_19, enable_21, enableARBdisconnect;

    // Nothing in this car moves the others.
    Boolean enable_1{"enable_1", "=true to enable adjustment 1", given()};
    Boolean enable_2{"enable_2", "=true to enable adjustment 2", given()};
    Boolean enable_3{"enable_3", "=true to enable adjustment 3", given()};
    Boolean enable_4{"enable_4", "=true to enable adjustment 4", given()};
    Boolean enable_5{"enable_5", "=true to enable adjustment 5", given()};
    Boolean enable_6{"enable_6", "=true to enable adjustment 6", given()};
    Boolean enable_7{"enable_7", "=true to enable adjustment 7", given()};
    Boolean enable_8{"enable_8", "=true to enable adjustment 8", given()};
    Boolean enable_11{"enable_11", "=true to enable adjustment 11", given()};
    Boolean enable_13{"enable_13", "=true to enable adjustment 13", given()};
    Boolean enable_14{"enable_14", "=true to enable adjustment 14", given()};
    Boolean enable_15{"enable_15", "=true to enable adjustment 15", given()};
    Boolean enable_17{"enable_17", "=true to enable adjustment 17", given()};
    Boolean enable_18{"enable_18", "=true to enable adjustment 18", given()};
    Boolean enable_20{"enable_20", "=true to enable adjustment 20", given()};
};
