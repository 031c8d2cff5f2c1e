namespace Dravon.Cards;

/// <summary>The five colours of weapons, squad members and buildings.</summary>
public enum DamageElement
{
    Undefined = -1,
    RED,
    GREEN,
    BLUE,
    PURPLE,
    YELLOW,
}
