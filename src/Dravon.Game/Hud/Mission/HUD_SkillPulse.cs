namespace Dravon;

/// <summary>The ring around a skill's button that is held or has just fired.</summary>
public sealed class HUD_SkillPulse : HUD_ElementBase
{
    const string ElementName = "PF_SkillattackPulse";
    const float BeforeButton = 20;

    TimeModifier? timeMod;

    protected override void OnCreated() => timeMod = Get<TimeModifier>();

    protected override void OnStep() => timeMod.Alive?.TimeScale = HUD_UI2D.RealSpeed;

    public static void ShowRange(string range, Vector3 position)
    {
        if (HUDManager.GetHUDElement(ElementName).Alive is not { } pulse)
            return;

        HUDManager.Show(ElementName, bShow: true, bForceShow: true);
        pulse.Transform.Position = position with { Z = position.Z - BeforeButton };
        pulse.Get<TimelineController>().Alive?.PlayRange(range);
    }

    public static void HideS() => HUDManager.Show(ElementName, bShow: false, bForceShow: true);
}
