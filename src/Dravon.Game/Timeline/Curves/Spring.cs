namespace QOR;

/// <summary>A value that a damped spring pulls towards an end value. It moves the same at every frame rate.</summary>
public sealed class Spring
{
    const float MaxDeltaTimeSec = 0.064f;
    const float SolverTimestepSec = 0.001f;

    SpringConfig springConfig = SpringConfig.DefaultConfig;
    PhysicsState currentState;
    PhysicsState previousState;
    float startValue;
    float endValue;
    float restSpeedThreshold = 0.005f;
    float displacementFromRestThreshold = 0.005f;
    bool overshootClampingEnabled;
    float timeAccumulator;

    public void SetSpringConfig(SpringConfig config) => springConfig = config;

    public float GetStartValue() => startValue;

    public float GetCurrentValue() => currentState.Position;

    public float GetEndValue() => endValue;

    public float GetVelocity() => currentState.Velocity;

    public void SetCurrentValue(float currentValue) => startValue = currentState.Position = currentValue;

    public void SetEndValue(float value)
    {
        if (value != endValue || !IsAtRest())
            (startValue, endValue) = (currentState.Position, value);
    }

    public void SetVelocity(float velocity) => currentState.Velocity = velocity;

    public float GetRestSpeedThreshold() => restSpeedThreshold;

    public void SetRestSpeedThreshold(float threshold) => restSpeedThreshold = threshold;

    public float GetRestDisplacementThreshold() => displacementFromRestThreshold;

    public void SetRestDisplacementThreshold(float threshold) => displacementFromRestThreshold = threshold;

    public bool IsOvershootClampingEnabled() => overshootClampingEnabled;

    /// <summary>On, it stops dead as soon as it passes the end value.</summary>
    public void SetOvershootClampingEnabled(bool enabled) => overshootClampingEnabled = enabled;

    public float GetCurrentDisplacementDistance() => GetDisplacementDistanceForState(currentState);

    public float GetDisplacementDistanceForState(PhysicsState state) => MathF.Abs(endValue - state.Position);

    public bool CurrentValueIsApproximately(float value) => MathF.Abs(currentState.Position - value) <= displacementFromRestThreshold;

    public bool IsAtRest() => MathF.Abs(currentState.Velocity) <= restSpeedThreshold && CurrentValueIsApproximately(endValue);

    public bool IsOvershooting() => (endValue - startValue) * (currentState.Position - endValue) > 0;

    public bool SystemShouldAdvance() => !IsAtRest();

    /// <summary>Makes the place where it stands its end value.</summary>
    public void SetAtRest() => (endValue, currentState.Velocity) = (currentState.Position, 0);

    public void Advance(float realDeltaTime)
    {
        if (IsAtRest())
            return;

        for (timeAccumulator += MathF.Min(realDeltaTime, MaxDeltaTimeSec); timeAccumulator >= SolverTimestepSec;)
        {
            timeAccumulator -= SolverTimestepSec;
            previousState = currentState;
            currentState = Solve(currentState);
        }

        if (timeAccumulator > 0)
            Interpolate(timeAccumulator / SolverTimestepSec);
        if (IsAtRest() || (overshootClampingEnabled && IsOvershooting()))
            (startValue, currentState) = (endValue, new PhysicsState(endValue, 0));
    }

    /// <summary>Goes back between the last two states of the solver; 1 is the newer.</summary>
    public void Interpolate(float alpha) => currentState = new PhysicsState(
        float.Lerp(previousState.Position, currentState.Position, alpha), float.Lerp(previousState.Velocity, currentState.Velocity, alpha));

    // One classical Runge-Kutta step, with position and velocity as one vector.
    PhysicsState Solve(PhysicsState from)
    {
        var state = new Vector2(from.Position, from.Velocity);
        var a = Slope(state);
        var b = Slope(state + a * SolverTimestepSec / 2);
        var c = Slope(state + b * SolverTimestepSec / 2);
        var d = Slope(state + c * SolverTimestepSec);
        state += (a + 2 * (b + c) + d) / 6 * SolverTimestepSec;
        return new PhysicsState(state.X, state.Y);
    }

    Vector2 Slope(Vector2 state) => new(state.Y, springConfig.Tension * (endValue - state.X) - springConfig.Friction * state.Y);

    public record struct PhysicsState(float Position, float Velocity);

    /// <summary>Springs keep a reference to it, so a change reaches them all.</summary>
    public sealed class SpringConfig(float tension, float friction)
    {
        public static readonly SpringConfig DefaultConfig = new(330.2f, 22);

        public float Tension { get; set; } = tension;

        public float Friction { get; set; } = friction;
    }
}
