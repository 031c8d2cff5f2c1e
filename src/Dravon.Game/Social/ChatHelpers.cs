namespace Dravon;

/// <summary>The messages that the game writes into a chat for the player.</summary>
public static partial class ChatHelpers
{
    public static void PostCartelMissionHelpMessage(MetaMissionData mission, Action onPosted) =>
        MenuMode_Helpers.AskServer(
            done => ProfileManager.Instance.RequestCartelChatPutNew(
                ["CARTELMESSAGE_RequestHelp_Mission_Body", $"{mission.Hash}:0", mission.Name], done),
            onPosted);
}
