using System.Text.Json;

namespace Dravon;

public sealed partial class IslandCards
{
    const string RemoteContext = "Remote Profile";

    (string Theme, string Weather)? look;

    /// <summary>The player's own base. Selects its theme and weather.</summary>
    public IslandCards(int assetLOD)
    {
        CreateContext = "Local Profile";
        EnumerateCardsFromProfile();
        SetAssetLOD(assetLOD);
        ResolveLocalBase();
        ResolveRewards(CompressedRewards());
        SplitBuildingRewards();
        ResolvePathStars();
        ResolveTroops(ProfileManager.Instance.Troops?.Troops, ProfileManager.Instance.Troops?.TroopCount);
        SelectThemeAndWeather();
    }

    /// <summary>One layout of the player's base, with the edits that have not been sent yet.</summary>
    public IslandCards(
        string forceLayoutKey, IReadOnlyList<BuildMoveRequest>? moveRequests,
        IReadOnlyList<LandscapingRequest>? landRequests)
    {
        CreateContext = "Local Profile - Layout : " + forceLayoutKey;
        EditingLayout = true;
        EnumerateCardsFromProfile();
        assetLOD = 0;

        var layout = IslandManager.LayoutIndexFromLayoutKey(forceLayoutKey);
        foreach (var building in Buildings)
            CopyBuildingLayoutToActive(building, layout);
        foreach (var island in cardMap[CardTypes.Island].Cards)
            CopyIslandLayoutToActive(island, layout);
        SyncBuildMoveRequestsToActive(moveRequests ?? []);
        SyncLandscapingRequestsToActive(landRequests ?? []);

        ResolveLocalBase();
        ThemeManager.Instance.BindThemePVP();
    }

    /// <summary>The island of a mission's stage.</summary>
    public IslandCards(MetaMissionData mission, int stage, int assetLOD)
    {
        CreateContext = "PVE Mission";
        IsPvE = true;
        EnumerateCardsFromStage(mission, stage);
        SetAssetLOD(assetLOD);
        ValidateAttributesPVE();
        ResolveSegmentStatus();
        CalculateResourceQuantities(localBase: false);
        ResolveRewards(mission.Stages[stage]);
        ThemeManager.Instance.SelectTheme(
            ArchipelagoManager.Instance.ThemeOfIsland(mission.Stages[stage].IslandIndex));
        ThemeManager.Instance.BindThemePVE();
        NoteLook();
    }

    /// <summary>Another player's base. Selects its theme and weather.</summary>
    public IslandCards(MetaProfilePeek peek, string[]? extraCardIDs, int assetLOD, bool clearConsumables)
    {
        CreateContext = RemoteContext;
        EnumerateCardsFromExternalProfile(peek, extraCardIDs);
        SetAssetLOD(assetLOD);
        ResolveRemoteBase(peek, clearConsumables);
        ResolveRewards(peek.Winnable);
        SplitBuildingRewards();
        var shunt = PierRewardShunt();
        pathTrophiesWin = ForEachPier(pier => new PierShare(pier, shunt).TrophiesWon(peek.WinTrophy));
        pathTrophiesLoss = ForEachPier(pier => new PierShare(pier, shunt).Trophies(peek.LoseTrophy2));
        ResolvePathStars();
        SelectThemeAndWeather();
    }

    /// <summary>A resource base: the buildings of the peek, armed as the stage says.</summary>
    public IslandCards(
        MetaProfilePeek peek, string[]? extraCardIDs, MetaMissionData rBaseMission, int rBaseMissionStage, bool myRBase,
        int assetLOD, bool clearConsumables)
    {
        CreateContext = RemoteContext;
        EnumerateCardsFromStage(rBaseMission, rBaseMissionStage);
        ValidateAttributesPVE();
        var armed = ArmedByStage();
        var stagePaths = GetPierPathCard();

        EnumerateCardsFromExternalProfile(peek, extraCardIDs);
        SetAssetLOD(assetLOD);
        if (GetPierPathCard() == null)
            InsertCard(stagePaths);

        foreach (var building in ArmedByStage())
        {
            if (armed.Find(card => card.FID == building.FID) is not { } model)
                continue;

            armed.Remove(model);
            (building.AF, building.AA) = (model.AF, model.AA);
        }

        ResolveRemoteBase(peek, clearConsumables);
        if (!myRBase)
            ResolveRewards(rBaseMission.Stages[rBaseMissionStage]);
        ThemeManager.Instance.BindThemePVE();
        NoteLook();

        List<MetaCard> ArmedByStage() =>
        [
            .. BuildingCards(BuildingCardDefinition.BuildingSubTypeHomeBase),
            .. BuildingCards(BuildingCardDefinition.BuildingSubTypeBunker),
        ];
    }

    /// <summary>An island of just these cards, which are not copied.</summary>
    public IslandCards(IEnumerable<MetaCard> cards)
    {
        Collect(cards);
        ResolveSegmentStatus();
        CalculateResourceQuantities(localBase: false);
    }

    /// <summary>Brings back this model's theme and weather, which any model made since has replaced.</summary>
    public void RestoreLook()
    {
        if (look is not var (theme, weather))
            return;

        ThemeManager.Instance.BindTheme(theme);
        ThemeManager.Instance.SelectWeather(weather);
    }

    /// <summary>Missions have no locked land.</summary>
    public static string[] AdditionalPVECards() => [.. IslandUnlockSegmentIDs];

    /// <summary>A card that only this client knows; null if nothing defines the id.</summary>
    public static MetaCard? CreateCard(string friendlyID) =>
        Catalog.CardDefinition(friendlyID) is { } definition ? CreateCard(null, null, definition) : null;

    /// <param name="rawPaths">For each pier the corners of its route: "column:row,column:row".</param>
    public static MetaCard CreateCard(MetaIslandPlacementData? placement, string[]? rawPaths, CardDefinition definition)
    {
        var card = new MetaCard { FID = definition.FriendlyID, IID = MetaID.DebugFreeID() };
        if (placement?.Xya is [var x, var y, var a])
            (card.X, card.Y, card.A) = ([x], [y], [a]);
        if (rawPaths == null)
            return card;

        var paths = new PierPaths(ProfileManager.Instance.Rules);
        paths.Initialise();
        foreach (var (pier, corners) in rawPaths.Index())
            paths.SetGridLocations(0, pier, JoinCorners(corners));
        paths.EncodeToCard(card);
        return card;
    }

    static List<GridLocation> JoinCorners(string rawPath)
    {
        var corners = Array.ConvertAll(rawPath.Split(','), corner =>
        {
            var parts = corner.Split(':');
            return new GridLocation(NumberAt(parts, 1), NumberAt(parts, 0)).ToHex();
        });

        List<GridLocation> path = [];
        for (var i = 1; i < corners.Length; i++)
            path.AddRange(
                Hex.Line(corners[i - 1], corners[i]).Skip(i == 1 ? 0 : 1).Select(hex => hex.ToGridLocation()));
        return path;
    }

    static int NumberAt(string[] parts, int index) =>
        int.TryParse(parts.ElementAtOrDefault(index), out var number) ? number : 0;

    void Collect(IEnumerable<MetaCard?> cards)
    {
        var byType = cards.OfType<MetaCard>().ToLookup(card => card.Type);
        cardMap.Clear();
        foreach (var type in SupportedCardTypes.Union(byType.Select(group => group.Key)))
            cardMap[type] = new CardCollection([.. byType[type]]);
    }

    void EnumerateCardsFromProfile()
    {
        List<MetaCard?> cards = [];
        MetaID.ResetDebugFreeID();
        foreach (var card in SupportedCardTypes.SelectMany(type => ProfileManager.Instance.Cards(type)))
        {
            cards.Add(new MetaCard(card));
            MetaID.SetMinimum(card.IID);
        }

        if (!EditingLayout)
        {
            cards.Add(Place<BuildingCardDefinition>(new(RewardTempleFID, RewardTempleX, RewardTempleY, 0)));
            cards.Add(Place<BuildingCardDefinition>(new(PvpCarrierFID, PvpCarrierX, PvpCarrierY, 0)));
        }

        Collect(cards);
    }

    void EnumerateCardsFromStage(MetaMissionData mission, int stageIndex)
    {
        var stage = mission.Stages[stageIndex];
        List<MetaCard?> cards =
            [.. stage.Placements.Select(Place<CardDefinition>),
                .. stage.Attributes.Select(Place<AttributeCardDefinition>)];
        if (Catalog.CardDefinition<IslandCardDefinition>(stage.IslandCardFID) is { } island)
        {
            cards.Add(CreateCard(null, null, island));
            if (Catalog.CardDefinition(PierPaths.CardID) is { } paths)
                cards.Add(CreateCard(null, island.PierPath, paths));
        }

        Collect([.. cards, .. AdditionalPVECards().Select(CreateCard)]);
    }

    void EnumerateCardsFromExternalProfile(MetaProfilePeek peek, string[]? extraCardIDs) => Collect((peek.Cards ?? [])
        .Select(card => new MetaCard(card))
        .Concat((extraCardIDs ?? []).Select(CreateCard))
        .Where(card => card != null && SupportedCardTypes.Contains(card.Type)));

    static MetaCard? Place<T>(MetaIslandPlacementData placement) where T : CardDefinition =>
        Catalog.CardDefinition(placement.CardFID) is T definition ? CreateCard(placement, null, definition) : null;

    void ResolveLocalBase()
    {
        ValidateBuildingAttributes();
        ResolveSegmentStatus();
        CalculateResourceQuantities(localBase: true);
        IsVIP = VIPManager.Instance.GetPlayerIsVIPMember();
        PointsVIP = ProfileManager.Instance.VIP();
    }

    void ResolveRemoteBase(MetaProfilePeek peek, bool clearConsumables)
    {
        ValidateBuildingAttributes();
        ResolveSegmentStatus();
        if (clearConsumables)
            ClearConsumables();
        CalculateResourceQuantities(localBase: false);
        ResolveTroops(peek.Troops, peek.TroopCount);
        IsVIP = true;
        PointsVIP = VIPInfo.PointsIn(peek.Cards ?? []);
        GenerateShuffleZones();
    }

    void SelectThemeAndWeather()
    {
        var island = FirstCard(CardTypes.Island);
        var themes = ThemeManager.Instance;
        themes.SelectTheme(IslandManager.Instance.ThemeFromIslandCard(island));
        themes.BindThemePVP();
        themes.SelectWeather(IslandManager.Instance.WeatherFromIslandCard(island));
        NoteLook();
    }

    void NoteLook() => look = (ThemeManager.Instance.CurrentTheme(), ThemeManager.Instance.SelectedWeatherKey());

    void CopyBuildingLayoutToActive(MetaCard card, int layout)
    {
        if (layout == 0)
            return;

        var placed = card is { X: { } x, Y: { } y, A: { } a, G: { } g }
            && layout < Math.Min(Math.Min(x.Length, y.Length), Math.Min(a.Length, g.Length))
            && (x[layout], y[layout]) != (0, 0);
        if (placed)
            (card.GridX, card.GridY, card.GridA, card.GridG) =
                (card.X![layout], card.Y![layout], card.A![layout], card.G![layout]);
        if (!placed || !BuildingPositionValid(card))
            card.SetRemoved(true);
    }

    static void CopyIslandLayoutToActive(MetaCard card, int layout)
    {
        if (layout == 0 || card.Collection?.ElementAtOrDefault(layout) is not { Length: > 0 } text)
            return;

        try
        {
            var cells = Json.Read<int[]>(text).Chunk(3).Where(cell => cell.Length == 3).ToArray();
            card.X = Array.ConvertAll(cells, cell => cell[0]);
            card.Y = Array.ConvertAll(cells, cell => cell[1]);
            card.A = Array.ConvertAll(cells, cell => cell[2]);
        }
        catch (JsonException e)
        {
            Log.Error($"{card.FID}: the land of layout {layout} cannot be read: {e.Message}");
        }
    }

    void SyncBuildMoveRequestsToActive(IReadOnlyList<BuildMoveRequest> requests)
    {
        foreach (var move in requests)
        {
            if (Card(new MetaID(move.CardID)) is { } card)
                (card.GridX, card.GridY, card.GridA, card.GridG) = (move.Column, move.Row, move.GridA, move.Flags);
        }
    }

    // The card lists only the cells that were ever changed: what is land is the definition's to say.
    void SyncLandscapingRequestsToActive(IReadOnlyList<LandscapingRequest> requests) =>
        LandscapingManager.UpdateIslandCardLandscaping(
            this,
            [.. requests.Where(edit => IslandDefinition?.Heights.ContainsKey(new(edit.Row, edit.Column)) == true)]);

    void ValidateBuildingAttributes()
    {
        foreach (var building in Buildings)
            building.ValidateAttributesCard(Attributes, Catalog);
    }

    /// <summary>A stage arms a building by laying attributes on its cell; on a booster they choose the boost.</summary>
    void ValidateAttributesPVE()
    {
        var laid = Attributes.Where(card => card.ValidPosition);
        foreach (var group in laid.GroupBy(card => GetCardAtLocation(card.Location, CardTypes.Building)))
        {
            if (group.Key is not { } building || Definition(building) is not { } definition)
                continue;

            int[] boosts =
            [
                .. group
                    .Select(card => Catalog.CardDefinition<AttributeCardDefinition>(card.FID)?.Buff)
                    .Select(buff => string.IsNullOrEmpty(buff) ? -1 : definition.HighBoostIndex(buff))
                    .Where(index => index != -1),
            ];
            if (boosts.Length > 0)
                building.U = boosts;
            else
                building.AF = [.. group.Select(card => card.FID)];
        }
    }

    void ResolveSegmentStatus()
    {
        var bought = Attributes
            .Where(card => card.FID.HasPrefix(HomeLand.DeedPrefix) && card.FID.Length > HomeLand.DeedPrefix.Length)
            .Select(card => card.FID[HomeLand.DeedPrefix.Length] - '0')
            .Where(segment => segment is >= 0 and < PierCount);
        unlockedSegments = [.. bought.Prepend(HomeLand.FirstSegment).Distinct()];
        foreach (var segment in unlockedSegments)
            unlockedSegmentFlags[segment] = true;
    }

    void ClearConsumables()
    {
        foreach (var building in Buildings)
        {
            if (building.AF != null)
                building.AA = new int[building.AF.Length];
        }
    }

    void GenerateShuffleZones()
    {
        if (IslandDefinition?.ShuffleZones is not { Length: > 0 } texts)
            return;

        shuffleZones = new int[texts.Length, texts[0].Split(',').Length];
        foreach (var (row, text) in texts.Index())
        {
            var items = text.Split(',');
            for (var column = 0; column < shuffleZones.GetLength(1); column++)
                shuffleZones[row, column] = NumberAt(items, column);
        }
    }

    void ResolveTroops(string[]? ids, int[]? counts)
    {
        if (ids == null || counts?.Length != ids.Length)
            return;

        ResolveMetaTroopMap(ids, counts);
        ResolveMetaTroopList(ids, counts);
        ResolveMetaTroopLookup(ids);
    }

    void ResolveMetaTroopMap(string[] ids, int[] counts)
    {
        foreach (var (id, count) in ids.Zip(counts))
            metaTroopMap[id] = count;
    }

    void ResolveMetaTroopList(string[] ids, int[] counts)
    {
        foreach (var (id, count) in ids.Zip(counts))
            metaTroopList.AddRange(Enumerable.Repeat(id, Math.Max(count, 0)));
    }

    void ResolveMetaTroopLookup(string[] ids)
    {
        foreach (var (index, id) in ids.Index())
            metaTroopLookup[id] = index;
    }
}
