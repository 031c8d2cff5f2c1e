namespace Dravon;

// The enemies foresee the player's habits.
public sealed partial class AIBrainManager
{
    const float LookSeconds = 0.1f;

    /// <summary>So many looks they remember: also who sways slowly has been there before.</summary>
    const int Remembered = 120;

    /// <summary>An earlier moment so many looks ago, or more, tells what comes next.</summary>
    const int LeastApart = 15;

    /// <summary>How far he may be from where he was, counting also how far a difference in pace would take him soon.</summary>
    const float AlikeMetres = 0.5f, Soon = 0.3f;

    /// <summary>Who gets so far between two looks has not walked.</summary>
    const float LeapMetres = 4;

    readonly Vector3[] seen = new Vector3[Remembered];
    int looks;
    float untilLook;

    /// <summary>The moment in which he was and moved most as he does now, in looks ago; 0 if he never did.</summary>
    int alike;

    /// <summary>The corners between which the leader has moved, and his velocity.</summary>
    Vector3 leastSeen, mostSeen, pace;

    /// <summary>How far the leader will be from where he is now, if the player goes on as he did.</summary>
    /// <remarks>
    /// Who does what he did before is taken to go on as he went on then; anybody else keeps his pace, between the turns of
    /// the last seconds, and stays if he is beyond them. So who sways to and fro is foreseen; the step of one who has
    /// waited for a shot is not.
    /// </remarks>
    public Vector3 WayAhead(float seconds)
    {
        if (seconds <= 0 || looks < 3 || MainPlayer.Alive is not { } leader)
            return Vector3.Zero;

        return leader.Transform.Rotation * (alike > 0 ? WayThen(seconds) : WayOn(seconds, PlaceOf(leader)));
    }

    protected override void OnLateStep()
    {
        // How he has run here tells nothing of how he fights.
        if (MainPlayer.Alive is not { } leader || !CameraManager.Instance.IsSettledInShooterMode(0.25f))
        {
            looks = 0;
            return;
        }

        if ((untilLook -= Clock.Delta) > 0)
            return;

        untilLook = MathF.Max(untilLook + LookSeconds, 0);
        var now = PlaceOf(leader);
        if (looks > 0 && Vector3.Distance(now, Seen(1)) > LeapMetres)
            looks = 0;
        seen[looks++ % Remembered] = now;

        (leastSeen, mostSeen) = (now, now);
        foreach (var place in seen.AsSpan(0, Math.Min(looks, Remembered)))
            (leastSeen, mostSeen) = (Vector3.Min(leastSeen, place), Vector3.Max(mostSeen, place));
        if (looks >= 3)
            pace = PaceAt(1);
        alike = MomentAlike();
    }

    int MomentAlike()
    {
        var (found, least) = (0, AlikeMetres);
        for (var ago = LeastApart; ago + 3 <= Math.Min(looks, Remembered); ago++)
        {
            var apart = Vector3.Distance(Seen(1), Seen(1 + ago)) + Vector3.Distance(pace, PaceAt(1 + ago)) * Soon;
            if (apart < least && Vector3.Dot(pace, PaceAt(1 + ago)) >= 0) // not when he came the other way
                (found, least) = (ago, apart);
        }

        return found;
    }

    /// <summary>How far he went in so long a time after the moment that was like this one.</summary>
    Vector3 WayThen(float seconds)
    {
        var sinceLook = LookSeconds - untilLook;
        return After(sinceLook + seconds) - After(sinceLook);

        Vector3 After(float time)
        {
            var place = time / LookSeconds % alike; // by then he is here again, and begins anew
            var whole = (int)place;
            return Vector3.Lerp(Seen(alike + 1 - whole), Seen(alike - whole), place - whole);
        }
    }

    Vector3 WayOn(float seconds, Vector3 now)
    {
        var (least, most, there) = (Vector3.Min(leastSeen, now), Vector3.Max(mostSeen, now), now + pace * seconds);
        return new Vector3(Between(least.X, now.X, there.X, most.X), 0, Between(least.Z, now.Z, there.Z, most.Z)) - now;
    }

    /// <summary>Along his own side and front, as the field lies.</summary>
    static Vector3 PlaceOf(SceneObject leader) =>
        (Quaternion.Inverse(leader.Transform.Rotation) * leader.Transform.Position).Flat;

    Vector3 PaceAt(int looksAgo) => (Seen(looksAgo) - Seen(looksAgo + 2)) / (2 * LookSeconds);

    /// <summary>Turns back at either end. Who gets there only now may as well go on, and counts as staying.</summary>
    static float Between(float least, float now, float there, float most)
    {
        if ((there > now ? most : least) == now)
            return now;

        var span = most - least;
        return most - MathF.Abs(Maths.Repeat(there - least, 2 * span) - span);
    }

    Vector3 Seen(int looksAgo) => seen[(looks - looksAgo) % Remembered];
}
