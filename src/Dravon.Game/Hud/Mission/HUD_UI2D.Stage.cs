namespace Dravon;

// The banner before each building, what boosts that building, and what holds the member up.
public sealed partial class HUD_UI2D
{
    const float WallBannerScale = 0.9f;

    UIGrid uiGridStage = null!, uiGridStageLine1 = null!, uiGridBooster = null!, uiGridReload = null!;
    UITextBlock uiTextBlockStageValue1 = null!, uiTextBlockStageValue2 = null!, uiTextBlockBoosterDesc = null!;
    UITextBlock uiTextBlockKillsRequiredValue1 = null!, uiTextBlockKillsRequiredValue2 = null!;
    TimelineController timelineStage = null!, timelineReload = null!;
    UITextBlock uiTextBlockGround = null!;
    string groundMessage = "";
    float uiTextBlockStageValue1Scale = 1;
    int currBuilding;

    public static void ShowNextStage(BuildingController? building)
    {
        if (Registered.Alive is not { } hud)
            return;

        hud.ShowStage(++hud.currBuilding, building);
        var buffs = building.Alive?.GetActiveBuffs() ?? [];
        hud.SetBoosterDesc(string.Join('\n', buffs.Select(Describe).OfType<string>()));
    }

    /// <param name="bForce">It goes without its animation.</param>
    public static void ShowReloadPrompt(bool bShow, bool bForce) => Registered.Alive?.PlayReloadPrompt(bShow, bForce);

    /// <summary>Says why the member cannot fire, or is slow. Call it in every step.</summary>
    public static void ShowGround(bool glue, bool smoke)
    {
        if (Registered.Alive is not { } hud)
            return;

        var message = smoke ? "HUD_Smoke" : glue ? "HUD_Glue" : "";
        if (hud.groundMessage == message)
            return;

        hud.groundMessage = message;
        hud.uiTextBlockGround.SetDrawn(message != "");
        if (message != "")
            hud.uiTextBlockGround.Text = TextManager.Msg(message);
    }

    public void ShowStage(int stage, BuildingController? building)
    {
        if (building != null)
            foePanel.BuildingColour = building.GetBuildingColour();

        if (OnBoardingLevel == MoveLesson && !pressedThisStage && stage <= 2)
            stage = 1;
        if (OnBoardingLevel != None && ShowStageHint(stage))
            return;

        hintBox.Hide();
        uiGridStageLine1.SetShown(true);
        ShowTask(building);
        PlayBanner(TextManager.Msg("STAGE_Stage"), $"{stage}/{CountStages()}", 1);
    }

    public void ShowStageWall()
    {
        uiGridStageLine1.SetShown(false);
        uiTextBlockKillsRequiredValue1.Text = uiTextBlockKillsRequiredValue2.Text = "";
        PlayBanner(TextManager.Msg("STAGE_Wall1"), TextManager.Msg("STAGE_Wall2"), WallBannerScale);
    }

    /// <summary>Says what a mech does from now on.</summary>
    /// <param name="round">The first is 1, and begins with the stage's own banner.</param>
    public static void ShowRound(int round, int rounds)
    {
        if (Registered.Alive is not { } hud)
            return;

        hud.uiGridStageLine1.SetShown(true);
        (hud.uiTextBlockKillsRequiredValue1.Text, hud.uiTextBlockKillsRequiredValue2.Text) =
            (TextManager.Msg($"STAGE_Round{round}"), "");
        hud.PlayBanner(TextManager.Msg("STAGE_Round"), $"{round}/{rounds}", 1);
    }

    /// <summary>It shows during slow motion.</summary>
    public void SetBoosterDesc(string? text) => uiTextBlockBoosterDesc.Text = text ?? "";

    static string? Describe(EquippedBuff buff)
    {
        var key = $"BUFFDESC_{buff.Def?.FriendlyID}";
        if (!TextManager.GetHasMessage(key))
            return null;

        return buff.Variables is [var value, ..]
            ? TextManager.Msg(key, ("<VALUE>", value.ToString("G7")))
            : TextManager.Msg(key);
    }

    void BindStage()
    {
        uiGridStage = Host.Need<UIGrid>("Grid:Stage");
        uiGridStageLine1 = Host.Need<UIGrid>("Grid:Line1Collapsable");
        uiTextBlockStageValue1 = Host.Need<UITextBlock>("TextBlock:Stage");
        uiTextBlockStageValue2 = Host.Need<UITextBlock>("TextBlock:StageValue");
        uiTextBlockKillsRequiredValue1 = Host.Need<UITextBlock>("TextBlock:StageInfo");
        uiTextBlockKillsRequiredValue2 = Host.Need<UITextBlock>("TextBlock:StageInfo1");
        timelineStage = Host.Need<TimelineController>("Timeline:Stage");
        uiGridBooster = Host.Need<UIGrid>("PF_Booster");
        uiTextBlockBoosterDesc = uiGridBooster.Host.Need<UITextBlock>("TextBlock:BoosterDesc");
        uiGridReload = Host.Need<UIGrid>("Grid:Reload");
        uiTextBlockGround = Host.Need<UITextBlock>("TextBlock:Ground");
        timelineReload = Host.Need<TimelineController>("Timeline:Reload");
        uiTextBlockStageValue1Scale = uiTextBlockStageValue1.FontScale;
        uiGridStage.SetDrawn(false);
        uiGridReload.SetDrawn(false);
    }

    /// <summary>One for each building that the squad stops to fight, which guns beside the route are too.</summary>
    static int CountStages() => (LevelBuilder.Instance.RouteSections ?? [])
        .SelectMany(stop => stop.AttackInfo)
        .Select(attack => MissionManager.GetIslandCards()?.GetBuildingCardAtLocation(attack.BuildingLocation))
        .Distinct()
        .Count(card => card?.IsEmptyVehicleBunker() == false);

    void StartStages()
    {
        currBuilding = 0;
        PlayReloadPrompt(show: false, force: true);
    }

    void ShowTask(BuildingController? building)
    {
        var (task, target) =
            (building.Alive?.OverrideKillRequirementText ?? "", building.Alive?.OverrideKillRequirementText2 ?? "");
        if (building.Alive?.BuildingSubType == BuildingCardDefinition.BuildingSubTypeHomeBase
            && MissionManager.ActiveMissionInstance is { IsBossMission: true })
            (task, target) = ("STAGE_Boss1", "STAGE_Boss2"); // nobody takes his headquarters in one raid

        uiTextBlockKillsRequiredValue1.Text = TextManager.Msg(task != "" ? task : "STAGE_KillsRequired");
        if (building != null)
        {
            uiTextBlockKillsRequiredValue2.Text = target != ""
                ? TextManager.Msg(target)
                : " " + TextManager.Msg("STAGE_KillsRequired2", building.Defenders.Left);
        }
    }

    void PlayBanner(string title, string value, float scale)
    {
        (uiTextBlockStageValue1.Text, uiTextBlockStageValue2.Text) = (title, value);
        uiTextBlockStageValue1.FontScale = uiTextBlockStageValue2.FontScale = uiTextBlockStageValue1Scale * scale;
        uiGridStage.SetDrawn(true);
        timelineStage.PlayRange("Stage", forceUpdate: true);
    }

    void PlayReloadPrompt(bool show, bool force)
    {
        uiGridReload.SetDrawn(true);
        var playing = timelineReload.ActiveRange?.Identifier;
        if (show && playing is not (null or "ReloadAppear" or "ReloadLoop"))
            timelineReload.PlayRange("ReloadAppear");
        else if (!show && force)
            timelineReload.PlayRange("Default", forceUpdate: true);
        else if (!show && playing is not (null or "ReloadDisappear" or "Default"))
            timelineReload.PlayRange("ReloadDisappear");
    }
}
