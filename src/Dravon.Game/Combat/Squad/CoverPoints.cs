namespace Dravon;

/// <summary>How the squad takes cover at this place.</summary>
public sealed class CoverPointPositioner : Script
{
    public bool PlayerActivated, RightHandCover, StandingCover, NoCover, View1stPerson, InactivePlayer;
    public int CoverAnimType;
    public float ActivatePlayerNormalisedTime = 0.75f;
    public bool UsePlayerActivationTime;
}

/// <summary>A straight move of the camera to a cover point.</summary>
public sealed class MoveToCoverPointInfo
{
    public Camera? EndCamera;
    public float RunningTime;
    public bool UseRunMotion;
    public bool RelativeToPlayer = true;
}

/// <summary>A curved move of the camera to a cover point.</summary>
public sealed class SplineToCoverPointInfo
{
    public Camera? StartCamera, EndCamera;
    public float RunningTime;

    public Curve Spline { get; } = new();
}
