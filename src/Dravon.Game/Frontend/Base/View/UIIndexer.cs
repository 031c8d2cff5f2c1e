namespace Dravon;

/// <summary>Makes a pier tappable, and lets its jetties flash while it is selected.</summary>
public sealed class UIIndexer : UISelectable
{
    const string FlashOn = "FLASH_ON", FlashOff = "FLASH_OFF";

    /// <summary>The index of the land segment that it belongs to.</summary>
    public int PierID = -1;

    /// <summary>The number that the player knows it by.</summary>
    public int PierNumberUI = -1;

    bool flashes;

    public List<Renderer> JettyRenderers() => [.. Named<Renderer>("jetty_")];

    public TimelineController? JettyPulseTimeline() => Named<TimelineController>("jettypulse").FirstOrDefault();

    /// <summary>A held base's screen says it in each step, because whoever lets the pier go ends it.</summary>
    public void Flash(bool state)
    {
        if (state == flashes)
            return;

        flashes = state;
        foreach (var jetty in JettyRenderers())
        {
            if (jetty.Material.Alive is not { } material)
                continue;

            material.Keywords = [.. material.Keywords.Except([FlashOn, FlashOff]), state ? FlashOn : FlashOff];
        }
    }

    public void Pulse() => JettyPulseTimeline().Alive?.PlayRange("Active", true);

    public bool IsThisPierUnlocked() =>
        MapEditorManager.Instance.EditorIslandCards(true)
            ?.GetSegmentsUnlockedFlags()?.ElementAtOrDefault(PierID) == true;

    /// <param name="unlockedAtLevel">Always 0: land is bought, it does not come with a level.</param>
    public bool UnlockStatus(out int unlockedAtLevel)
    {
        unlockedAtLevel = 0;
        return IsThisPierUnlocked();
    }

    IEnumerable<T> Named<T>(string part) where T : Component =>
        Host.AllBelow<T>().Where(found => found.Host.Name.Contains(part, StringComparison.OrdinalIgnoreCase));
}
