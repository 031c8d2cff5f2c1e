namespace Dravon;

/// <summary>
/// The stones below it come out of the ground beside the member, where the player runs him against the side of the
/// playfield in a window that shows more. Where a cliff or the island's edge stops him there, none does.
/// </summary>
public sealed class PlayfieldEdge : Script
{
    const float GrowSeconds = 0.15f, StaySeconds = 0.5f;

    /// <summary>How far beside the playfield one must point, in its widths.</summary>
    const float LeastPush = 0.04f;

    const float FromMember = 1.5f, BetweenStones = 1.1f;

    static PlayfieldEdge? present;

    readonly List<Transform> stones = [], shown = [];
    float staying, size;

    static PlayfieldEdge() => GameLoop.OnReset(() => present = null);

    /// <param name="finger">Where the player points, in pixels.</param>
    /// <param name="member">Where he stands.</param>
    public static void Feel(Vector3 finger, Vector3 member)
    {
        var push = finger.X - Playfield.Hold(finger).X;
        if (MathF.Abs(push) > LeastPush * Playfield.Width)
            present.Alive?.Show(member, MathF.Sign(push));
    }

    protected override void OnCreated()
    {
        present = this;
        stones.AddRange(Transform.Children());
        foreach (var stone in stones)
            stone.Host.Active = false;
    }

    protected override void OnStep()
    {
        staying = MathF.Max(0, staying - Clock.Delta);
        var wanted = staying > 0 ? 1 : 0;
        if (size != wanted)
            Resize(Maths.MoveTowards(size, wanted, Clock.Delta / GrowSeconds));
    }

    void Show(Vector3 member, int side)
    {
        // Once out they stay where they are, though he walks along them.
        if (size == 0 && CameraManager.GetMainCamera().Alive is { Transform: var eye })
        {
            var (across, along) = (eye.Right.Flat.Normalized * (side * FromMember), eye.Forward.Flat.Normalized);
            shown.Clear();
            for (var i = 0; i < stones.Count; i++)
            {
                var place = member + across + along * ((i - stones.Count / 2) * BetweenStones);
                if (!SquadGround.IsLevel(place + across / 2, member.Y))
                    continue;

                stones[i].Position = place with { Y = SquadGround.HeightAt(place) ?? member.Y };
                shown.Add(stones[i]);
            }
        }

        staying = StaySeconds;
    }

    void Resize(float share)
    {
        size = share;
        for (var i = 0; i < shown.Count; i++)
        {
            shown[i].Host.Active = share > 0;
            shown[i].LocalScale = new(share * (0.5f + i % 2 * 0.2f));
        }
    }
}
