using System.Text.Json;
using static Dravon.Cards.MetaMessageResponseID;

namespace Dravon;

public sealed partial class ProfileManager
{
    bool revealsNextCommand;

    /// <summary>Copies of all cards at the last <see cref="SnapshotCards"/>.</summary>
    public List<MetaCard> OldCards { get; private set; } = [];

    /// <summary>Copies of the cards that have come since the snapshot.</summary>
    public List<MetaCard> NewCards { get; private set; } = [];

    /// <summary>Copies of the new state of the cards replaced since the snapshot, once for each replacement.</summary>
    public List<MetaCard> ModifiedCards { get; private set; } = [];

    /// <summary>Those of the modified cards that can be a reward.</summary>
    /// <remarks>A member is given only once, so one that has changed has ended their training in the same moment.</remarks>
    public IEnumerable<MetaCard> ModifiedRewards => ModifiedCards.Where(card => card.Type != CardTypes.Squad);

    public List<MetaCard> DeletedCards { get; private set; } = [];

    /// <summary>Called just before a command whose result is then revealed from the lists of changes.</summary>
    /// <remarks>What waits before it is answered first, so the lists begin anew with that command's reply.</remarks>
    public void SnapshotCards()
    {
        BeginChanges();
        VeryRawRewards = null;
        revealsNextCommand = true;
    }

    /// <returns>Whether a snapshot was taken for the command that is just being queued.</returns>
    internal bool TakeRevealMark()
    {
        var reveals = revealsNextCommand;
        revealsNextCommand = false;
        return reveals;
    }

    internal void BeginChanges()
    {
        OldCards = cards.ConvertAll(card => new MetaCard(card));
        NewCards = [];
        ModifiedCards = [];
        DeletedCards = [];
    }

    /// <summary>
    /// Copies of the commodity cards changed since the snapshot, each with the difference as its value.
    /// </summary>
    public List<MetaCard> DeltaCards()
    {
        var deltaCards = new List<MetaCard>();
        foreach (var card in ModifiedCards)
        {
            if (card.IsCommodityCard && FindIntIDInList(OldCards, card.IID) is { } old)
                deltaCards.Add(new MetaCard(card) { Value = card.Value - old.Value });
        }

        return deltaCards;
    }

    /// <summary>Applies one line of a reply. A line that does not fit throws; unknown kinds are passed over.</summary>
    public void HandleMessages(JsonElement line)
    {
        switch (line.Kind)
        {
            case ResponseOpen:
                CheckNonce(WireJson.Read<CardMessageResponseOpen>(line).Nonce);
                break;
            case ResponseTimeSync:
                Transport.RetryTimeSync(line.Record<MetaTimeSync>().TimeDiff);
                break;
            case ResponseProfile:
                var cartelBefore = profile.CartelUID;
                profile = line.Record<Profile>();
                if (profile.CartelUID != cartelBefore)
                    cardsVersion++; // quests and other conditions ask for the cartel, and watch only this
                Transport.TestConnectionID = profile.InviteID;
                break;
            case ResponseCard:
                AddCards([line.Record<MetaCard>()]);
                break;
            case ResponseCards:
                AddCards(line.Record<MetaCard[]>());
                break;
            case ResponseRemoveCard:
                RemoveCard(line.Record<CardMessageInternalID>().IID);
                cardsVersion++;
                break;
            case ResponseMessages:
                Whole(line.Record<MetaMessage[]>()).ForEach(AddMessage);
                break;
            case ResponseCartelOverview:
                var found = WireJson.Read<CardMessageResponseCartelOverview>(line).Cartels;
                cartelOverviews = found == null ? null : Whole(found);
                break;
            case ResponseCartel:
                CartelData = WireJson.Read<CardMessageResponseCartel>(line).CartelData;
                break;
            case ResponseCartelMembers:
                CartelMembers = Whole(WireJson.Read<CardMessageResponseCartelMembers>(line).Members);
                break;
            case ResponseChatMessage:
                ChatMessages = Whole(line.Record<MetaChatMessage[]>());
                break;
            case ResponseTroops:
                Troops = line.Record<MetaTroops>();
                break;
            case ResponseVeryRawRewards:
                VeryRawRewards = line.Record<MetaVeryRawRewards>();
                break;
            case ResponseRawRewards:
                RawRewards = line.Record<MetaRawRewards>();
                break;
            case ResponseBattleLog:
                BattleLog = line.DataObject == "null" ? null : Whole(line.Record<MetaBattleLog[]>());
                break;
            case ResponseMetaMissionStats:
                AddMissionStats(line.Record<MetaMissionStat>());
                break;
            case ResponseCommand when line.DataObject is var word:
                RemoveMissionStats(single: word is "CAMSD" or "CASMSD", cartel: word is "CAMSD" or "CACMSD");
                break;
        }
    }

    /// <param name="card">As it arrives: the wrapping whose text is the real card.</param>
    public void AddCard(MetaCard card)
    {
        var arrived = PackedCard.Unpack(card);
        var index = cards.FindIndex(owned => owned.IID == arrived.IID);
        if (index < 0)
            cards.Add(arrived);
        else
            cards[index] = arrived;

        (index < 0 ? NewCards : ModifiedCards).Add(new MetaCard(arrived));
    }

    public void RemoveCard(MetaID? internalID)
    {
        if (FindIntIDInList(cards, internalID) is not { } card)
            return;

        DeletedCards.Add(new MetaCard(card));
        cards.Remove(card);
    }

    public void AddMessage(MetaMessage msg) => messages.AddMessage(msg);

    public void AddMissionStats(MetaMissionStat missionStat)
    {
        var index = MissionStats.FindIndex(stat => stat.Hash == missionStat.Hash);
        if (index < 0)
            MissionStats.Add(missionStat);
        else
            MissionStats[index] = missionStat;
    }

    /// <summary>Records of missions that the data does not know stay.</summary>
    public void RemoveMissionStats(bool single, bool cartel) => MissionStats.RemoveAll(stat =>
        MetaMissionsGlobalManager.Find(stat.Hash) is { } mission
        && ((single && mission.IsSingle) || (cartel && mission.IsCartel)));

    /// <summary>The decoder does not mind a missing list or a null in one, but everybody after it would.</summary>
    static List<T> Whole<T>(T[]? records) where T : class =>
        records == null || Array.Exists(records, record => record is null)
            ? throw new JsonException($"A list of {typeof(T).Name} is missing or has a gap.")
            : [.. records];

    void AddCards(MetaCard[] packed)
    {
        try
        {
            foreach (var card in packed)
                AddCard(card);
        }
        finally
        {
            cardsVersion++; // also if only the first of them could be read
        }
    }

    void CheckNonce(int nonce)
    {
        if (sessionID != EmptyID && !Transport.CheckRecMsgNonce(nonce))
            throw new InvalidDataException("");
    }
}
