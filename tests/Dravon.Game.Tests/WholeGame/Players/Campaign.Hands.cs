namespace Dravon.Game.Tests;

// How she gets at things: by waiting, scrolling and dragging the view.
sealed partial class Campaign
{
    const int MostDrags = 30;

    static readonly Vector2 Middle = new(0.5f);

    static readonly Vector3[] SpotsOnABuilding =
        [new(0, 1, 0), new(0, 0, 0), new(0, 2, 0), new(0, 3, 0), new(2, 0, 0), new(-2, 0, 0), new(0, 0, 2), new(0, 0, -2)];

    static Vector2 Pixels => new(Window.Width, Window.Height);

    static IEnumerable<T> Named<T>(string name) where T : UIElement => SceneObject.All<T>(inactive: false)
        .Where(element => element.Name == name && element.GetIsVisibleInHierarchy());

    static Vector2 PlaceOf(UIElement element) =>
        element.Root!.ActiveCamera!.WorldToViewport(element.Transform.Position).XY;

    /// <summary>Where the view can be taken hold of. At home, a drag that begins on a label is the label's.</summary>
    static Vector2 Grip() => Enumerable.Range(0, 81)
        .Select(spot => new Vector2(spot % 9 - 4, spot / 9 - 4) * 0.07f)
        .OrderBy(way => way.Length())
        .Select(way => Middle + way)
        .FirstOrDefault(spot => Screen == MenuModes.MainMenu && UIGame.Instance.IsOpenAt(spot * Pixels), Middle);

    /// <summary>A guide or a level-up that comes in between ends the errand.</summary>
    void Await(Func<bool> done, string what, float seconds = 15)
    {
        for (var waited = 0f; !done(); waited += Glance)
        {
            if (waited > seconds || Hand.Sees("Guide") || Hand.Sees("Button:No")
                || ModalLevelUpAnimationDialog.FetchDialog().Alive?.Showing == true)
            {
                throw new DriverException(
                    $"After {waited} s no {what}, in {Screen}. {CartelSteps.Message} Touchable: {Touchable()}");
            }

            Hand.Wait(Glance);
        }
    }

    /// <summary>Each in turn, with time for what it opens.</summary>
    void Tap(params string[] names)
    {
        foreach (var name in names)
        {
            Await(() => Hand.Sees(name), $"\"{name}\"");
            Hand.Tap(name);
            Hand.Wait(0.7f);
        }
    }

    /// <summary>Scrolls its list as far as is needed.</summary>
    void Tap(UIElement element)
    {
        var list = element.Host.Above<UIScrollViewer>();
        for (var drag = 0; drag < MostDrags && list != null && UILocator.Locate(element) == null; drag++)
        {
            if (UILocator.Locate(list)?.Center / Pixels is { } from)
                Slide(from, Vector2.Clamp(from - PlaceOf(element), new(-0.4f, -0.1f), new(0.4f, 0.1f)));
        }

        Await(() => UILocator.Locate(element) != null, $"way to \"{element.Name}\"", seconds: 3);
        TapAt(UILocator.Locate(element)!.Value.Center / Pixels);
    }

    void TapAt(Vector2 share)
    {
        Hand.Tap(share.X, share.Y);
        Hand.Wait(0.7f);
    }

    void TapIfAsked(string name)
    {
        Hand.Wait(Input.FirstMoment);
        if (Hand.Sees(name))
            Tap(name);
    }

    void Open(string button, MenuModes screen)
    {
        Tap(button);
        AwaitScreen(screen);
    }

    void AwaitScreen(MenuModes screen)
    {
        Await(() => Screen == screen && ScreenIsFree, $"{screen}");
        Hand.Wait(0.5f);
    }

    /// <summary>She rests before she lets go, so that nothing glides on.</summary>
    void Slide(Vector2 from, Vector2 by)
    {
        Hand.Press(from.X, from.Y);
        Hand.Move(from.X + by.X, from.Y + by.Y);
        Hand.Wait(0.3f);
        Hand.Release();
        Hand.Wait(0.2f);
    }

    /// <summary>Drags the island or the map until that place is near the middle, or the view goes no further.</summary>
    void LookAt(Vector3 place)
    {
        var camera = Screen == MenuModes.MainMenu ? UIGame.Instance.Camera3D! : MenuController.GetMap3DCamera()!;
        for (var drag = 0; drag < MostDrags; drag++)
        {
            var seen = camera.WorldToViewport(place);
            var way = (Middle - seen.XY) * MathF.Sign(seen.Z);
            if (MathF.Abs(way.X) < 0.2f && MathF.Abs(way.Y) < 0.12f)
                return;

            var before = camera.Transform.Position;
            Slide(Grip(), Vector2.Clamp(way, new(-0.35f, -0.2f), new(0.35f, 0.2f)));
            if (Vector3.Distance(before, camera.Transform.Position) < 0.1f)
                return;
        }
    }

    /// <summary>
    /// Takes the goods whose bubble is in the way, comes nearer, then turns the island, until a finger finds the building.
    /// </summary>
    void TapOnIsland(MetaCard card)
    {
        var view = UIGame.Instance;
        var cell = LevelBuilder.Instance.GetGridCell(card.Location)!;
        for (var attempt = 0; attempt < 6; attempt++)
        {
            LookAt(cell.Transform.Position);
            var foot = view.Camera3D!.WorldToScreen(cell.Transform.Position).XY;
            if (UIRoot.FindControlAt(foot).Alive?.Name == "Button:Collect")
                TapAt(foot / Pixels);

            foreach (var spot in SpotsOnABuilding)
            {
                var pixel = view.Camera3D!.WorldToScreen(cell.Transform.Position + spot).XY;
                if (view.IsOpenAt(pixel) && view.TappedCell(pixel).Alive is { } hit
                    && (hit == cell || Player.GetBuildingCardFromLocation(hit.Location)?.IID == card.IID))
                {
                    TapAt(pixel / Pixels);
                    return;
                }
            }

            var (x, y) = (Grip().X, Grip().Y);
            if (attempt == 0)
                Hand.Wheel(4, x, y);
            else
                game.Run($"move to {x} {y}\npress right {x} {y}\nmove to {x + 0.3f} {y}\nrelease");
            Hand.Wait(0.5f);
        }

        var obstacle = UIRoot.FindControlAt(view.Camera3D!.WorldToScreen(cell.Transform.Position).XY);
        throw new DriverException(
            $"No finger reaches {card.FID} at {card.Location}: \"{obstacle.Alive?.Name}\" lies there.");
    }

    /// <summary>The first tap may only collect.</summary>
    void Select(MetaCard card)
    {
        for (var tap = 0; tap < 5 && !(UIContextPanel.IsShowing() && UIGame.SelectedCard?.IID == card.IID); tap++)
            TapOnIsland(card);
    }
}
