namespace Dravon;

/// <summary>Who is in the player's squad.</summary>
public static partial class SquadManager
{
    public static void ValidateBarracksCards(ServerResponseDel del) => del(false);
}
