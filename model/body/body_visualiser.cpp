/*
 * Draws the letters at the axes of a coordinate frame as cylinders. letters sets direction and
 * length of the strokes from scaledLabel alone, while placeLetters sets their starts and those of
 * the arrow heads from frame_a, so it must run again when the frame has moved.
 */
#include "body/body_visualiser.h"
#include "dsmodel/guards.h"
#include "mechanics/kinematics.h"

LetteredFrame::Stroke::Stroke(const Name& name, const LetteredFrame& frame)
    : Component(name),
      shape("", {start, frame.frame_a.R},
            {.type = "cylinder",
             .lengthDirection = computed(),
             .width = sameAs(frame.diameter),
             .height = sameAs(frame.diameter)},
            {constant(0)}) {}

void LetteredFrame::Stroke::draw(const Vector& line) {
    shape.lengthDirection = line;
    // The length follows from the direction just set: with h = 0.1, {h, h, 0} gives 0.141.
    shape.length = norm(shape.lengthDirection);
}

void LetteredFrame::letters() {
    const double h = scaledLabel;
    x_1.draw({h, h, 0});
    x_2.draw({h, -h, 0});
    y_1.draw({-1.5 * h, h, 0});
    y_2.draw({0.75 * h, 0.5 * h, 0});
    z_1.draw({0, 0, h});
    z_2.draw({0, 0, h});
    z_3.draw({0, -h, h});
}

void LetteredFrame::placeLetters() {
    const double h = scaledLabel, end = labelStart, line = lineLength;
    x_head = position(frame_a, Vector{line, 0, 0});
    y_head = position(frame_a, Vector{0, line, 0});
    z_head = position(frame_a, Vector{0, 0, line});
    x_1.start = position(frame_a, Vector{end, 0, 0});
    x_2.start = position(frame_a, Vector{end, h, 0});
    y_1.start = position(frame_a, Vector{0, end, 0});
    y_2.start = position(frame_a, Vector{-1.5 * h, end, 0});
    z_1.start = position(frame_a, Vector{0, 0, end});
    z_2.start = position(frame_a, Vector{0, h, end});
    // Both strokes leave the same corner, so z_2 must be placed first.
    z_3.start = z_2.start;
}
