namespace Dravon;

/// <summary>The chat of the player's cartel.</summary>
public static partial class ChatCartelManager
{
    public static void DoUpdate()
    {
    }

    public static bool GetHasPending() => false;
}
