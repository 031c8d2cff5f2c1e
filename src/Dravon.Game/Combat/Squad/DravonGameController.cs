namespace Dravon;

/// <summary>The modes that a fight goes through, from the landing to its end.</summary>
public sealed class DravonGameController : MonoSingletonAuto<DravonGameController>
{
    public enum GameMode
    {
        None,
        Start,
        Tutorial,
        SectionTransition,
        SectionAttackTransition,
        SectionPlay,
        Complete,
        Editor,
    }

    public GameMode GetMode() => GameMode.None;

    public BuildingController? GetActiveBuilding(bool nullIfDestroyed) => null;
}
