namespace Dravon;

/// <summary>Rocks a model when it is hit.</summary>
public sealed class CarWobble : Script
{
    public bool WobbleActive = true;
}
