namespace Dravon.Cards;

/// <summary>One row of the guest levels: a privilege, and the points from which a player has it.</summary>
public sealed class VIPInfo
{
    public const string FileName = "VIP.JSON";

    /// <summary>The codes of the privileges that rules ask for.</summary>
    public const string PvPFreeEnemy = "6418D237", MissionLootBoost = "6212FFFF", DailyGems = "GEMDAY01";

    public int Points;
    public string Code = "";
    public float Value1;

    /// <summary>Keys of texts.</summary>
    [RefersTo(NameKind.TextKey)]
    public string Text = "", TipText = "";

    public static int PointsIn(IEnumerable<MetaCard> cards) =>
        cards.Where(card => card.FID is MiscCards.VIP or Commodities.VIP).Sum(card => card.Value);

    /// <returns>The privilege's value at the lowest level that grants it; null if the points reach none.</returns>
    public static float? Granted(IEnumerable<VIPInfo> rows, string code, int points) =>
        rows.Where(row => row.Code == code && row.Points >= 0 && row.Points <= points).MinBy(row => row.Points)?.Value1;
}
