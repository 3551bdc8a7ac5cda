#include "mechanics/rod_shapes.h"
#include "dsmodel/guards.h"
#include "functions/display_codes.h"

void ShapeLook::paint(const Vector& sizes, const Colour& colour, double reflection) {
    length = sizes.x;
    width = sizes.y;
    height = sizes.z;
    size = sizes;
    color = {double(colour.x), double(colour.y), double(colour.z)};
    specularCoefficient = reflection;
    const Vector share = color * 0.00392156862745098;
    Material = shapeMaterialCode(share.x, share.y, share.z, specularCoefficient);
}

void ShownRod::Beam::axes(const RealVector& along, const RealVector& across) {
    lengthDirection = along;
    widthDirection = across;
    abs_n_x = norm(lengthDirection);
    const Matrix T = from_nxy(lengthDirection, widthDirection).T;
    e_x = T.e_x;
    e_y = T.e_y;
    n_z_aux = cross(e_x, widthDirection);
}

void ShownRod::shapes() {
    rodShape.axes(eRod_ia, e2_ia);
    rodShape.paint({rodLength, rodWidth, rodHeight}, colours.rodColour, colours.specularCoefficient);
    const double diameter = sphereDiameter;
    for (Sphere* sphere : {&sphericalShape_b, &sphericalShape_a}) {
        sphere->r_shape.x = -0.5 * diameter;
        sphere->paint({diameter, diameter, diameter}, colours.sphereColour, colours.specularCoefficient);
    }
}
