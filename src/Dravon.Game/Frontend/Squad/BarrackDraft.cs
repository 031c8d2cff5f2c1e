namespace Dravon;

/// <summary>A barrack's seats and its bank as the player has changed them, until the server has been told.</summary>
public sealed class BarrackDraft
{
    public const int Positions = SquadManager.CardsPerBank;

    public static readonly MetaID Nobody = new(0);

    readonly MetaID barrackIID;
    readonly List<MetaID> barrackSquadMembers;
    bool barrackIsDirty, barrackIsChangedBankIndex;

    public BarrackDraft(MetaCard barrack)
    {
        (barrackIID, barrackSquadMembers) = (barrack.IID, SquadBuilderHelper.Seats(barrack));
        Bank = barrack.Value % SquadManager.BanksPerBarrack;
    }

    public int Bank
    {
        get;
        private set => field = value % SquadManager.BanksPerBarrack;
    }

    public bool HasChanges => barrackIsDirty || barrackIsChangedBankIndex;

    /// <summary>So many positions from the left are golden, in every bank.</summary>
    public int GoldSquares => Profile.FindCard(barrackIID)?.Buffs?.FirstOrDefault() ?? 0;

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>Who sits at a position of the bank.</summary>
    public MetaID this[int position]
    {
        get => barrackSquadMembers[Bank * Positions + position];
        set
        {
            barrackSquadMembers[Bank * Positions + position] = value;
            barrackIsDirty = true;
        }
    }

    public MetaCard? MemberAt(int position) => Profile.FindCard(this[position]);

    public List<MetaCard> Members() => [.. Enumerable.Range(0, Positions).Select(MemberAt).OfType<MetaCard>()];

    /// <returns>-1 if the member does not sit in the bank.</returns>
    public int PositionOf(MetaID member) =>
        barrackSquadMembers.IndexOf(member, Bank * Positions, Positions) is >= 0 and var seat ? seat % Positions : -1;

    public void SetBank(int bank) => (Bank, barrackIsChangedBankIndex) = (bank, true);

    /// <summary>Empties the seats of cards that the player no longer has. That alone is nothing to send.</summary>
    /// <returns>Whether there were any.</returns>
    public bool DropMissingMembers()
    {
        var dropped = false;
        for (var seat = 0; seat < barrackSquadMembers.Count; seat++)
        {
            if (barrackSquadMembers[seat] != Nobody && Profile.FindCard(barrackSquadMembers[seat]) == null)
                (barrackSquadMembers[seat], dropped) = (Nobody, true);
        }

        return dropped;
    }

    /// <summary>Sends the seats if they have changed, and nothing else.</summary>
    public Steps SaveSeats(ServerResponseDel del)
    {
        var reply = new ServerWait();
        if (barrackIsDirty)
        {
            Profile.RequestAttachIIDs(barrackIID, barrackSquadMembers, reply.Done);
            yield return reply;
        }

        barrackIsDirty = reply.Failed;
        del(reply.Failed);
    }

    /// <summary>Sends seats and bank behind the wait dialog. What could not be sent still counts as changed.</summary>
    public void Bake(ServerResponseDel del) => MenuController.Instance.StartCoroutine(Bake_Async(del));

    Steps Bake_Async(ServerResponseDel del)
    {
        var error = false;
        UIHelper.ShowServerWaitDialog();
        yield return Wait.For(SaveSeats(failed => error = failed));
        if (!error && barrackIsChangedBankIndex)
        {
            var reply = new ServerWait();
            Profile.RequestUseBarracks2(barrackIID, Bank, reply.Done);
            yield return reply;
            error = barrackIsChangedBankIndex = reply.Failed;
        }

        UIHelper.DismissServerWaitDialog();
        del(error);
    }
}
