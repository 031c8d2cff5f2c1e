namespace Dravon;

/// <summary>The hero's level, and a bar that fills once for each level gained.</summary>
public sealed class UIXP : UICounter
{
    UITextBlock? textBlockLevel;
    bool tweening;
    CardsWatch cardVersion;

    /// <summary>The level shown; it trails the real one while the bar fills.</summary>
    int currentXPLevel = -1;

    int level, requiredXPForNextLevel;
    long progressToNextLevel;
    Colour levelColour;

    /// <summary>There is no higher one. What is still earned counts for ranks and events.</summary>
    bool IsTopLevel => requiredXPForNextLevel == 0;

    float Share => IsTopLevel ? 1 : Maths.Clamp01((float)progressToNextLevel / requiredXPForNextLevel);

    protected override void OnCreated()
    {
        base.OnCreated();
        textBlockLevel = Host.Need<UITextBlock>("TextBlock: Level");
    }

    protected override void OnEnabled()
    {
        Tween.CancelAll(Host);
        ReadHero();
        StartLevel(level, Share);
    }

    protected override void OnStep()
    {
        if (cardVersion.Changes())
            ReadHero();
        if (tweening)
            return;

        if (ImageFill == null && currentXPLevel != level)
            StartLevel(level, Share);
        else if (currentXPLevel < level)
            FillTo(1, completesLevel: true);
        else if (ImageFill != null && QOR.Math.Round(Share, 2) > QOR.Math.Round(ImageFill.FillAmount, 2))
            FillTo(Share, completesLevel: false);
    }

    protected override string ToolTip() => TextManager.Msg(
        IsTopLevel ? "TOOLTIP_PlayerStatBar_commodityXP_Top" : "TOOLTIP_PlayerStatBar_commodityXP",
        ("<LEVEL>", MenuMode_Helpers.FormatNumber(level)),
        ("<XPTONEXTLEVEL>", MenuMode_Helpers.FormatNumber(requiredXPForNextLevel - progressToNextLevel)));

    protected override void OnAdd() => MenuController.TransitionToMode(MenuModes.Options);

    void ReadHero()
    {
        MenuMode_Helpers.GetHeroXPProgress(
            out level, out progressToNextLevel, out requiredXPForNextLevel, out levelColour);
        TextBlockAmount.Alive?.Text = MenuMode_Helpers.FormatXPProgress(progressToNextLevel, requiredXPForNextLevel);
    }

    void StartLevel(int shown, float fill)
    {
        (currentXPLevel, tweening) = (shown, false);
        textBlockLevel.Alive?.Text = $"{shown}";
        ImageFill.Alive?.FillAmount = fill;
        ImageFill.Alive?.VertexColour = levelColour;
    }

    /// <summary>A whole bar takes a second.</summary>
    void FillTo(float end, bool completesLevel)
    {
        var bar = ImageFill!;
        tweening = true;
        var seconds = MathF.Abs(end - bar.FillAmount);
        Tween.Value(Host, bar.FillAmount, end, seconds, fill => bar.FillAmount = fill).Then(() =>
        {
            tweening = false;
            if (completesLevel)
                StartLevel(currentXPLevel + 1, 0);
        });
    }
}
