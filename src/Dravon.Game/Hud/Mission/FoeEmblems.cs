namespace Dravon;

/// <summary>
/// While the player chooses a member, each foe's emblem at his feet, if foes of several elements fight side by side as at a
/// headquarters. Elsewhere the emblem beside their number says it for all.
/// </summary>
sealed class FoeEmblems(SceneObject hud)
{
    readonly UICanvas canvas = hud.Need<UICanvas>("Canvas:Foes");
    readonly List<UIGrid> places = [hud.Need<UIGrid>("Grid:Foe")];
    readonly List<AIBrain> foes = [];

    public void Hide() => canvas.SetDrawn(false);

    public void Update()
    {
        EnemyManager.ListFoes(foes);
        canvas.SetDrawn(AreMixed());
        if (canvas.Visibility != UIElement.VisibilityType.Visible || CameraManager.GetMainCamera().Alive is not { } camera)
            return;

        while (places.Count < foes.Count)
            places.Add(places[0].Host.Copy(canvas.Host).Get<UIGrid>()!);
        for (var i = 0; i < places.Count; i++)
        {
            var pixel = i < foes.Count ? camera.WorldToScreen(foes[i].Transform.Position) : default;
            places[i].SetDrawn(pixel.Z > 0);
            if (pixel.Z <= 0)
                continue;

            places[i].OffsetXY = HUD_UI2D.ToCanvas(new(pixel.X, Window.Height - pixel.Y));
            places[i].Host.Below<UIImage>()!.ShowElement(foes[i].Element);
        }
    }

    bool AreMixed()
    {
        foreach (var foe in foes)
        {
            if (foe.Element != foes[0].Element)
                return true;
        }

        return false;
    }
}
