namespace Dravon;

/// <summary>The pages and rows of the chat window, and the rules that they share.</summary>
public static partial class ChatHelpers
{
    static ProfileManager Profile => ProfileManager.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    /// <summary>Whether the player may see the line.</summary>
    public static bool GetIsValidMessage(MetaChatMessage? message) => message?.MsgType switch
    {
        MetaChatType.AdminChat or MetaChatType.NewGlobal => true,
        MetaChatType.CartelJoinRequest => CartelHelpers.GetIsPlayerCartelValid()
            && Profile.CartelMember?.Rank is MetaCartelRank.Leader or MetaCartelRank.Elder,
        MetaChatType.CartelRequestCards => CartelHelpers.GetIsPlayerCartelValid(),
        MetaChatType.NewCartel => CartelHelpers.GetIsPlayerCartelValid()
            && (message.Recip is null or [] || message.Recip.Any(IsPlayer)),
        _ => false,
    };

    public static bool IsPlayer(MetaID? author) => author is { Valid: true } && author == Profile.GetAnalID();

    public static void PostCartelMissionHelpMessage(MetaMissionData mission, Action onPosted) =>
        MenuMode_Helpers.AskServer(
            done => Profile.RequestCartelChatPutNew(
                ["CARTELMESSAGE_RequestHelp_Mission_Body", $"{mission.Hash}:0", mission.Name], done),
            onPosted);

    /// <summary>Drops what stands beyond so many lines.</summary>
    internal static void CutTo(this List<MetaChatMessage> lines, int most)
    {
        if (lines.Count > most)
            lines.RemoveRange(most, lines.Count - most);
    }
}
