namespace Dravon;

/// <summary>The carrier on the map, from which raids on other players start.</summary>
public sealed class UIPlotPVP : UIPlotBase
{
    static readonly Vector2 PressedScale = new(0.9f);

    SceneObject? buildingGO;
    TimelineController? carrierTimelineController;
    CarrierSign? sign;

    public override void Bind(ArchGrid grid)
    {
        if (UiRoot == null)
            sign = new(BindSign(Templates.PrefabPlotPVP!.Copy(), "PVP"), offersClipToGuests: false);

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

    protected override void ArrangeSign() => sign!.UpdateAttackCost();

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

        if (button == null || button == sign.ButtonAction)
            sign.ButtonAttack.Scale = sign.ButtonBuy.Scale = scale;
        else
            button.Scale = scale;
    }
}
