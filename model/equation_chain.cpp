#include "equation_blocks.h"
#include "parameter/texts.h"

void parameterSection(Car& car, ModelCallArguments& call) {
    setTexts(call);

    // surroundings, brakes, front axle with steering, dampers and springs
    parameterBlock034(car, call);    // road, air and world; driveline, pedals and brake lines
    parameterBlock035(car, call);    // front brakes
    parameterBlock036(car, call);    // rear left brake
    parameterBlock037(car, call);    // rear right brake; front left linkage: axes
    parameterBlock038(car, call);    // front left upright: joints
    parameterBlock039(car, call);    // front left upright: bodies and shims
    parameterBlock040(car, call);    // front left upper arm
    parameterBlock041(car, call);    // front left lower arm
    parameterBlock042(car, call);    // front left trackrod, rocker and pushrod
    parameterBlock043(car, call);    // front right linkage: axes
    parameterBlock044(car, call);    // front right upright: joints
    parameterBlock045(car, call);    // front right upright: bodies and shims
    parameterBlock046(car, call);    // front right upper arm
    parameterBlock047(car, call);    // front right lower arm
    parameterBlock048(car, call);    // front right trackrod, rocker and pushrod
    parameterBlock049(car, call);    // steering: rack
    parameterBlock050(car, call);    // steering: body and mounts of the rack, steering wheel with its column
    parameterBlock051(car, call);    // steering: lower column
    parameterBlock052(car, call);    // front left damper
    parameterBlock053(car, call);    // front left spring, front right damper

    // rear axle with dampers, springs and anti-roll bar
    parameterBlock054(car, call);    // front right spring; rear left linkage: axes, joints of its upright
    parameterBlock055(car, call);    // rear left upright: bodies and shims
    parameterBlock056(car, call);    // rear left upper arm
    parameterBlock058(car, call);    // rear left lower arm
    parameterBlock059(car, call);    // rear left trackrod, rocker and pushrod
    parameterBlock060(car, call);    // rear right linkage: axes, joints of its upright
    parameterBlock061(car, call);    // rear right upright: bodies and shims
    parameterBlock062(car, call);    // rear right upper arm
    parameterBlock063(car, call);    // rear right lower arm
    parameterBlock065(car, call);    // rear right trackrod, rocker and pushrod
    parameterBlock066(car, call);    // rear left damper
    parameterBlock067(car, call);    // rear left spring, rear right damper
    parameterBlock068(car, call);    // rear right spring; anti-roll bar: levers and joints
    parameterBlock069(car, call);    // anti-roll bar: laws of its torsion; body: air and masses

    // body, wheels, powertrain, driver
    parameterBlock070(car, call);    // body: sensors; wheel 1
    parameterBlock075(car, call);    // wheel 2
    parameterBlock080(car, call);    // wheel 3
    parameterBlock084(car, call);    // wheel 4
    parameterBlock088(car, call);    // chassis: where and how fast it starts
    parameterBlock089(car, call);    // subframes; engine: starter, block, flywheel, friction, crank
    parameterBlock090(car, call);    // engine: torque, fuel
    parameterBlock093(car, call);    // engine: fuel, mounts; transmission: clutch, gear losses, shafts
    parameterBlock094(car, call);    // force of the clutch pedal; idle control: speeds
    parameterBlock095(car, call);    // engine control, coolant and tank; driver: gears, pedals, planning
    parameterBlock096(car, call);    // driver: steering; road: how it is drawn
    parameterBlock098(car, call);    // gear ratios and controllers; from the driver's first gear to its ratio

    // axes and rods of the linkages, shapes, display
    parameterBlock099(car, call);    // mounts of all linkages; pivots and rods of uprights; rear rockers
    parameterBlock100(car, call);    // rear left trackrod; drop links; front right rods and rocker
    parameterBlock101(car, call);    // tyres 1 and 2; front left rods and rocker
    parameterBlock102(car, call);    // tyres 3 and 4; rear right trackrod
    parameterBlock103(car, call);    // constant loads on the chassis; shapes of rods; axes of rims
    parameterBlock107(car, call);    // sizes of shapes
    parameterBlock143(car, call);    // display: front linkages; colours of all shapes
    parameterBlock146(car, call);    // display: steering, front dampers and springs
    parameterBlock147(car, call);    // display: rear linkages
    parameterBlock149(car, call);    // display: rear dampers, springs and anti-roll bar
    parameterBlock150(car, call);    // display: wheels
    parameterBlock151(car, call);    // display: engine and transmission; gear; copies of parameters
}

void equationChainHead(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        parameterSection(car, call);
        parameterBlock152(car, call);    // road under the car; start values of the states

        // initialization: start values, places
        initializationBlock001(car, call);    // checks of masses and pedals; speed control: integrals
        initializationBlock015(car, call);    // chassis: place
        initializationBlock016(car, call);    // steering column: which way its joints turn
        initializationBlock031(car, call);    // wheel 1: checks
        initializationBlock032(car, call);    // driver: checks of the look-ahead
        initializationBlock033(car, call);    // chassis moves; driver steers
        initializationBlock034(car, call);    // steering turns; front left linkage and wheel 1: places
        initializationBlock038(car, call);    // front right linkage and wheel 2: checks, places
        initializationBlock044(car, call);    // rear left linkage and wheel 3: checks, places
        initializationBlock050(car, call);    // rear right linkage and wheel 4: checks, places
        initializationBlock055(car, call);    // chassis: where on the road
        initializationBlock056(car, call);    // ignition key; speeds of gearbox and engine

        equationChainTail(car, call);
    }
    takeErrorCode(call);
}

void equationChainTail(Car& car, ModelCallArguments& call) {
    if (passGoesOn(call)) {
        // initialization: speeds, forces, accelerations
        initializationBlock068(car, call);    // powertrain: tables; springs: preloads; rear right rocker
        initializationBlock069(car, call);    // anti-roll bar: right half; rear left rocker
        initializationBlock081(car, call);    // gear, engaged after its delay
        initializationBlock090(car, call);    // pedals; chassis, rack and front right linkage move
        initializationBlock091(car, call);    // brake 2; front left linkage moves
        initializationBlock092(car, call);    // brake 1; rear left linkage moves
        initializationBlock093(car, call);    // brakes 3, 4; rear right linkage moves; throttle; clutch
        initializationBlock094(car, call);    // front left rocker, damper and spring
        initializationBlock095(car, call);    // rack accelerates; front right rocker and rods
        initializationBlock096(car, call);    // front right damper, spring; wheel 2: contact, slip forces
        initializationBlock097(car, call);    // loads on wheel carrier 2; wheel 1: contact, slip forces
        initializationBlock098(car, call);    // loads on wheel carrier 1; steering column; air
        initializationBlock099(car, call);    // rear left rocker, rods; wheel 4: contact, slip forces
        initializationBlock100(car, call);    // rear right rocker, rods
        initializationBlock101(car, call);    // anti-roll bar: left half, torque, forces
        initializationBlock102(car, call);    // rear right damper, spring; carrier 4; wheel 3: contact, slip
        initializationBlock103(car, call);    // loads on wheel carrier 3
        initializationBlock104(car, call);    // rear left damper and spring; engine burns
        initializationBlock105(car, call);    // clutch slips
        mechanicsMixedSystemInit(car, call);    // accelerations and constraint forces of the whole car
        initializationBlock106(car, call);      // mounts and controllers; then outputs: clutch, fuel, chassis

        // simulation: places, speeds and forces, then accelerations
        simulationBlock001(car, call);         // chassis and steering move
        simulationBlock002(car, call);         // front left linkage moves
        simulationBlock003(car, call);         // wheel 1: contact, slip forces
        simulationBlock005(car, call);         // front right linkage moves
        simulationBlock007(car, call);         // wheel 2: contact, slip forces
        simulationBlock009(car, call);         // rear left linkage moves
        simulationBlock011(car, call);         // wheel 3: contact, slip forces
        simulationBlock013(car, call);         // rear right linkage moves
        simulationBlock015(car, call);         // wheel 4: contact, slip forces
        simulationBlock016(car, call);         // rear rockers move; anti-roll bar: right half
        simulationBlock017(car, call);         // anti-roll bar: left half, forces; rear left damper, spring
        simulationBlock018(car, call);         // front left rocker, damper and spring
        simulationBlock019(car, call);         // front right rocker, damper and spring
        simulationBlock020(car, call);         // driver steers; rack accelerates; front right rods
        simulationBlock021(car, call);         // brake lines; loads on wheel carrier 2; front left rods
        simulationBlock022(car, call);         // loads on wheel carrier 1; steering column
        simulationBlock023(car, call);         // rear right damper, spring and rods
        simulationBlock024(car, call);         // loads on wheel carrier 4; rear left rods
        simulationBlock025(car, call);         // loads on wheel carrier 3; air; gearset and driveline turn
        simulationBlock026(car, call);         // ignition key; engine burns; neutral
        mechanicsMixedSystemSim(car, call);    // accelerations and constraint forces of the whole car

        // signals and derivatives, then what is only shown
        simulationBlock027(car, call);    // sums at connections; speed, acceleration, pitch and roll
        simulationBlock028(car, call);    // ride heights
        simulationBlock029(car, call);    // yaw rate; driver accelerates and brakes; steering torque
        simulationBlock030(car, call);    // signals on buses; then derivatives: hubs, controls, wheels
        simulationBlock031(car, call);    // chassis, mounts, timers; then auxiliaries: toggles, friction
        simulationBlock032(car, call);    // checks of rods, wheels, shafts; places of the powertrain
        simulationBlock037(car, call);    // warnings about shafts; masses
        simulationBlock053(car, call);    // frames, angles and arrows
        simulationBlock067(car, call);    // chassis: angles and height to the road
        simulationBlock068(car, call);    // driver: planned points
        simulationBlock069(car, call);    // driver, linkages: second derivatives
        simulationBlock072(car, call);    // dampers, springs, anti-roll bar: second derivatives
        simulationBlock075(car, call);    // brakes and wheels: second derivatives
        simulationBlock076(car, call);    // front left linkage: forces inside
        simulationBlock078(car, call);    // front right linkage: forces inside
        simulationBlock080(car, call);    // front dampers and springs, steering: forces inside
        simulationBlock082(car, call);    // rear left linkage: forces inside
        simulationBlock084(car, call);    // rear right linkage: forces inside
        simulationBlock085(car, call);    // rear dampers, springs, anti-roll bar: forces inside
        simulationBlock093(car, call);    // engine: heat, bearing, starter; accelerations of shafts
        simulationBlock095(car, call);    // driver: speeds that he aims at; laps
        simulationBlock096(car, call);    // shapes, copies of variables; idle integral; end of the pass
    }
    takeErrorCode(call);
}
