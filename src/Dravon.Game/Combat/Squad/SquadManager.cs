namespace Dravon;

/// <summary>Who is in the player's squad.</summary>
public static partial class SquadManager
{
    public static void ValidateBarracksCards(ServerResponseDel del) => del(false);

    /// <summary>All who are on the mission have one colour.</summary>
    public static bool AllSquadElementMatch { get; private set; }
}
