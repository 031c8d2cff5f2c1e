namespace Dravon;

/// <summary>The letters to the player.</summary>
public static partial class ChatInboxManager
{
    public static void DoUpdate()
    {
    }

    public static int GetUnseenCount() => 0;
}
