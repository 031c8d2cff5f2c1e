namespace Dravon;

// One line of advice over a building that wants something of the player.
public sealed partial class ResourceItem
{
    const int LowAmmo = 20;

    UITextBlock? textBlockMessage;
    UIImage? imageMessage;

    /// <summary>Null while there is nothing to say.</summary>
    string? buildMessage;

    /// <summary>A defence has little or nothing left to fight with. Other advice can wait.</summary>
    bool warns;

    /// <summary>What says the same without words; null for advice that is never given by many at once.</summary>
    string? messagePicture;

    CardsWatch messageCards;

    /// <returns>The key of the advice for a building of the island; null if it needs none.</returns>
    public static string? AdviceFor(MetaCard card, IslandCards island)
    {
        if (BuildingCardDefinition.Definition(card) is not { BuildingSubType.Length: > 0 } building
            || card.IsFakeCard() || card.UnderConstruction() || card.GetContentUnderResearch(out _))
            return null;

        return building.BuildingSubType switch
        {
            BuildingCardDefinition.BuildingSubTypeHomeBase when LacksTurret(card, island) => "BUILDMESSAGE_HQMissingTurret",
            BuildingCardDefinition.BuildingSubTypeHomeBase when MayRequestTroops() => "BUILDMESSAGE_HQMissingTroops",
            BuildingCardDefinition.BuildingSubTypeBootcamp or BuildingCardDefinition.BuildingSubTypeWarfactory
                when MayResearch(card) => "BUILDMESSAGE_ResearchAvailable",
            BuildingCardDefinition.BuildingSubTypeTurret when card.CanReArm() && card.AssignedAmmo() < LowAmmo =>
                card.AssignedAmmo() == 0 ? "BUILDMESSAGE_TurretNoAmmo" : "BUILDMESSAGE_TurretLowAmmo",
            BuildingCardDefinition.BuildingSubTypeStorage
                when island.NormalisedCommodityResourceQuantity(building.ResourceCommodity()) >= 1 => "BUILDMESSAGE_StorageFull",
            _ when building.IsVehicleBunker()
                && (card.GetAssignedVehicleAttribute() == null || card.IsEmptyVehicleBunker()) =>
                "BUILDMESSAGE_VehicleBunkerUnarmed",
            _ => null,
        };
    }

    /// <summary>The mech may be stored in the place of a gun, and empty places before the guns.</summary>
    static bool LacksTurret(MetaCard headquarters, IslandCards island) =>
        (headquarters.AssignedFIDs ?? []).Count(id =>
            id is not ("" or AttributeCardDefinition.EmptySlot) && !DefenceSlots.IsMech(id))
        < island.CountAvailableHQTurretSlots();

    static bool MayRequestTroops() =>
        Profile.GetHQTroopInfo(out var used, out var limit) && used < limit
        && Profile.FindCard(MiscCards.TroopRequest)?.UnderConstruction() != true;

    static bool MayResearch(MetaCard school)
    {
        Profile.GetResearchInfo(school.ResearchList(MetaConstsManager.MetaConsts), out var unlocked, out _, out _);
        return unlocked > 0;
    }

    void ForgetMessage() => (buildMessage, messageCards) = (null, default);

    void MessageBegin()
    {
        if (AttachCanvasDrawer<UIGrid>("Grid:Message").Alive is not { Host: var sign })
            return;

        (textBlockMessage, imageMessage) = (sign.Need<UITextBlock>("TextBlock:Message"), sign.Need<UIImage>("Image:Message"));
        textBlockMessage.Text = buildMessage ?? "";
        shownPart.Alive?.Visibility = UIElement.VisibilityType.Hidden; // until its turn finds room
    }

    void MessageUpdate()
    {
        if (!UpdateBuildMessage())
        {
            SetMode(Mode.Inactive);
            return;
        }

        textBlockMessage.Alive?.Text = buildMessage!;
        if (ResourceManager.Instance.IsMyUpdate(this))
        {
            var repeats = ResourceManager.Instance.IsRepeated(this);
            textBlockMessage.Alive?.SetShown(!repeats);
            imageMessage.Alive?.SetShown(repeats);
            if (repeats)
                imageMessage.Alive?.AtlasSprite = messagePicture!;

            // While a building is being placed, its buttons must be free, wherever it goes. And the guide speaks alone.
            shownPart.Alive?.Visibility = !UIBuildConfirmation.IsShowing() && !TutorialDialog.IslandInteractionRequired()
                && ResourceManager.Instance.HasRoom(this)
                ? UIElement.VisibilityType.Visible
                : UIElement.VisibilityType.Hidden;
        }
    }

    /// <summary>Advice gives way to goods, timers, warnings, and the advice of a building in front of its own.</summary>
    public bool GivesWayTo(ResourceItem other) =>
        other.shownPart.Alive is { Visibility: UIElement.VisibilityType.Visible } theirs && shownPart.Alive is { } mine
        && (other.GetMode() != Mode.Message
            || (other.warns == warns ? Distance(other) < Distance(this) : other.warns))
        && PlaceOf(mine).Overlaps(ScreenRoom.AreaOf(theirs));

    /// <summary>Of a dozen empty guns or full stores one says so, and a picture does for the others.</summary>
    public bool Repeats(ResourceItem other) =>
        messagePicture != null && other.buildMessage == buildMessage && !other.IsCovered
        && other.shownPart.Alive is { Visibility: UIElement.VisibilityType.Visible }
        && other.textBlockMessage.Alive is { Visibility: UIElement.VisibilityType.Visible };

    /// <summary>By the layout, which knows it also while the sign is hidden and its object stays where it was.</summary>
    static Rect PlaceOf(UIElement sign)
    {
        var label = sign.Parent!;
        var around = ScreenRoom.AreaOf(label);
        var scale = around.Width / label.RenderSize.Width;
        return new(around.Min + sign.RenderOffset * scale, sign.RenderSize.ToVector() * scale);
    }

    static float Distance(ResourceItem label) =>
        Vector3.DistanceSquared(label.Transform.Position, UIGame.CachedInstance!.Camera3D!.Transform.Position);

    bool UpdateBuildMessage()
    {
        var editor = MapEditorManager.Instance;
        if (temporaryCollect || !editor.MapEditorEnabled)
            return false;

        if (IsRewardTemple)
        {
            UpdateTempleMessage();
        }
        else if (messageCards.Changes())
        {
            var island = editor.EditorIslandCards(refresh: true);
            var key = island?.Card(CardID) is { } card ? AdviceFor(card, island) : null;
            buildMessage = key == null ? null : TextManager.Msg(key);
            (warns, messagePicture) = key switch
            {
                "BUILDMESSAGE_TurretNoAmmo" or "BUILDMESSAGE_TurretLowAmmo" or "BUILDMESSAGE_VehicleBunkerUnarmed" =>
                    (true, "Icon_Reload"),
                "BUILDMESSAGE_StorageFull" => (false, "Icon_PKG"),
                _ => (false, null),
            };
        }

        return buildMessage != null;
    }

    void UpdateTempleMessage()
    {
        if (!RewardManager.GetRewardTempleTimeRemaining(out var left, out _))
            buildMessage = null;
        else if (shownTime.Changes(left) || buildMessage == null)
            buildMessage = TextManager.Msg("BUILDMESSAGE_RewardDaysToGo", MenuMode_Helpers.FormatTimeShort(left));
    }
}
