namespace Dravon;

/// <summary>What the two sides of a hit have in common: a colour, and keys that conditions can ask for.</summary>
public abstract partial class DamageHandlerBase
{
    public enum Owner
    {
        Unknown,
        Player,
        Enemy,
    }

    public Dictionary<string, bool> ActiveKeys { get; } = [];

    protected DamageElement Element { get; set; } = DamageElement.Undefined;

    public DamageElement GetDamageElement() => Element;

    /// <param name="key">In upper case.</param>
    public void SetKeyActive(string key) => ActiveKeys[key] = true;

    public void ParseConditionStrings()
    {
    }

    /// <param name="forcedRandom">-1 to draw a number.</param>
    public void UpdateConditions(int shotNumber, Vector3 position, int rank, int rarity, float forcedRandom)
    {
    }
}
