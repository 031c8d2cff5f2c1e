/*
 * Pairs an older stage with the damage done in it; without StageSS, ToString prints a hint to
 * request the results instead.
 */
namespace Dravon.Cards;

/// <summary>The outcome of one older stage.</summary>
public sealed class DEPRECATED_MetaStageResults
{
    public string? UID;
    public DEPRECATED_StageSpreadSheet? StageSS;
    public int TotalDamage;

    public override string ToString() => StageSS == null
        ? $"{UID}\nUse\nRequestStageResults(UID)\n"
        : $"{UID}\n{StageSS.Type}\nTotal Damage = {TotalDamage}\n";
}
