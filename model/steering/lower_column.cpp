#include "steering/steering.h"

PlungingShaft::PlungingShaft(const Name& name)
    : Component(name),
      body("body", {.own = parameter(),
                    .mass = {.products = parameter(0),
                             .r_CM = {computed(), 0, 0},
                             .n_x = parameter(1, 0, 0),
                             .n_y = parameter(0, 1, 0),
                             .r_CM_InLocal = parameter(true)},
                    .rOrigin = parameter(0),
                    .cylinderDiameter = computed()}) {}

void PlungingShaft::displaySizes() {
    for (Marker* marker : {&marker_a, &marker_b}) {
        marker->width = outerDiameter * 0.01;
        marker->height = marker->width;
    }
}

void LowerColumn::shaftData() {}    // to be written
void LowerColumn::shaftEnds() {}    // to be written
void LowerColumn::shaftBody() {}    // to be written
void LowerColumn::joints() {}       // to be written
