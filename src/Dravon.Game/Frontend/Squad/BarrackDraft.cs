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
        Bank = BarrackCardDefinition.RaidingBank(barrack);
    }

    public int Bank
    {
        get;
        private set => field = value % SquadManager.BanksPerBarrack;
    }

    public int RaidingBank => BarrackCardDefinition.RaidingBank(Bank, bank => Members(bank).Count > 0);

    public bool HasChanges => barrackIsDirty || barrackIsChangedBankIndex;

    /// <summary>So many positions from the left are golden, in every bank.</summary>
    public int GoldSquares => BarrackCardDefinition.GoldSquares(Profile.FindCard(barrackIID));

    static ProfileManager Profile => ProfileManager.Instance;

    /// <summary>Who sits at a position of the bank.</summary>
    public MetaID this[int position]
    {
        get => barrackSquadMembers[Bank * Positions + position];
        private set
        {
            barrackSquadMembers[Bank * Positions + position] = value;
            barrackIsDirty = true;
        }
    }

    public MetaCard? MemberAt(int position) => Profile.FindCard(this[position]);

    public List<MetaCard> Members() => Members(Bank);

    public List<MetaCard> Members(int bank) =>
        [.. barrackSquadMembers.GetRange(bank * Positions, Positions).Select(Profile.FindCard).OfType<MetaCard>()];

    /// <returns>-1 if the member does not sit in the bank.</returns>
    public int PositionOf(MetaID member) =>
        barrackSquadMembers.IndexOf(member, Bank * Positions, Positions) is >= 0 and var seat ? seat % Positions : -1;

    /// <summary>One who sits elsewhere in the bank changes places with whoever sits here.</summary>
    public void Seat(int position, MetaID member)
    {
        if (member != Nobody && PositionOf(member) is >= 0 and var former)
            this[former] = this[position];
        this[position] = member;
    }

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
    public void SaveSeats(ServerResponseDel del)
    {
        if (!barrackIsDirty)
        {
            del(false);
            return;
        }

        barrackIsDirty = false; // what is edited while the server is asked has changed again
        Profile.RequestAttachIIDs(barrackIID, barrackSquadMembers, error =>
        {
            barrackIsDirty |= error;
            del(error);
        });
    }

    /// <summary>For a request that counts on the seats: it is left out if they could not be sent.</summary>
    public void SaveSeatsBefore(Action<ServerResponseDel> request, ServerResponseDel del) => SaveSeats(error =>
    {
        if (error)
            del(true);
        else
            request(del);
    });

    /// <summary>Sends seats and bank behind the wait dialog. What could not be sent still counts as changed.</summary>
    public void Bake(ServerResponseDel del) =>
        MenuMode_Helpers.SendBehindWait(del, done => SaveSeatsBefore(SaveBank, done));

    /// <summary>Sends seats and bank for a player who may be gone before the server has answered.</summary>
    public void SaveForGood()
    {
        SaveSeats(static _ => { });
        SaveBank(static _ => { });
    }

    void SaveBank(ServerResponseDel del)
    {
        if (!barrackIsChangedBankIndex)
        {
            del(false);
            return;
        }

        barrackIsChangedBankIndex = false;
        Profile.RequestUseBarracks2(barrackIID, Bank, error =>
        {
            barrackIsChangedBankIndex |= error;
            del(error);
        });
    }
}
