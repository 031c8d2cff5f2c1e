namespace Dravon;

/// <summary>Turns yellow when hit, to show that hits arrive.</summary>
public sealed class HitTest : Script
{
    [Callable]
    public void Hit(HitInfo hit) => Get<Renderer>().Alive?.Material.Alive?.Colour = new Colour(1, 1, 0);
}
