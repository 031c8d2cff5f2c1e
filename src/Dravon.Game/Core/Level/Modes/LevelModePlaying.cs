namespace Dravon;

/// <summary>The mission is being played. It ends only from outside.</summary>
public sealed class LevelModePlaying : LevelMode
{
    public override void Update() => ServerErrorHandler.UpdateConnectivity();
}
