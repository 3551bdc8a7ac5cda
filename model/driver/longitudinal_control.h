/*
 * Holds the driver's control of speed: one part weighs three speed errors and sums three
 * controllers into a demand, the other turns the demand into two pedal positions.
 * LongitudinalControl owns both and passes them the settings of a driver profile. The settings
 * have to be spread by dependentParameters before the parts compute, and compare has to precede
 * demand because it writes the controllers' inputs. Errors are stored with the present speed
 * first, whereas the list of controllers has it last.
 */
#pragma once
#include "controllers/lookup_table.h"
#include "driver/driver_pid.h"
#include "driver/driver_profile.h"
#include "dsmodel/nonlinear_system.h"
#include "functions/limits.h"

// From the errors of the present speed and of two speeds ahead to one demand.
struct SpeedController : Component {
    using Component::Component;

    // Settings as copied from the owner. The lookup works on what the table took from them, so a
    // later change needs dependentParameters again.
    TableRecord<3, 4> weights{"weights"};
    SpeedGains gains{"", computed()};
    LookupTable<3, 4> table_SpeedWeighting{"table_SpeedWeighting", 61};

    Several<SpeedPID, 2> LookAheadPID{"LookAheadPID"};
    CurrentSpeedPID currentPID{"currentPID"};
    struct SpeedError : Component {
        SpeedError(const Name& name, const char* description) : Component(name), y("y", description) {}
        Real y;
    };
    // of the present speed first
    Several<SpeedError, 3> speedError{"speedError", "Target speed minus speed of the car [m/s]"};
    Several<SpeedError, 3> weightedError{"product_Weighting", "The same with its weight [m/s]"};
    Reals<2> lookAheadShares{"sumLookAheadPID.k", "Shares of the speeds ahead [1]", parameter(1)};
    Real lookAheadDemand{"sumLookAheadPID.y", "Demand by the speeds ahead [1]"};
    // Acts on top of lookAheadShares: shares of 0.5 and a value of 0.8 here weigh either speed
    // ahead by 0.4.
    Real lookAheadShare{"addLookAheadCurrent.k1", "Share of all speeds ahead [1]", parameter(1)};
    Real currentShare{"addLookAheadCurrent.k2", "Share of the present speed [1]", parameter(1)};

    // Not limited at this point; press cuts it to the range of each pedal after applying that
    // pedal's gain.
    Real controlDemand{"controlDemand", "Demand by all speeds, positive to accelerate [1]"};

    // while pulling away
    struct EngineSpeedModifier : Component {
        using Component::Component;
        Real pullawayEngineSpeed{"pullawayEngineSpeed", "Engine speed to pull away with [rev/min]"};
        Real kEngine{"kEngine", "Gain of the engine speed [1]"};
        // Takes the value of pullawayEngineSpeed in dependentParameters, as gain takes that of
        // kEngine; compare reads these two copies.
        Real target{"const_TargetEngineSpeed.k", "Engine speed to pull away with [rev/min]"};
        Real gain{"gain_EngineModifier.k", "Gain of the engine speed [1]"};
        Real error{"error_EngineSpeed.y", "Engine speed that is missing [rev/min]"};
        Real demand{"product.u2", "Demand by the engine speed [1]"};

        // With target 1500, gain 0.002 and an engine speed of 1200 the error is 300 and the demand
        // 0.6. Above the target the demand turns negative.
        void compare(double engineSpeed) {
            error = target - engineSpeed;
            demand = gain * error;
        }
    } engineSpeedModifier_Speed{"engineSpeedModifier_Speed"};
    struct EngineSpeedDemand : Component {
        using Component::Component;
        // Multiplies the weighted error before it enters the controller, so it scales the
        // proportional, integral and derivative parts alike.
        Real k1{"k1", "Share of the speed's demand [1]", parameter(1)};
    };
    Several<EngineSpeedDemand, 3> addEngineSpeedDemand{"addEngineSpeedDemand"};

    void dependentParameters();

    // Weighted errors of the speeds ahead and of the present one, then the demand by all of them. The history
    // of the errors starts with the simulation.
    void compare(const std::array<double, 3>& targets, double v_x);
    void rememberIntegrals(ModelCallArguments& call);
    // Uses the inputs left by the last compare and stores the sum in controlDemand as well as
    // returning it.
    double demand();

    void startIntegrals();
    void checkRanges(ModelCallArguments& call) const;
    void checkContinuity(const ModelCallArguments& call);
    void changeStates();    // rates of its states
    void rememberRates(ModelCallArguments& call);

private:
    const OwnRelations<8> checks = 82;    // two of the table, then two of each controller
    // Points into this very object, so a memberwise copy would still refer to the controllers of
    // its source. The order also fixes the slots of the remembered integrals and rates.
    std::array<SpeedPID*, 3> pids{&LookAheadPID[0], &LookAheadPID[1], &currentPID};    // in their order
};

struct PedalDemands {
    double accelerator, brake;    // 0 to 1
};

// From the demand to the pedals. The throttle is taken back while the car pulls away.
struct AccelBrakeDistribution : Component {
    using Component::Component;

    PedalSettings settings{"", computed()};
    Real brakeGain{"gain_Brake.k", "Gain from the demand to the brake pedal [1]"};
    Real acceleratorGain{"gain_accelerator.k", "Gain from the demand to the accelerator pedal [1]"};
    struct Limiter : Component {
        using Component::Component;
        Real uMax{"uMax", "Highest demand [1]", parameter(1)};
        Real uMin{"uMin", "Lowest demand [1]", parameter(0)};
        Real u{"u", "Demand before its limits [1]"};
        Real y{"y", "Demand within its limits [1]"};

        // Keeps both sides of the limit: with the default range a demand of 1.4 leaves u = 1.4 and
        // y = 1, and -0.2 leaves y = 0.
        double limit(double demand) {
            u = demand;
            return y = limited(u, uMin, uMax);
        }
    } accelerator{"limiter_AccelNormal"}, brake{"limiter_BrakeNormal"};
    Reals<3> targetSpeedShares{"sum_TargetSpeeds.k", "Shares of the target speeds [1]", parameter(1)};
    Real sumOfTargetSpeeds{"sum_TargetSpeeds.y", "Sum of the target speeds [m/s]"};
    Real noHandbrake{"noHandbrake.k", "Handbrake demand while driving [1]", parameter(0)};
    Real pullAwayBrake{"PullAwayZero.k", "Brake pedal while pulling away [1]", parameter(0)};
    BlendingSwitch PullAwaySwitch{"PullAwaySwitch", 0.5};

    // share of the throttle
    BlendingSwitch throttleDownSwitch{"throttleDownSwitch", 0.5};
    Real fallRate{"downFallConst.k", "Rate at which the throttle is taken back [1/s]"};
    Real riseRate{"downRiseConst.k", "Rate at which the throttle comes back [1/s]"};
    // The state itself may lie beyond the limits; output cuts it, and changeStates stops it from
    // running further out.
    struct LimitedIntegrator : Component {
        using Component::Component;
        Real k{"k", "Gain [1]", parameter(1)};
        Real outMax{"outMax", "Upper limit [1]", parameter(1)};
        // Set from throttleDownCoefficient. With 0.3 the integrator's output stays at 0.3 or more,
        // however long the throttle is taken back.
        Real outMin{"outMin", "Lower limit [1]"};
        Real y_start{"y_start", "Output at the start [1]", parameter(1)};
        Real u{"u", "Rate of the output [1/s]"};
        RealWithDer y_int{"y_int", "Output before its limits [1]", state()};

        void start(ModelCallArguments& call);
        double output() const;
        void changeStates();

    private:
        // Solves for y_int alone, starting from y_start. If y_start lies within the limits, that
        // first guess already fits.
        NonlinearSystem startSystem{{7, 0}, {&y_int}};
    } limIntegrator{"limIntegrator"};
    // Multiplies the accelerator after its limiter. It starts at the integrator's y_start, so by
    // default the throttle is whole at first.
    Real throttleShare{"product_AccelDemandThrottleDown.u2", "Share of the throttle [1]"};

    void dependentParameters();
    PedalDemands press(double demand);
};

struct LongitudinalControl : Component {
    explicit LongitudinalControl(const Name& name) : Component(name) { storeOnRequest(); }

    // The records here are handed on as copies: the owner is filled from the profile, then the
    // parts from the owner.
    TableRecord<3, 4> weights{"weights"};
    SpeedGains speed{"", computed()};
    PedalSettings pedals{"", computed()};
    Real kFinal{"kFinal", "Gain of the whole demand [1]"};
    SpeedController controller{"controller"};
    AccelBrakeDistribution accelBrakeDistribution{"accelBrakeDistribution"};

    void dependentParameters(const DriverProfile& profile);
    void startValues();
};
