namespace Dravon;

/// <summary>The carrier on the map, from which raids on other players start.</summary>
public sealed class UIPlotPVP : UIPlotBase
{
    /// <summary>
    /// Signs shrink less than the sea, so from afar this one sinks on its ship, out of the way of the islands behind.
    /// </summary>
    const float LargestScale = 0.7f, Sinking = 480;

    /// <summary>Of the board with the buttons. Below it the sign is empty, for the ship.</summary>
    const float BoardHeight = 204;

    static readonly Vector2 PressedScale = new(0.9f);

    SceneObject? buildingGO;
    TimelineController? carrierTimelineController;
    CarrierSign? sign;
    UIElement? signGrid;

    protected override SignRank Rank => SignRank.Carrier;

    public override void Bind(ArchGrid grid)
    {
        if (UiRoot == null)
        {
            var copy = BindSign(Templates.PrefabPlotPVP!.Copy(), "PVP");
            (sign, signGrid) = (new(copy, offersClipToGuests: false), copy.Need<UIElement>("Grid: Carrier"));

            // Here the ship herself is touched, and the sign does not always stand over her.
            sign.ButtonAction.SetShown(false);
        }

        buildingGO = Host.Need("Carrier");
        carrierTimelineController = buildingGO.Below<TimelineController>();
        Show(Carrier.IsUnlocked ? "Unlocked" : "Locked");
    }

    public override void OnClick(UIButton? button) => Press(button, PressedScale);

    public override void OnLeave(UIButton? button) => Press(button, Vector2.One);

    public override void OnRelease(UIButton? button)
    {
        if (sign == null)
            return;

        Audio.Post("Hud/Select");
        UIGame.PlayBuildingEffect(buildingGO, "Select");
        Press(button, Vector2.One);
        if (button == sign.ButtonStars)
            sign.ButtonStars.Get<UIIslandPvPStars>().Alive?.OnClickAction(sign.ButtonStars);
        else if (button == sign.ButtonMovie)
            Carrier.PlayMovie();
        else if (Carrier.IsUnlocked)
            MenuMode_Helpers.PromptPlayerBeforePVPShieldLoss(
                () => Carrier.StartRaid(MenuModes.Archipelago, sign.ButtonAttack));
        else
            Carrier.OfferUnlock(OnUnlocked);
    }

    /// <summary>From far away the day's stars would hide the islands behind the ship, unless their chest waits.</summary>
    public override void ShareRoom(SignRoom room, SignRank rank)
    {
        if (rank == Rank)
        {
            GivesWay = !room.IsFree(this, InPicture(WordsIn(room)));
            Take(sign!.ButtonAttack);
            Take(sign.ButtonBuy);
            Take(sign.ButtonMovie);
        }
        else if (rank == SignRank.Prize && Carrier.IsUnlocked)
        {
            var chestWaits = UIIslandPvPStars.GetCanClaimReward(UIIslandPvPStars.GetStarCountX2());
            sign!.ButtonStars.SetDrawn(
                chestWaits || (room.HasNames && room.IsFree(this, SignRoom.AreaOf(sign.ButtonStars))));
            Take(sign.ButtonStars);
        }

        void Take(UIElement part)
        {
            if (part.GetIsVisibleInHierarchy())
                room.Take(this, SignRoom.AreaOf(part));
        }
    }

    protected override Rect WordsIn(SignRoom room) => AroundMiddle(UiRoot!) with { Height = BoardHeight };

    protected override void ArrangeSign()
    {
        sign!.UpdateAttackCost();
        signGrid!.Offset = new(0, Sinking * MathF.Max(0, LargestScale - ButtonPerspectiveScale));
    }

    void OnUnlocked()
    {
        Show("Unlocking");
        Carrier.Celebrate(ResourceManager.PlayerStatTypes.Archipelago);
    }

    void Show(string range)
    {
        sign!.Show(Carrier.IsUnlocked);
        carrierTimelineController.Alive?.PlayRange(range);
    }

    /// <summary>A touch on the ship counts as one on its button.</summary>
    void Press(UIButton? button, Vector2 scale)
    {
        if (sign == null)
            return;

        if (button == null)
            sign.ButtonAttack.Scale = sign.ButtonBuy.Scale = scale;
        else
            button.Scale = scale;
    }
}
