/*
 * Lifts the pile by the eased level alone, without a liquid's slosh.
 */
namespace Dravon;

/// <summary>A pile of gold that rises.</summary>
public sealed class StorageLevel_Gold : StorageLevel
{
    const float FullHeight = 2;

    public SceneObject? FillObject;

    public override string Commodity => Commodities.Gold;

    protected override void OnStep()
    {
        base.OnStep();
        // Only Y changes: a level of 0.5 puts the pile at 1.
        if (FillObject.Alive?.Transform.Alive is { } pile)
            pile.LocalPosition = pile.LocalPosition with { Y = RawStorageLevel * FullHeight };
    }
}
