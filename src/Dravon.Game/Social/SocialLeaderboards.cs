namespace Dravon;

/// <summary>The rankings that the platform's game service keeps.</summary>
public static partial class SocialLeaderboards
{
    public static void PostToXPLeaderboard(int xp)
    {
        // Later: reports the score.
    }
}
