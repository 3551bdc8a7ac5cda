/*
 * Supplies a model description with 149,362 generated variables and no equations, for measuring
 * how the program copes with size. The records are built on the first call and kept in static
 * memory, so the returned span stays valid afterwards.
 */
#pragma once
#include "model_description.h"
#include "text_memory.h"

inline std::span<const ModelVariableRecord> largeModelVariables() {
    // Declared before the records that use its texts, and so destroyed after them.
    static TextMemory names;
    static const std::vector<ModelVariableRecord> records = [] {
        std::vector<ModelVariableRecord> records;
        records.push_back({2, "vehicle.x", "Position [m]", 1, 0, 0, 0, 0});
        records.push_back({3, "vehicle.der(x)", "der(Position) [m/s]", 0, 0, 0, 0, 0});
        for (int i = 2; i < 149'362; i++) {
            // Nine names share each rocker number, and no two are equal: i = 14 gives rocker_1 and
            // T[2, 1].
            const std::string name = "vehicle.frontSuspension.linkage.rocker_" + std::to_string(i / 9) +
                                     ".shape.frame_a.R.T[" + std::to_string(i % 3) + ", " +
                                     std::to_string(i / 3 % 3) + "]";
            // True for two of every five variables.
            const bool isAlias = i % 5 < 2;
            records.push_back(
                {isAlias ? 7 | 1 << 3 : 6 | 0x100 << 6, names.keep(name), "Orientation", 1, 0, 0, 0, 0});
        }
        return records;
    }();
    return records;
}

// As many variables as the car has, with names as long as there, and no equations.
inline const ModelDescription largeModel{.variables = largeModelVariables,
                                         .equations = [](ModelCallArguments&) {}};
