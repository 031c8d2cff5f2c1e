namespace Dravon.Cards;

/// <summary>Tells the card of a building that is still being placed from those the server knows.</summary>
public static class CardExtensions
{
    public const string FakeCardIID = "fakecard";

    public static bool IsFakeCard(this MetaCard card) => card.IID.ID == FakeCardIID;
}
