namespace Dravon;

/// <summary>The letters to the player.</summary>
public static partial class ChatInboxManager
{
    public static void DoUpdate()
    {
        // Later: fetches new letters.
    }

    // Later: counts the unread letters.
    public static int GetUnseenCount() => 0;
}
