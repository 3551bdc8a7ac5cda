#include "controllers/engine_controller.h"

// Speeds over the coolant's temperature, in revolutions per minute and kelvin.
void designEngineController(EngineController& controller) {
    IdleSpeedControl& idle = controller.idleSpeedControl;
    idle.idleSpeedTable.data = {233.15, 900, 393.15, 900};
    idle.highAccelBoostTable.data = {0, 0, 1, 0, 2, 0, 3, 0, 4, 0, 5, 0};    // over time
    controller.revLimiter.speedLimiterTable.data = {233.15, 6500, 333.15, 6500, 393.15, 6500};
    controller.fuelling.overHeatLimitTable.data = {233.15, 2500, 333.15, 2000, 393.15, 2000};
}
