namespace Dravon.Cards;

/// <summary>A look at another player, or at a resource base, with all the cards that make up its island.</summary>
public sealed class MetaProfilePeek
{
    public MetaUTF8String? Name;
    public MetaID? CartelUID;
    public string? FaceBookID;
    public MetaUTF8String? CartelName;
    public int Icon;
    public MetaCartelRank Rank;
    public MetaID? BodyID;
    public int IconLeaguePersonal, IconLeagueCartel;
    public ServerTime? HaloPersonal, HaloCartel, AttackUntil;

    /// <summary>Friendly ids; <see cref="TroopCount"/> has their numbers in the same order.</summary>
    public string[]? Troops;

    public int[]? TroopCount;
    public int WinTrophy, LoseTrophy;

    /// <summary>The trophies that a defeat really costs.</summary>
    public int LoseTrophy2;

    /// <summary>They travel packed: see <see cref="PackCards"/> and <see cref="UnpackCards"/>.</summary>
    public MetaCard[]? Cards;

    /// <summary>What a victory can win, as "G:n;O:n;E:n".</summary>
    public string? Winnable;

    public void PackCards(IEnumerable<MetaCard> cards) => Cards = [.. cards.Select(PackedCard.Pack)];

    public void UnpackCards()
    {
        if (Cards == null)
            return;

        for (var i = 0; i < Cards.Length; i++)
            Cards[i] = PackedCard.Unpack(Cards[i]);
    }
}
