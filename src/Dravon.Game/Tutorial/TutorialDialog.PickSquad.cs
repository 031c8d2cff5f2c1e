namespace Dravon;

// The free members that the first islands bring.
public sealed partial class TutorialDialog
{
    const int LastPick = 2;

    /// <returns>Whether a pick is due. Its screen opens once the player has nothing else to answer.</returns>
    public static bool DoPickSquadCard_1()
    {
        if (!TutorialEventManager.Instance.DebugNewTutorial || DuePick() is not { } pick)
            return false;

        ShowCharacterConversation(
            [$"TUTORIALDIALOG_PickSquadCard_{pick.ValueUsed}"],
            () => MenuController.Instance.StartCoroutine(DoPickSquadCardA(MenuController.GetMode())));
        return true;
    }

    static MetaCard? DuePick() =>
        ProfileManager.Instance.FindCard("commodityPickSquad") is { Value: >= 1, ValueUsed: <= LastPick } pick ? pick : null;

    static Steps DoPickSquadCardA(MenuModes from)
    {
        if (from is not (MenuModes.MainMenu or MenuModes.Archipelago))
            yield break;

        var menu = MenuController.Instance;
        yield return Wait.Frame;
        while (MenuController.GetMode() == from && (!MenuController.IsFreeForInput || menu.UIHelper.FaderActive))
            yield return Wait.Frame;

        if (MenuController.GetMode() == from && DuePick() != null)
            MenuController.TransitionToMode(MenuModes.PickSquadCard);
    }
}
