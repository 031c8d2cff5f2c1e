namespace Dravon;

/// <summary>A rank that has just been bought is stamped into its place.</summary>
static class RankStamp
{
    /// <summary>By then the dialog that sold it has gone.</summary>
    const float Delay = 0.25f;

    const float Seconds = 0.6f, FirstSize = 2.2f;

    public static void Play(UIElement badge)
    {
        Audio.Post("Hud/Skill_RankUp");
        Tween.Value(badge.Host, FirstSize, 1, Seconds, size => badge.Scale = new(size)).Ease(Ease.OutBack).Delay(Delay);
    }
}
