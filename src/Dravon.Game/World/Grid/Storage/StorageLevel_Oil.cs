/*
 * Cuts the oil off at its sloshing level, while the dial follows the steady one.
 */
namespace Dravon;

/// <summary>A tank of oil with a dial.</summary>
public sealed class StorageLevel_Oil : StorageTank
{
    const float Dregs = 0.01f;

    public SceneObject? Dial;

    public override string Commodity => Commodities.Oil;

    protected override void OnStep()
    {
        base.OnStep();
        if (ClippedFillObject == null || Dial == null)
            return;

        ClipAt(MathF.Max(Dregs, DisplayStorageLevel()));
        // Empty turns the dial to -90 degrees, half full to 0, full to 90.
        Dial.Transform.LocalRotation = Quaternion.Euler(0, 0, RawStorageLevel * 180 - 90);
    }
}
