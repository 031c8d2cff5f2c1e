namespace Dravon;

/// <summary>The light and the sparks around a full-screen card: one timeline for each rarity.</summary>
sealed class RarityEffects(SceneObject dialog)
{
    static readonly string[] Names = ["Common", "Rare", "epic", "Legendary", "Super Legendary"];

    readonly TimelineController[] timelines =
        Array.ConvertAll(Names, name => dialog.Need<TimelineController>($"Timeline Controller {name}"));

    /// <param name="rarity">Unknown for none.</param>
    public void Play(CardRarity rarity)
    {
        foreach (var (index, timeline) in timelines.Index())
        {
            timeline.Host.Active = false;
            timeline.Time = 0;
            timeline.Host.Active = CardRarity.Common + index == rarity;
        }
    }
}
