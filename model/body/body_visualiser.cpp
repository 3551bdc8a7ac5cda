#include "body/body_visualiser.h"
#include "dsmodel/guards.h"

void LetteredFrame::Stroke::draw(const Vector& line) {
    lengthDirection = line;
    length = norm(lengthDirection);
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
