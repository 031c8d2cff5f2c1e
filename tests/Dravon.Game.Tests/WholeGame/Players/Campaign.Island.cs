namespace Dravon.Game.Tests;

// Her errands at home. What she spends on, Thrift decides.
sealed partial class Campaign
{
    Thrift Purse => new(Player);

    static string? QuestKind => Quest is { Helper: [var helper, ..] } && helper.Split(':') is ["BUPG", var kind] ? kind : null;

    /// <summary>Every bubble once: over mines, over chests at the piers, over barges from resource bases.</summary>
    void Harvest()
    {
        HashSet<MetaID?> tried = [];
        while (SceneObject.All<ResourceItem>(inactive: false)
            .FirstOrDefault(label => label.GetMode() == ResourceItem.Mode.Collect && tried.Add(label.CardID))
            .Alive is { } label)
        {
            var place = label.Transform.Position;
            Errand($"collects from {label.GetCard()?.FID}", () =>
            {
                LookAt(place);
                var drawn = label.Alive?.Get<UICanvasDrawer>().Alive?.DrawableElement;
                if (drawn.Alive?.Host.Need<UIButton>("Button:Collect").Alive is { } bubble && UILocator.Locate(bubble) != null)
                    Tap(bubble);
            });
        }
    }

    /// <summary>All at once, as soon as one tells that it is empty.</summary>
    void LoadGuns()
    {
        var guns = Array.FindAll(Purse.Buildings, card => card.BuildingIsReloadType() && !card.HasFullAmmo());
        if (Array.Find(guns, card => card.AmmoConsumed() && !card.UnderConstruction()) is { } empty
            && Player.CanAfford(guns.SelectMany(gun => gun.ScaledReloadCosts())))
            Errand("loads her guns", () =>
            {
                Select(empty);
                Tap("Button:RearmAll", "Button:Rearm");
            });
    }

    bool HireBuilder()
    {
        var builders = Player.NumBuilders();
        return Purse.Hire() != null && Errand(
            "hires a builder",
            () =>
            {
                Tap(UIBuildersInfo.GetAddButton()!);
                Tap("UI Purchase Button");
                TapIfAsked("Button: Purchase");
            },
            () => Player.NumBuilders() > builders);
    }

    bool Build() => Purse.ToBuild().Exists(kind =>
    {
        if (InTheWay(kind) is { Count: > 0 } wild)
            return wild.Exists(Clear);

        var owned = kind.CountOwned();
        return Errand($"builds {kind.BaseID}", () => Place(kind), () => kind.CountOwned() > owned);
    });

    /// <summary>The palms and rocks on a crowded island's best place for such a building.</summary>
    List<MetaCard> InTheWay(BuildingCardDefinition kind) =>
    [
        .. UIBuildDialogBase.FindBuildingPlot(MissionManager.GetIslandCards()!, kind).Alive is { } plot
            ? kind.Footprint(plot.Location, 0).Select(cell => Player.GetPlacementCardAtLocation(cell)).OfType<MetaCard>()
                .Where(card => card.FID != PlacementCardDefinition.Cleared)
            : [],
    ];

    void Place(BuildingCardDefinition kind)
    {
        if (Quest?.Helper is [var helper, ..] && helper.EndsWith($":{kind.BaseID}", StringComparison.Ordinal))
            Tap("Button:Quest");
        else
            Tap("Button:Build", $"Button:{kind.BuildingType}");

        Hand.Wait(1.5f);
        UIBuildPanel? Panel() => SceneObject.All<UIBuildPanel>(inactive: false).FirstOrDefault(panel => panel.Def == kind);
        Await(() => Panel() != null, $"panel of {kind}");
        Tap(Panel()!.GetUIButton()!);
        Tap("Button:OK");
    }

    bool Upgrade(bool leaving) => Purse.ToRaise(leaving, planeIsTooWeak, QuestKind).Exists(card =>
    {
        var (id, level) = (card.IID, card.FID);
        return Errand(
            $"raises {level}",
            () =>
            {
                Select(card);
                Tap("Button:Upgrade");
                Await(UIUpgradeDialog.IsShowing, "offer");
                Tap(UIUpgradeDialog.GetUpgradeButton()!);
            },
            () => Player.FindCard(id) is { } now && (now.FID != level || now.UnderConstruction()));
    });

    bool FinishForFree() => Purse.Buildings
        .Where(card => card.TimeTillUpgrade() > TimeSpan.FromSeconds(10) && card.GetFinishCost() == 0)
        .ToList()
        .Exists(card => Errand(
            $"finishes {card.FID}",
            () =>
            {
                Select(card);
                Tap("Button:FinishNow");
            },
            () => !Player.FindCard(card.IID)!.UnderConstruction()));

    bool Clear() => Player.BuildersAvailable() > 1 && Array.Exists(Player.Cards(CardTypes.Placement), Clear);

    bool Clear(MetaCard card) =>
        card.FID != PlacementCardDefinition.Cleared && !card.UnderConstruction()
        && Player.Definition<PlacementCardDefinition>(card)!.LevelUpCost is var price
        && Purse.CanSpare(price)
        && Errand(
            $"clears {card.FID}",
            () =>
            {
                Select(card);
                Tap("Button:Remove", "Button:Remove");
            },
            () => Player.FindCard(card.IID) is not { FID: not PlacementCardDefinition.Cleared } left
                || left.UnderConstruction());

    bool Research() => Array.Exists(Purse.Buildings, school =>
    {
        if (Purse.Topic(school) is not { } topic)
            return false;

        var level = Purse.Knowledge(topic)!.FID;
        return Errand(
            $"studies {level}",
            () =>
            {
                Select(school);
                Tap("Button:Research");
                Hand.Wait(1);
                Tap($"Troop: {FriendlyIDs.Base(topic)}");
                Hand.Wait(1);
                Tap("Button:Upgrade");
            },
            () => Purse.Knowledge(topic)!.FID != level || school.GetContentUnderResearch(out _, Player));
    });

    bool TendBarges()
    {
        var barges = Array.FindAll(Player.Cards(CardTypes.Misc), UIRewardBarge.IsBargeCard);
        if (Array.Find(barges, IsUnlocked) is { } full)
            return Errand("empties a barge", () => Board(full, "Button:Claim"), () => Player.FindCard(full.IID) == null);

        return barges is [var next, ..] && !Array.Exists(barges, barge => barge.UnderConstruction()) && Errand(
            "unlocks a barge", () => Board(next, "Button:StartUnlock"),
            () => Player.FindCard(next.IID)?.UnderConstruction() != false);

        static bool IsUnlocked(MetaCard barge) => UIRewardBarge.GetBargeInfoFromCard(barge, out _, out var level) && level > 0;

        void Board(MetaCard barge, string button)
        {
            LookAt(LevelBuilder.Instance.GetHarbourController(HarbourController.HarbourID.Pvp)!.Transform.Position);
            Tap($"Barge:Pvp:{barge.Value}");
            TapIfAsked(button);
        }
    }
}
