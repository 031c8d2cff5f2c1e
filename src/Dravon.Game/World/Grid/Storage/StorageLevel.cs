namespace Dravon;

/// <summary>How full a store looks: it follows the true level gently.</summary>
public class StorageLevel : Script
{
    const float EaseRate = 1.75f;
    const float Wobble = 0.05f;

    /// <summary>In radians a second.</summary>
    const float SloshRate = 1.5f;

    bool dynamicRefresh;
    float targetStorageLevel;
    float displayTimer;

    public float RawStorageLevel { get; private set; }

    public virtual string Commodity => "";

    protected override void OnStep()
    {
        if (dynamicRefresh && MapEditorManager.ValidInstance && MapEditorManager.Instance.MapEditorEnabled
            && MapEditorManager.Instance.EditorIslandCards(refresh: false) is { } islandCards)
            targetStorageLevel = MathF.Min(islandCards.NormalisedCommodityResourceQuantity(Commodity), 1); // prizes may not fit

        RawStorageLevel += Clock.Delta * (targetStorageLevel - RawStorageLevel) * EaseRate;
    }

    public virtual void SetNormalisedLevel(float level) => targetStorageLevel = level;

    /// <param name="state">Follow the player's own stock while the home island is shown.</param>
    public void SetDynamicUpdate(bool state) => dynamicRefresh = state;

    /// <summary>The level with the slosh of a liquid. Asking moves the slosh on, so ask once in a step.</summary>
    public float DisplayStorageLevel()
    {
        displayTimer = (displayTimer + Clock.Delta) % (MathF.Tau / SloshRate);
        var amplitude = RawStorageLevel < 0.1f ? RawStorageLevel * 0.25f : Wobble;
        return MathF.Min(RawStorageLevel, 1 - Wobble) + amplitude * MathF.Sin(displayTimer * SloshRate);
    }
}
