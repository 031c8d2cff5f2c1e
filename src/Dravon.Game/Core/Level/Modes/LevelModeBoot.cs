namespace Dravon;

/// <summary>The level's first step: nothing in it runs until it has loaded.</summary>
public sealed class LevelModeBoot : LevelMode
{
    public override void Begin(int previousMode) => LevelController.EnableChildren(false);

    public override void Update() => LevelController.SetMode(LevelController.Mode.Loading);
}
