namespace QOR;

/// <summary>A value that a damped spring pulls towards an end value. It moves the same at every frame rate.</summary>
public sealed class Spring
{
    const float MaxDeltaTimeSec = 0.064f;
    const float SolverTimestepSec = 0.001f;

    SpringConfig mSpringConfig = SpringConfig.DefaultConfig;
    PhysicsState mCurrentState;
    PhysicsState mPreviousState;
    float mStartValue;
    float mEndValue;
    float mRestSpeedThreshold = 0.005f;
    float mDisplacementFromRestThreshold = 0.005f;
    bool mOvershootClampingEnabled;
    float mTimeAccumulator;

    public void SetSpringConfig(SpringConfig config) => mSpringConfig = config;

    public float GetStartValue() => mStartValue;

    public float GetCurrentValue() => mCurrentState.Position;

    public float GetEndValue() => mEndValue;

    public float GetVelocity() => mCurrentState.Velocity;

    public void SetCurrentValue(float currentValue) => mStartValue = mCurrentState.Position = currentValue;

    public void SetEndValue(float value)
    {
        if (value != mEndValue || !IsAtRest())
            (mStartValue, mEndValue) = (mCurrentState.Position, value);
    }

    public void SetVelocity(float velocity) => mCurrentState.Velocity = velocity;

    public float GetRestSpeedThreshold() => mRestSpeedThreshold;

    public void SetRestSpeedThreshold(float threshold) => mRestSpeedThreshold = threshold;

    public float GetRestDisplacementThreshold() => mDisplacementFromRestThreshold;

    public void SetRestDisplacementThreshold(float threshold) => mDisplacementFromRestThreshold = threshold;

    public bool IsOvershootClampingEnabled() => mOvershootClampingEnabled;

    /// <summary>On, it stops dead as soon as it passes the end value.</summary>
    public void SetOvershootClampingEnabled(bool enabled) => mOvershootClampingEnabled = enabled;

    public float GetCurrentDisplacementDistance() => GetDisplacementDistanceForState(mCurrentState);

    public float GetDisplacementDistanceForState(PhysicsState state) => MathF.Abs(mEndValue - state.Position);

    public bool CurrentValueIsApproximately(float value) =>
        MathF.Abs(mCurrentState.Position - value) <= mDisplacementFromRestThreshold;

    public bool IsAtRest() =>
        MathF.Abs(mCurrentState.Velocity) <= mRestSpeedThreshold && CurrentValueIsApproximately(mEndValue);

    public bool IsOvershooting() => (mEndValue - mStartValue) * (mCurrentState.Position - mEndValue) > 0;

    public bool SystemShouldAdvance() => !IsAtRest();

    /// <summary>Makes the place where it stands its end value.</summary>
    public void SetAtRest() => (mEndValue, mCurrentState.Velocity) = (mCurrentState.Position, 0);

    public void Advance(float realDeltaTime)
    {
        if (IsAtRest())
            return;

        for (mTimeAccumulator += MathF.Min(realDeltaTime, MaxDeltaTimeSec); mTimeAccumulator >= SolverTimestepSec;)
        {
            mTimeAccumulator -= SolverTimestepSec;
            mPreviousState = mCurrentState;
            mCurrentState = Solve(mCurrentState);
        }

        if (mTimeAccumulator > 0)
            Interpolate(mTimeAccumulator / SolverTimestepSec);
        if (IsAtRest() || (mOvershootClampingEnabled && IsOvershooting()))
            (mStartValue, mCurrentState) = (mEndValue, new PhysicsState(mEndValue, 0));
    }

    /// <summary>Goes back between the last two states of the solver; 1 is the newer.</summary>
    public void Interpolate(float alpha) => mCurrentState = new PhysicsState(
        float.Lerp(mPreviousState.Position, mCurrentState.Position, alpha),
        float.Lerp(mPreviousState.Velocity, mCurrentState.Velocity, alpha));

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

    Vector2 Slope(Vector2 state) =>
        new(state.Y, mSpringConfig.Tension * (mEndValue - state.X) - mSpringConfig.Friction * state.Y);

    public record struct PhysicsState(float Position, float Velocity);

    /// <summary>Springs keep a reference to it, so a change reaches them all.</summary>
    public sealed class SpringConfig(float tension, float friction)
    {
        public static readonly SpringConfig DefaultConfig = new(330.2f, 22);

        public float Tension { get; set; } = tension;

        public float Friction { get; set; } = friction;
    }
}
