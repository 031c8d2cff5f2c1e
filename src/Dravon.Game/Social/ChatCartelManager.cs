namespace Dravon;

/// <summary>The chat of the player's cartel.</summary>
public static partial class ChatCartelManager
{
    public static void DoUpdate()
    {
        // Later: fetches new lines.
    }

    // Later: fetches the chat at once.
    public static void RequestUpdate() { }

    // Later: whether lines are unread.
    public static bool GetHasPending() => false;
}
