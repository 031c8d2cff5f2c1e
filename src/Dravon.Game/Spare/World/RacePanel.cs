namespace Dravon;

/// <summary>
/// Makes the race on its object playable: it paints the instruments of both cars, and the player's buttons.
/// </summary>
public sealed class RacePanel : Script
{
    const float Margin = 16;

    protected override void OnEnabled() => OnGUIManager.Add(Draw);

    protected override void OnDisabled() => OnGUIManager.Remove(Draw);

    void Draw()
    {
        if (Get<RaceController>().Alive is not { Mode: not RaceController.RaceMode.Intro } race)
            return;

        race.OpponentCar.DebugRender(Margin);
        race.PlayerCar.DebugRender(Window.Width * 2 / 3f - Margin);
    }
}
