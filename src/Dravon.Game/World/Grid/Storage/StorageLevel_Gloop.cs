/*
 * Cuts the liquid off at its sloshing level each step; without a fill object even the easing
 * stops.
 */
namespace Dravon;

/// <summary>A vat of elixir.</summary>
public sealed class StorageLevel_Gloop : StorageTank
{
    public override string Commodity => Commodities.Elixir;

    protected override void OnStep()
    {
        if (ClippedFillObject == null)
            return;

        base.OnStep();
        ClipAt(DisplayStorageLevel());
    }
}
