/*
 * Asks the server to uncover cells, to grant the cards of resource bases and to sell chests and
 * drops, each in a coroutine run by the menu controller. An uncovering goes from the price prompt
 * to Uncover, which puts the cell into the grid's buffer, redraws, waits for the reply and then
 * has a resource base on that cell validated. A sale keeps its cell in a buffer of its own kind in
 * the same way. A cell leaves its buffer whatever the reply was, and the map is refreshed after
 * that.
 */
namespace Dravon;

// What the map asks of the server. The map shows each change at once, and takes it back if the server disagrees.
public sealed partial class ArchipelagoManager
{
    /// <summary>The map is not left while any are under way.</summary>
    public int RequestUncoverCount { get; private set; }

    /// <summary>The cells that the player has paid for.</summary>
    public static IEnumerable<GridLocation> UncoveredCells =>
        ProfileManager.Instance.FindCard(MiscCards.Uncovered) is { X: { } columns, Y: { } rows }
            ? rows.Zip(columns, (row, column) => new GridLocation(row, column))
            : [];

    /// <summary>Those, and the cells in open sight.</summary>
    public IEnumerable<GridLocation> OpenCells
    {
        get
        {
            // Read once into a set, so that the profile's card is not searched again for each cell
            // of the map.
            var uncovered = UncoveredCells.ToHashSet();
            // Cells come row by row: with 5 columns, index 7 is row 1, column 2.
            return Enumerable.Range(0, Rows * Columns)
                .Select(index => new GridLocation(index / Columns, index % Columns))
                .Where(cell => GridRadarLevels[cell.Row, cell.Column] == 0 || uncovered.Contains(cell));
        }
    }

    /// <summary>
    /// 0 without a search plane. If there are several, the first among the building cards counts,
    /// not the highest.
    /// </summary>
    public static int SearchPlaneLevel => BuildingLevel(BuildingCardDefinition.BuildingSubTypeSearchplane);

    /// <returns>0 if the player has no such building.</returns>
    public static int BuildingLevel(string subType) => ProfileManager.Instance.BuildingCards
        .Select(card => BuildingCardDefinition.Definition(card))
        .FirstOrDefault(building => building?.BuildingSubType == subType)?.Level ?? 0;

    /// <param name="priceIsShown">Otherwise the player is always asked.</param>
    public void RequestUncoverArch(int x, int y, bool priceIsShown = true) =>
        MenuController.Instance.StartCoroutine(RequestUncoverArch_Async(new GridLocation(y, x), priceIsShown));

    /// <summary>
    /// Gives the player the card of the resource base on that cell, if there is one and it is lacking.
    /// </summary>
    public void ValidateRBase(int x, int y, ServerResponseDel del) =>
        MenuController.Instance.StartCoroutine(ValidateResourceBases_Async([new(y, x)], del));

    /// <summary>Also where a base has just taken the place of a ladder.</summary>
    public void ValidateRBases(ServerResponseDel del) =>
        MenuController.Instance.StartCoroutine(ValidateResourceBases_Async([.. OpenCells], del));

    public void RequestSellChest(MetaCard chestCard, ArchGridCell cell, UIPlotChest uiChest)
    {
        cell.ReleaseChest();
        MenuController.Instance.StartCoroutine(
            Sell_Async(chestCard, uiChest, cell.Location, cell.Parent.ChestSoldBuffer));
    }

    public void RequestSellArchDrop(MetaCard dropCard, ArchGridCell cell, UIPlotArchDrop uiArchDrop)
    {
        cell.ReleaseArchDrop();
        MenuController.Instance.StartCoroutine(
            Sell_Async(dropCard, uiArchDrop, cell.Location, cell.Parent.ArchDropSoldBuffer));
    }

    /// <summary>
    /// Once the player has uncovered enough cells, a price already in view needs only the check of
    /// the purchase; otherwise the dialog asks.
    /// </summary>
    static void ConfirmUncover(CommodityAmount cost, bool priceIsShown, Action<bool> answer)
    {
        if (priceIsShown && UncoveredCells.Count() >= MetaConstsManager.MetaConsts.ConfirmationArchUnlockHexPrompt)
        {
            XUIPurchaseButton.CheckPurchaseIsValid(cost, control: null!, _ => answer(true), onCancel: _ => answer(false));
        }
        else if (ModalPurchasePromptDialog.FetchDialog().Alive is { } dialog)
        {
            dialog.SetActionHandler(_ => answer(true));
            dialog.SetCloseHandler(_ => answer(false));
            dialog.InvokeDialogForCommodity(
                TextManager.Msg("ARCH_UnlockHex_ConfirmTitle"), TextManager.Msg("ARCH_UnlockHex_ConfirmDesc"), cost,
                TextManager.Msg("ARCH_UnlockHex_ConfirmButton"));
        }
        else
        {
            // With no dialog to ask through, the answer is yes; without one the caller would wait
            // until the map is left.
            answer(true);
        }
    }

    Steps RequestUncoverArch_Async(GridLocation cell, bool priceIsShown)
    {
        // Worked out before the prompt, so that the price the player agrees to is the one that
        // Uncover holds back.
        var cost = new CommodityAmount(
            Commodities.Gold, ProfileManager.Instance.Rules.RevealPrice(GridRevealCosts[cell.Row, cell.Column]));
        // Stays null until there is an answer. Leaving the map also ends the wait, and null then
        // counts as a no.
        bool? confirmed = null;
        ConfirmUncover(cost, priceIsShown, answer => confirmed = answer);
        yield return Wait.While(() => confirmed == null && MenuController.GetMode() == MenuModes.Archipelago);
        if (confirmed != true || grid == null)
            yield break;

        // Counted only after the yes, so an open prompt does not hold the player on the map.
        RequestUncoverCount++;
        try
        {
            yield return Wait.For(Uncover(cell, cost, grid));
        }
        finally
        {
            RequestUncoverCount--;
        }
    }

    /// <summary>
    /// Works on the grid it was given, not on the field, which DestroyGrid may clear while the
    /// replies are awaited.
    /// </summary>
    Steps Uncover(GridLocation cell, CommodityAmount cost, ArchGrid on)
    {
        on.UncoverBuffer.Add(cell);
        // Waited for only after the replies, so the cell stays in the buffer until both the search
        // and the server are done.
        var search = on.Search(on.Cell(cell)!);
        Redraw();

        var spent = XUIPurchaseButton.PushLaggedCommodity(cost);
        var reply = new ServerWait();
        try
        {
            // The server takes column before row, the reverse of GridLocation.
            ProfileManager.Instance.RequestUncoverArch([cell.Column, cell.Row], reply.Done);
            yield return reply;
        }
        finally
        {
            // A restart ends the wait without a reply, and the counters outlive it.
            ProfileManager.Instance.PopLaggedCommodity(spent);
        }

        // From here the reply is that of the validation, so the check for failure at the end
        // covers whichever request came last. A mere refusal skips this and reports no error: the
        // cell just leaves the buffer.
        if (reply is { Failed: false, Refused: false })
        {
            reply = new ServerWait();
            ValidateRBase(cell.Column, cell.Row, reply.Done);
            yield return reply;
        }

        yield return search;
        on.UncoverBuffer.Remove(cell);
        Redraw();
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
    }

    /// <summary>
    /// Can be called after the grid is gone: the first two calls then do nothing.
    /// </summary>
    void Redraw()
    {
        UpdateGrid();
        AttachChests();
        MenuController.Instance.RawLogicMode<MenuMode_Archipelago>()?.EnumeratePlots();
    }

    /// <summary>
    /// Asks for one base at a time and stops at the first failure. The delegate gets true for a
    /// failure, or false once after the last cell.
    /// </summary>
    Steps ValidateResourceBases_Async(List<GridLocation> cells, ServerResponseDel del)
    {
        foreach (var (row, column) in cells)
        {
            // As unsigned numbers, negative ones become huge, so one comparison for each axis
            // covers both ends.
            if ((uint)row >= Rows || (uint)column >= Columns)
                continue;

            // Takes the override into account, so an island whose ladder is won counts as a base
            // here.
            var (type, index) = GetPlotTypeAndIndex(row, column);
            if (GetPlotDefinition(type)?.TypeName != PlotType_rbase
                || RBaseManager.GetDefinitionFromPlotID(index) is not { } rBase
                || ProfileManager.Instance.HasCard(rBase.FriendlyID))
                continue;

            var reply = new ServerWait();
            ProfileManager.Instance.RequestRBaseAdd(rBase.FriendlyID, reply.Done);
            yield return reply;
            if (reply.Failed)
            {
                del(true);
                yield break;
            }

            UpdateGrid();
        }

        del(false);
    }

    Steps Sell_Async(MetaCard card, UIPlotFind marker, GridLocation cell, List<GridLocation> pending)
    {
        Audio.Post("Hud/Resource/Collect_OpenChest");
        foreach (var (commodity, amount) in Pairs.Numbers(card.Rewards))
            marker.PlayEffectCollect(amount, commodity);

        // Stays in the list while the request is under way. It is taken out before AttachChests,
        // so the chests are attached with the sale no longer pending, whether it went through or
        // not.
        pending.Add(cell);
        var reply = new ServerWait();
        ProfileManager.Instance.RequestSellCards([card.IID], reply.Done);
        yield return reply;

        pending.Remove(cell);
        AttachChests();
        if (reply.Failed)
            ServerErrorHandler.ProcessServerError();
    }
}
