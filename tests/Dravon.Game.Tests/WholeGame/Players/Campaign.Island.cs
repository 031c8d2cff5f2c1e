namespace Dravon.Game.Tests;

// She builds whatever is new, saves her gold and oil for the Town Hut, and spends what is of no use for that. While the
// hut is being raised, nothing is saved.
sealed partial class Campaign
{
    /// <summary>Up to this share of the Town Hut's next price is small change.</summary>
    const float SmallChange = 0.08f;

    static readonly string[] Tabs =
    [
        BuildingCardDefinition.BuildingTypeEconomy, BuildingCardDefinition.BuildingTypeSupport,
        BuildingCardDefinition.BuildingTypeDefence,
    ];

    MetaCard[] Buildings => [.. Player.Cards(CardTypes.Building).Where(card => !card.IsFakeCard())];

    MetaCard TownHut => Array.Find(Buildings, card => Player.Building(card)!.IsHeadquarters)!;

    List<CommodityAmount> TownHutPrice => Player.GetHQ() is { LevelUpID: not null } hut ? hut.GetBuildCost(Player) : [];

    bool CanSpare(IEnumerable<CommodityAmount> price)
    {
        var saved = TownHut.UnderConstruction() ? [] : TownHutPrice;
        return price.All(part =>
        {
            var left = Player.Commodity(part.Commodity) - part.Amount;
            var goal = saved.Find(saving => saving.Commodity == part.Commodity).Amount;
            return left >= goal || (left >= 0 && part.Amount <= SmallChange * goal);
        });
    }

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

    bool HireBuilder()
    {
        var builders = Player.NumBuilders();
        var crew = Player.Definition<AttributeCardDefinition>(
            Player.CardWithPrefix(CardTypes.Attribute, AttributeCardDefinition.Builders));
        return crew is { LevelUpID: not null } && Player.CanAfford(crew.LevelUpCost) && Errand(
            "hires a builder",
            () =>
            {
                Tap(UIBuildersInfo.GetAddButton()!);
                Tap("UI Purchase Button");
                TapIfAsked("Button: Purchase");
            },
            () => Player.NumBuilders() > builders);
    }

    bool Build() => Tabs.SelectMany(BuildingCardDefinition.OnOffer)
        .Where(kind => kind.CanBuild(Player) == ResourceErrorType.None)
        .ToList()
        .Exists(kind =>
        {
            var owned = kind.CountOwned();
            return Errand($"builds {kind.BaseID}", () => Place(kind), () => kind.CountOwned() > owned);
        });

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

    /// <param name="leaving">No builder need be kept free for the Town Hut.</param>
    bool Upgrade(bool leaving) => Buildings
        .Where(card => card.CanUpgrade(immediate: false) == ResourceErrorType.None && IsWorthIt(card, leaving))
        .OrderByDescending(card => Player.Building(card)!.IsHeadquarters)
        .ThenByDescending(card => Plenty(Player.Building(card)!))
        .ThenBy(card => Player.Building(card)!.Level)
        .ThenByDescending(card => Player.Building(card)!.IsResourceBuilding())
        .ToList()
        .Exists(card =>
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

    /// <summary>How full the store is that pays for the next level.</summary>
    float Plenty(BuildingCardDefinition building) => building.GetBuildCost(Player)
        .Select(cost => (float)Player.Commodity(cost.Commodity) / (Player.StorageCapacity(cost.Commodity) ?? int.MaxValue))
        .DefaultIfEmpty().Min();

    bool IsWorthIt(MetaCard card, bool leaving)
    {
        var building = Player.Building(card)!;
        if (building.IsHeadquarters
            || TownHutPrice.Exists(part => building.GetStorageCapacities(Player).ContainsKey(part.Commodity)
                && Player.StorageCapacity(part.Commodity) < part.Amount)
            || (building.BuildingSubType == BuildingCardDefinition.BuildingSubTypeSearchplane && planeIsTooWeak))
            return true;

        return building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeWall
            && (leaving || TownHut.UnderConstruction() || Player.BuildersAvailable() > 1)
            && CanSpare(building.GetBuildCost(Player));
    }

    bool FinishForFree() => Buildings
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

    bool Clear() => Player.BuildersAvailable() > 1 && Array.Exists(
        Player.Cards(CardTypes.Placement),
        card => card.FID != PlacementCardDefinition.Cleared && !card.UnderConstruction()
            && Player.Definition<PlacementCardDefinition>(card)!.LevelUpCost is var price
            && CanSpare(price)
            && Errand(
                $"clears {card.FID}",
                () =>
                {
                    Select(card);
                    Tap("Button:Remove", "Button:Remove");
                },
                () => Player.FindCard(card.IID) is not { FID: not PlacementCardDefinition.Cleared } left
                    || left.UnderConstruction()));

    bool Research() => Array.Exists(Buildings, school =>
    {
        if (school.UnderConstruction() || school.GetContentUnderResearch(out _, Player)
            || Array.Find(school.ResearchList(Player.Tunables), CanStudy) is not { } topic)
            return false;

        var level = Knowledge(topic)!.FID;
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
            () => Knowledge(topic)!.FID != level || school.GetContentUnderResearch(out _, Player));
    });

    MetaCard? Knowledge(string topic) => AttributeCardDefinition.GetCard(FriendlyIDs.Base(topic), Player);

    bool CanStudy(string topic) =>
        Player.Definition<AttributeCardDefinition>(Knowledge(topic)) is { LevelUpID: not null } level
        && level.UnmetRequirement(Player) == null && Player.CanAfford(level.LevelUpCost);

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
