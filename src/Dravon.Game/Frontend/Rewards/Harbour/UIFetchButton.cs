namespace Dravon;

/// <summary>Comes up at home while something waits to be fetched whose sign is not to be seen, and leads there.</summary>
public sealed class UIFetchButton : UIHomeButton
{
    UIElement badge = null!;
    Vector3 place;
    bool wasUnseen;

    protected override void OnCreated()
    {
        Button.Bind(Host.Need<UIButton>("Button:Fetch"), _ => Lead(), XUIButton.StateType.AnimateSize);
        badge = Host.Need<UIElement>("Grid:NotificationIcon");
        Show(false);
    }

    protected override void Check()
    {
        // The chat and explanations cover signs for a while. While the view moves by itself, they pass behind the
        // screen's buttons.
        if (UIGame.Instance.Alive is not { MovesByItself: false }
            || ModalLeftStripDialog.IsChatWindowActive() || UIRoot.IsAnyFloating())
            return;

        // What a producer holds can wait longest.
        var waiting = Array.FindAll(SceneObject.All<ResourceItem>(inactive: false), sign => sign.GoodsOutOfSight != null)
            .MinBy(sign => sign.IsProducer);
        if (waiting != null)
        {
            // They still cover signs for a moment when they close, and the badge would only flash.
            if (wasUnseen)
            {
                place = waiting.PlaceOfGoods;
                Show(true);
                Button.SetImageAtlasSprite(waiting.GoodsOutOfSight!);
            }

            wasUnseen = true;
            return;
        }

        wasUnseen = false;
        Show(false);
    }

    void Show(bool shown)
    {
        Button.GetUIButton()!.SetShown(shown);
        badge.SetShown(shown);
    }

    /// <summary>The middle of a pier's chests, from where all of them are seen.</summary>
    static Vector3 AmongItsNeighbours(Vector3 place)
    {
        var chests = LevelBuilder.Instance.PierChestsObj.Alive?.AllBelow<UIPierChest>(inactive: false) ?? [];
        var pier = chests
            .GroupBy(chest => LevelBuilder.PlaceOfPierChest(chest.Host.Name)?.PierID, chest => chest.Transform.Position)
            .FirstOrDefault(pier => pier.Contains(place));
        return pier == null ? place : pier.Aggregate(static (sum, next) => sum + next) / pier.Count();
    }

    void Lead()
    {
        Audio.Post("Hud/Select");
        if (UIGame.Instance.Alive is { } island)
            island.LeadTo(island.Shows(place) ? place : AmongItsNeighbours(place)); // what is in view is covered by a panel
    }
}
