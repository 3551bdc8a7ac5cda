#pragma once
#include "dsmodel/guards.h"

// The number by which the road knows a point of the car. This road counts none: who asks for the next number
// gets -1.
struct RoadNumber : Component {
    using Component::Component;

    Integer wheelIdentifier{"wheelIdentifier", "Number of the point on the road, -1 for the next one",
                            parameter(-1)};
    Integer wheelID{"wheelID", "Number by which the road knows the point"};

    void enterRoad() {
        if (modelFloor(*placeOf(wheelIdentifier)) == -1)
            wheelID = -1;
        else
            wheelID = wheelIdentifier;
    }
};
