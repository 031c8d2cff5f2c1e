using System.Text;

namespace Dravon.Cards;

/// <summary>The player's own data outside the cards. The server always sends it whole.</summary>
public sealed class Profile
{
    public const int DEPRECATEDMaxCrewMembers = 3;

    public enum DEPRECATEDCrewSlots { DEPRECATEDcrewSlot0, DEPRECATEDcrewSlot1, DEPRECATEDcrewSlot2 }

    public MetaUTF8String? Name;
    public string? AdminID, InviteID;
    public MetaID? CartelUID;

    /// <summary>The message of a request to join a cartel that is not answered yet.</summary>
    public MetaID? ReqCartelMsg;

    public ServerTime? FirstLogin, LastHealthUpdate;
    public float Health;
    public string? FaceBookID;
    public bool DEPRECATED_PendingPurchase, Specere, InviteUsed, DEPRECATED_BeatenTheBank;
    public int DEPRECATED_IconLeaguePersonal;
    public ServerTime? DEPRECATED_HaloPersonal;

    /// <summary>Marks an administrator, if it is the number that the deployment has chosen for that.</summary>
    public int NGC4826;

    /// <summary>Marks a tester in the same way.</summary>
    public int NGC7293;

    /// <summary>The day of the login bonus game.</summary>
    public int DEPRECATED_RainDay;

    public ServerTime? DEPRECATED_RainLastTime;
    public int InitialRewardIndex;
    public ServerTime? InitialRewardTime;
    public int ConstantRewardIndex;
    public ServerTime? ConstantRewardTime;
    public string[]? ConsumedOffers;
    public ServerTime? ChatBanUntil;

    /// <summary>From 0 to 100 and never changed: it splits players into groups for tests of alternatives.</summary>
    public float Random;

    /// <summary>One bit for each kind of notification.</summary>
    public int PushNotifs;

    public string? DEPRECATEDclientString;

    public override string ToString() => ToString(null, null, DateTime.MinValue);

    /// <summary>The debug text, with what the record cannot know itself.</summary>
    public string ToString(MetaID? profileID, MetaID? analID, DateTime now)
    {
        var text = new StringBuilder()
            .Append($"{Name}\nProfID {profileID}\nAnalID {analID}\nAdminID {AdminID}\nInviteID {InviteID}\n")
            .Append($"InviteUsed {InviteUsed}\nBeatenTheBank {DEPRECATED_BeatenTheBank}\n");
        if (CartelUID != null)
            text.Append($"Cartel {CartelUID}\n");
        if (ReqCartelMsg != null)
            text.Append($"Cartel request {ReqCartelMsg}\n");

        text.Append($"FirstLogin {FirstLogin}\nFaceBookID {FaceBookID}\nPendingPurchase {DEPRECATED_PendingPurchase}\n")
            .Append($"IconLeaguePersonal {DEPRECATED_IconLeaguePersonal}\nHaloPersonal {DEPRECATED_HaloPersonal}\n")
            .Append($"NGC4826 {NGC4826}\nNGC7293 {NGC7293}\n");
        if (ChatBanUntil?.Time > now)
            text.Append($"Chat Ban {ChatBanUntil}\n");

        text.Append($"RainDay {DEPRECATED_RainDay}\nRainLastTime {DEPRECATED_RainLastTime}\n")
            .Append($"InitialRewardIndex {InitialRewardIndex}\nInitialRewardTime {InitialRewardTime}\n")
            .Append($"ConstantRewardIndex {ConstantRewardIndex}\nConstantRewardTime {ConstantRewardTime}\n")
            .Append($"Push Notifications {PushNotifs} ({PushNotifs:b})\n");
        foreach (var offer in ConsumedOffers ?? [])
            text.Append($"ConsumedOffers {offer}\n");
        return text.ToString();
    }
}
