namespace Dravon;

/// <summary>Tells the driver where a finger can reach the things on an island.</summary>
/// <remarks>
/// "Building:GoldMine" is a card whose id begins with "buildingGoldMine", "Placement:Palm" likewise, and "Pier:1" the
/// pier with that number on its plate. "Harbour:Pvp" is a quay, and "Barge:Pvp:0" what lies in its first dock.
/// </remarks>
public static class IslandLocator
{
    const float TargetPixels = 16;

    /// <summary>Tried in turn: a thing may be hidden at its foot, or have nothing to touch at its top.</summary>
    static readonly float[] Heights = [1, 0, 2, 3];

    static bool serving;

    static IslandLocator() => GameLoop.OnReset(() => serving = false);

    static UIGame? View =>
        UIGame.Instance.Alive is { ActiveAndEnabled: true } view && view.Camera3D != null ? view : null;

    public static void ServeDriver()
    {
        if (serving)
            return;

        serving = true;
        var (locate, touchable) = (Driver.Locate, Driver.Touchable);
        Driver.Locate = name => locate?.Invoke(name) ?? Locate(name);
        Driver.Touchable = () =>
            (touchable?.Invoke() ?? [])
                .Concat(Things().Where(thing => Reach(thing) != null).Select(thing => thing.Name));
    }

    public static Rect? Locate(string name) =>
        Things().Where(thing => thing.Name == name).Select(Reach).FirstOrDefault(place => place != null);

    static IEnumerable<Thing> Things()
    {
        if (View.Alive is not { } view || !UIManager.Instance.ProcessControlEvents)
            yield break;

        var (profile, bases) = (ProfileManager.Instance, RBaseManager.Instance);
        (string, MetaCard[])[] kinds = bases.EnteredRBase && bases.RBaseIslandCards is { } held
            ? [("Building", held.Buildings), ("Placement", held.Placements)]
            : [("Building", profile.BuildingCards), ("Placement", profile.PlacementCards)];
        foreach (var (kind, cards) in kinds)
        {
            foreach (var card in cards)
            {
                var cells = kind == "Building" ? card.GridLocations() : [card.Location];
                if (LevelBuilder.Instance.GetGridCell(card.Location).Alive is not { } anchor)
                    continue;

                yield return new Thing(
                    $"{kind}:{card.FID.Split('_')[0][kind.Length..]}",
                    (anchor.BuildingObj.Alive ?? anchor.PlacementObj.Alive ?? anchor.Host).Transform.Position,
                    pixel => view.TappedCell(pixel).Alive is { } cell && cells.Contains(cell.Location));
            }
        }

        foreach (var pier in SceneObject.All<UIIndexer>(inactive: false))
            yield return Selectable($"Pier:{pier.PierNumberUI}", pier);

        foreach (var harbour in SceneObject.All<HarbourController>(inactive: false))
        {
            yield return Selectable($"Harbour:{harbour.ID}", harbour);
            for (var dock = 0; dock < harbour.MaxDocks(); dock++)
            {
                if (harbour.GetRewardBarge(dock).Alive is { } barge)
                    yield return Selectable($"Barge:{harbour.ID}:{dock}", barge);
            }
        }

        Thing Selectable(string name, UISelectable thing) => new(
            name, thing.Host.Below<Collider>().Alive?.Bounds.Center ?? thing.Transform.Position,
            pixel => view.ScreenPointToUISelectable(pixel) == thing);
    }

    static Rect? Reach(Thing thing)
    {
        var view = View!;
        foreach (var height in Heights)
        {
            var pixel = view.Camera3D!.WorldToScreen(thing.Place + Vector3.Up * height).XY;
            if (view.Camera3D.PixelRect.Contains(pixel) && view.IsOpenAt(pixel) && thing.IsHitAt(pixel))
                return new Rect(pixel - new Vector2(TargetPixels / 2), new Vector2(TargetPixels));
        }

        return null;
    }

    sealed record Thing(string Name, Vector3 Place, Func<Vector2, bool> IsHitAt);
}
