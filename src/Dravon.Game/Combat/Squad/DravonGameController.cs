namespace Dravon;

/// <summary>The modes that a fight goes through, from the landing to its end.</summary>
public sealed partial class DravonGameController : MonoSingletonAuto<DravonGameController>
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

    GameMode mode;

    public GameMode GetMode() => mode;

    public void SetMode(GameMode newMode) => mode = newMode;

    public BuildingController? GetActiveBuilding(bool nullIfDestroyed) => null;
}
