using HarbourID = Dravon.HarbourController.HarbourID;

namespace Dravon;

// What waits for the player in the water of the home island: chests off the piers, and barges in the harbours.
public sealed partial class LevelBuilder
{
    const int RBaseDropRating = 666;

    /// <summary>The docks of that harbour lie one behind the other, so their labels stand in two columns.</summary>
    const float RBaseLabelAside = 3.2f;

    /// <summary>
    /// Chests lie on an arc around a point this far along their pier, nearly evenly: the signs over them are almost as wide
    /// as the gaps.
    /// </summary>
    const float ChestArcCentre = 4;

    const float ChestArcRadius = 12, ChestDraught = 1.5f;

    static readonly float[] PierRewardChestAngles = [0, -34, 34, -68, 68];

    static MetaCard[] RewardCards => ProfileManager.Instance.Cards(CardTypes.Misc);

    static bool ShowsHomeRewards => !RBaseManager.Instance.AtRBase && !MapEditorManager.LayoutEditorOpen;

    /// <summary>After the prefix, a chest's id has a digit for its pier, and may have one for its place there.</summary>
    public static (int PierID, int RewardID)? PlaceOfPierChest(string friendlyID)
    {
        if (!friendlyID.HasPrefix(MiscCards.PierChestPrefix)
            || friendlyID[MiscCards.PierChestPrefix.Length..] is not [var pier, .. var rest])
            return null;

        var (index, place) = (pier - '0', rest is [var digit, ..] ? digit - '0' : 0);
        return (uint)index < PvpPierIndexToID.Length && (uint)place < PierRewardChestAngles.Length
            ? (PvpPierIndexToID[index], place)
            : null;
    }

    /// <summary>Makes the chests that are missing.</summary>
    /// <param name="initialise">All are made anew and float; otherwise they fall from the air.</param>
    /// <param name="pierRequired">-1 for any; so is the place.</param>
    public void CreatePierRewards(bool initialise, int pierRequired, int rewardRequired, Vector3 airDropPos)
    {
        if (grid == null || Route == null || quadrantObj == null || !ShowsHomeRewards || MenuController.Instance == null
            || MapEditorManager.Instance.EditorIslandCards(refresh: true) is not { } island)
            return;

        if (initialise)
            Discard(ref pierChestsObj);
        if (pierChestsObj == null)
        {
            pierChestsObj = new SceneObject("PierChests");
            pierChestsObj.Transform.SetParent(quadrantObj.Transform, keepWorld: false);
        }

        foreach (var card in RewardCards)
        {
            if (PlaceOfPierChest(card.FID) is var (pierID, place)
                && (pierRequired < 0 || pierID == pierRequired) && (rewardRequired < 0 || place == rewardRequired)
                && pierChestsObj.Below<UIPierChest>(card.FID) == null && CanBeStored(card, island))
                CreatePierChest(card, pierID, place, initialise ? null : airDropPos);
        }
    }

    public IslandDecorationDef? GetBargeByRating(int rating) => FindIslandDecorationByTypeID(rating switch
    {
        0 => "BargeCommon",
        1 => "BargeRare",
        2 => "BargeEpic",
        3 or 4 => "BargeLegendary",
        RBaseDropRating => "BargeRBaseRewards",
        _ => null,
    });

    /// <summary>Moors the barges of won raids that are not there yet. A card's value is its dock.</summary>
    public void CreateBargeRewards(bool initialise)
    {
        if (OpenHarbour(HarbourID.Pvp).Alive is not { } harbour)
            return;

        var arrives = false;
        foreach (var card in RewardCards.Where(UIRewardBarge.IsBargeCard))
        {
            if (UIRewardBarge.GetBargeInfoFromCard(card, out var rating, out _))
                arrives |= CreateRewardBarge<UIRewardBargePvP>(harbour, card.Value, card, rating);
        }

        if (arrives && initialise)
            TrackArrival();
    }

    /// <summary>Moors what resource bases have sent. A barge that finds no free dock waits for a later call.</summary>
    public void CreateRBaseRewards(bool initialise)
    {
        if (OpenHarbour(HarbourID.Rbase).Alive is not { } harbour)
            return;

        List<MetaCard> waiting =
        [
            .. RewardCards.Where(card => card.FID == MiscCards.BaseDrop
                && UIRewardBarge.GetRewardResourceCommodityFromCard(card) != null && harbour.FindBargeByCard(card) < 0),
        ];

        // Those that have lain here before get their old docks back.
        for (var dock = 0; dock < harbour.MaxDocks() && waiting.Count > 0; dock++)
        {
            var last = GetPreferenceKeyHarbourDock((int)harbour.ID, dock);
            if (harbour.GetShip(dock) != null || waiting.Find(card => $"{card.IID}" == last) is not { } known)
                continue;

            CreateRewardBarge<UIRewardBargeRBase>(harbour, dock, known, RBaseDropRating);
            waiting.Remove(known);
        }

        var arrives = false;
        foreach (var card in waiting)
            arrives |= CreateRewardBarge<UIRewardBargeRBase>(harbour, harbour.FindFreeDock(), card, RBaseDropRating);

        if (arrives && initialise)
            TrackArrival();
    }

    /// <summary>A chest stays away until the island has a store for all that is in it.</summary>
    static bool CanBeStored(MetaCard chest, IslandCards island) =>
        CardDefinitionManager.Instance.CardDefinition<MiscCardDefinition>(chest.FID)?.GetSellRewards() is { } rewards
        && rewards.TrueForAll(reward => island.GetResourceCapacities().GetValueOrDefault(reward.Commodity, -1) != 0);

    static void TrackArrival()
    {
        if (MapEditorManager.Instance.MapEditorEnabled && UIGame.Instance.Alive is { ActiveAndEnabled: true } view)
            view.SetCheckForTrackRewardShip(cameraCut: false);
    }

    void CreatePierChest(MetaCard card, int pierID, int place, Vector3? fallsFrom)
    {
        if (Route!.GetPierInfoByID(pierID) is not { } pier || GetGridCell(pier.Location).Alive is not { } cell
            || MenuController.Instance.UiPrefabs?.PrefabPierChest.Alive is not { } template)
            return;

        var angle = pier.NeighbourIndex * 60 + PierRewardChestAngles[place] + Rand.RandomFloat(-1, 1);
        var rotation = Quaternion.Euler(0, angle, 0);
        var position = cell.Transform.Position with { Y = PierHeight - ChestDraught }
            + Direction(pier.NeighbourIndex) * ChestArcCentre
            + rotation * Vector3.Forward * (ChestArcRadius + Rand.RandomFloat(-0.5f, 0.5f));

        var piece = template.Copy();
        (piece.Name, piece.Transform.Position, piece.Transform.Rotation) = (card.FID, fallsFrom ?? position, rotation);
        piece.Transform.SetParent(pierChestsObj!.Transform);
        piece.GetOrAdd<ResourceItem>().LinkToCard(card);
        var chest = piece.GetOrAdd<UIPierChest>();
        chest.CardIDs = [card.IID];
        if (fallsFrom == null)
            chest.SetInWater();
        else
            chest.SetInAir(position, rotation);
    }

    HarbourController? OpenHarbour(HarbourID id)
    {
        if (MetaConstsManager.MetaConsts.BargeMax == 0 || !ShowsHomeRewards
            || GetHarbourController(id).Alive is not { } harbour)
            return null;

        LetTapsMeet(harbour.Host);
        harbour.MessageLocator.Alive?.GetOrAdd<HarbourItem>();
        return harbour;
    }

    /// <returns>Whether a barge now sails in, as each does the first time that it is seen in its dock.</returns>
    bool CreateRewardBarge<T>(HarbourController harbour, int dock, MetaCard card, int rating)
        where T : UIRewardBarge, new()
    {
        if (harbour.GetDock(dock) == null || harbour.GetShip(dock) != null || GetBargeByRating(rating) is not { } model
            || CreateIslandAssetInstance(model.FriendlyID)?.GameObject.Alive is not { } ship)
            return false;

        harbour.SetShip(dock, ship);
        (ship.Transform.LocalPosition, ship.Transform.LocalRotation) = (Vector3.Zero, Quaternion.Identity);
        ship.Active = true;
        var barge = ship.GetOrAdd<T>();
        barge.LinkToCard(card);
        barge.LinkToDock(harbour.ID, dock);
        var label = ship.GetOrAdd<ResourceItem>();
        label.LinkToCard(card);
        if (harbour.ID == HarbourID.Rbase)
            label.Aside = ship.Transform.Forward * (dock % 2 == 0 ? RBaseLabelAside : -RBaseLabelAside);

        if (GetPreferenceKeyHarbourDock((int)harbour.ID, dock) == $"{card.IID}")
        {
            barge.SetDocked();
            return false;
        }

        barge.SetSailIn();
        SetPreferenceKeyHarbourDock((int)harbour.ID, dock, $"{card.IID}");
        return true;
    }
}
