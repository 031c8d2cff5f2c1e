namespace Dravon;

/// <summary>The registry of this game's HUD. Each template's name becomes that of its element.</summary>
public sealed class HUDManager_Brell : HUDManager
{
    const string TextPrompt = "HUD_TextPrompt_CoverPoint";

    public SceneObject? HudDebugOptionsPrefab, HudSkillUseText, HudMissionComplete, HudSpecial;
    public SceneObject? HudHitEffect, HudUI2D, HudSkillPulse, HudTutorialDialog;

    /// <summary>Hits show their damage only while this is set. Its fonts are warmed up with the level.</summary>
    public SceneObject? HudDamageHitText;

    public static new HUDManager_Brell? Instance => HUDManager.Instance as HUDManager_Brell;

    public static void ShowServerErrorHUD(string? errorKey)
    {
        var title = string.IsNullOrEmpty(errorKey) ? "Server Error" : TextManager.Msg(errorKey);
        var error = ServerDataManager.Instance.GetErrorString();
        Show(TextPrompt, bShow: true, bForceShow: true);
        GetHUDElementComponent<HUD_3DTextBase>(TextPrompt)
            .Alive?.SetText($"{title}\n\n{(string.IsNullOrEmpty(error) ? "?" : error)}", forceUpdate: true);
    }

    public void CreateInGameTutorialDialog() => Create(HudTutorialDialog);

    public void WarmUpHUDFonts() =>
        GameAssetManager.Instance.WarmUpFonts(HudDamageHitText == null ? [] : [HudDamageHitText]);

    protected override void CreateGameSpecificHUDs()
    {
        Create(HudDebugOptionsPrefab, shown: true);
        foreach (var template in
            (SceneObject?[])[HudSkillUseText, HudMissionComplete, HudSpecial, HudHitEffect, HudUI2D, HudSkillPulse])
            Create(template);
    }

    void Create(SceneObject? template, bool shown = false)
    {
        if (template != null)
            CreateHUDElementFromPrefab(template, shown);
    }
}
