using static Dravon.HarbourController;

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
        // The chat covers all signs, and while the view moves by itself, they pass behind the screen's buttons.
        if (UIGame.Instance.Alive is not { MovesByItself: false } island
            || ModalLeftStripDialog.IsChatWindowActive())
            return;

        foreach (var (where, goods, isCovered) in Waiting())
        {
            if (!isCovered && island.Shows(where))
                continue;

            // The chat still covers all signs for a moment when it closes, and the badge would only flash.
            if (wasUnseen)
            {
                place = where;
                Show(true);
                Button.SetImageAtlasSprite(goods);
            }

            wasUnseen = true;
            return;
        }

        wasUnseen = false;
        Show(false);
    }

    static IEnumerable<(Vector3 Place, string Goods, bool IsCovered)> Waiting()
    {
        if (RewardManager.TempleGiftWaits
            && MissionManager.GetIslandCards()?.Card(CardTypes.Building, IslandCards.RewardTempleFID) is { } temple
            && LevelBuilder.Instance.GetGridCell(temple).Alive is { } cell)
            yield return (cell.Transform.Position, Commodities.Gem, UIContextPanel.LabelOf(temple).Alive?.IsCovered == true);

        foreach (var id in (HarbourID[])[HarbourID.Rbase, HarbourID.Pvp])
        {
            // While one of the rivals' barges is being unloaded, the others have to wait.
            if (LevelBuilder.Instance.GetHarbourController(id).Alive?.GetBestInvokableBarge().Alive is { } barge
                && barge.GetCard() is { } card && !card.UnderConstruction())
                yield return (
                    barge.Transform.Parent!.Position, // its dock, to which it may still be sailing
                    UIRewardBarge.GetRewardResourceCommodityFromCard(card) ?? Commodities.Gold,
                    barge.GetMode() == UIRewardBarge.Mode.Docked && barge.Get<ResourceItem>().Alive?.IsCovered == true);
        }

        foreach (var chest in LevelBuilder.Instance.PierChestsObj.Alive?.AllBelow<UIPierChest>(inactive: false) ?? [])
        {
            if (chest.CanInvoke() && chest.Goods is { } goods)
                yield return (chest.Transform.Position, goods, chest.Get<ResourceItem>().Alive?.IsCovered == true);
        }

        // Behind the screen's buttons, a producer that is full looks as if it had nothing to give.
        foreach (var card in ProfileManager.Instance.Rules.Cards(CardTypes.Building))
        {
            card.GetProductionValues(out var produces, out _, out var cap);
            if (produces && card.ProductionValue() >= cap
                && BuildingCardDefinition.Definition(card)?.GetProductionCommodity() is { } goods
                && UIContextPanel.LabelOf(card).Alive is { IsCovered: true } label && label.CanCollect()
                && UIGame.Instance.Shows(label.Transform.Position))
                yield return (label.Transform.Position, goods, true);
        }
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
