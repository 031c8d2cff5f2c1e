namespace Dravon;

/// <summary>Lets the player choose one of their squad's members.</summary>
public sealed partial class ModalPickSquadMemberDialog
{
    // Later: opens the list of those that pass the filter.
    public static void InvokeAsync(
        bool showRemoveCard, Func<MetaCard, bool> filter,
        Action<MetaID?, XUIGroupedCardList.UICardGroup.SpecialType> onComplete)
    {
    }
}
