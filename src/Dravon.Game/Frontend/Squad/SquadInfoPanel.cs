/*
 * Fills a fixed row of mini cards with the members that MissionRequirementSet lists for a barrack;
 * Bind must run before Show, which uses the root and the cards that Bind has attached.
 */
namespace Dravon;

/// <summary>The squad that would attack, to look at only.</summary>
public sealed class SquadInfoPanel
{
    readonly XUIMiniSquadCard[] squadCards =
        [.. Enumerable.Range(0, SquadManager.CardsPerBank).Select(_ => new XUIMiniSquadCard())];

    UIElement ui = null!;

    public void Bind(UIElement root)
    {
        ui = root;
        foreach (var (seat, miniCard) in squadCards.Index())
        {
            miniCard.Bind(root.Host.Need($"Squad Card {seat}"));
            miniCard.EnabledPreviewOnClick();
            miniCard.EnabledPreviewOnPressureTouch();
        }
    }

    public void Show(MetaID? barracksIID)
    {
        var members = MissionRequirementSet.SquadCards(barracksIID);
        foreach (var (seat, miniCard) in squadCards.Index())
        {
            // Seats past the end of the list are hidden and not populated: with two members, seats
            // 0 and 1 show and the rest do not.
            miniCard.GetUIElement()!.SetShown(seat < members.Count);
            if (seat >= members.Count)
                continue;

            miniCard.Populate(members[seat].Card);
            miniCard.HideOverlay();
        }

        ui.SetShown(true);
    }

    public void CleanUp() => Array.ForEach(squadCards, miniCard => miniCard.CleanUp());
}
