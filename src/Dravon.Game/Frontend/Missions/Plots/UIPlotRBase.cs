namespace Dravon;

/// <summary>A resource base on the map. The player's own is entered, anybody else's is attacked.</summary>
public sealed class UIPlotRBase : UIPlotIsland
{
    UISystemText textBlockName = null!;
    string rbaseCardFID = "";

    protected override bool ShowsSign => rbaseCardFID.Length > 0;

    public override void Bind(ArchGrid grid)
    {
        if (UiRoot == null)
            textBlockName = BindIsland(Templates.PrefabPlotRBase!).Need<UISystemText>("SystemText:Name");
    }

    public void SetRBaseCard(MetaID cardID)
    {
        rbaseCardFID = ProfileManager.Instance.FindCard(cardID)?.FID ?? "";
        PlotChanged();
    }

    public override void PlotChanged()
    {
        if (ProfileManager.Instance.FindCard(rbaseCardFID) is not { } card)
            return;

        NameSign(card.FID);
        textBlockName.Text = card.OwnRBase()
            ? TextManager.Msg("ARCH_MyResourceBase")
            : TextManager.Msg("ARCH_TheirResourceBase", ("<OWNER>", card.RBaseOwnerName()));
        if (MissionManager.Instance.FindMission(MissionUID) is { } mission)
            TextBlockLevel.Text = $"{mission.GetStage(Math.Min(card.Value, mission.Stages.Count - 1))?.SkillLevel}";

        ShowStrength(won: false, own: card.OwnRBase());
        ShowResources(card.RBaseDisplayResources());
    }

    public override void OnClick(UIButton? button)
    {
        base.OnClick(button);
        Audio.Post("Hud/Select");
    }

    public override void OnRelease(UIButton? button)
    {
        base.OnRelease(button);
        if (ProfileManager.Instance.FindCard(rbaseCardFID) is not { } card)
            return;

        if (!card.OwnRBase())
        {
            SquadBuilderHelper.TransitionToSquadBuilderOrStart(
                MetaConstsManager.MetaConsts.MissionUID_rBaseEnemy, card.FID);
        }
        else
        {
            UIHelper.ShowServerWaitDialog();
            RBaseManager.Instance.EnterRBase(card.FID, PlotTheme, OnEntered);
        }
    }

    static void OnEntered(bool error, bool fail)
    {
        UIHelper.DismissServerWaitDialog();
        if (error)
        {
            ServerErrorHandler.ProcessServerError();
        }
        else if (fail)
        {
            MenuMode_Helpers.ShowNotice("RBASE_FailEnter_Title", "RBASE_FailEnter_Body", "RBase_FailEnter_Btn");
        }
        else
        {
            IslandManager.Instance.ReleaseUIIsland();
            MenuController.TransitionToMode(MenuModes.RBaseEditor);
        }
    }
}
