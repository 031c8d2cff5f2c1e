namespace Dravon;

/// <summary>Hands out offsets of position and heading bit by bit, so that a jump becomes a glide.</summary>
public sealed class OffsetBlendController
{
    /// <summary>One offset on its way.</summary>
    public sealed class OffsetBlendEntry(
        Vector3 offsetPos, float offsetRot, Vector3 oldTarget, float totalTime, EasingFunctions.EaseType easeType)
    {
        readonly EaseValue ease = new(easeType);
        readonly (Vector3 Pos, float Rot) whole = (offsetPos, offsetRot);

        /// <summary>From 0 to 1.</summary>
        public float Time { get; private set; }

        public float TotalTime { get; } = totalTime;

        public float EasedTime { get; private set; }

        public Vector3 RemainingPos => whole.Pos * (1 - EasedTime);

        public float RemainingRot => whole.Rot * (1 - EasedTime);

        public Vector3 OldTarget { get; } = oldTarget;

        internal void Advance(ref Vector3 posOffset, ref float rotOffset)
        {
            Time = TotalTime > 0 ? Time + Clock.Delta / TotalTime : 1;
            var eased = Time < 1 ? ease.Calculate(Time, 1) : 1;
            posOffset += whole.Pos * (eased - EasedTime);
            rotOffset += whole.Rot * (eased - EasedTime);
            EasedTime = eased;
        }
    }

    readonly List<OffsetBlendEntry> blendList = [];

    public OffsetBlendEntry? MainBlend => IsBlending() ? blendList[0] : null;

    public bool IsBlending() => blendList.Count > 0;

    public void Add(
        Vector3 offsetPos, float offsetRot, Vector3 oldTarget, float time, EasingFunctions.EaseType easeType) =>
        blendList.Add(new OffsetBlendEntry(offsetPos, offsetRot, oldTarget, time, easeType));

    /// <summary>What is due of all offsets in this step.</summary>
    public void Update(out Vector3 posOffset, out float rotOffset)
    {
        (posOffset, rotOffset) = (Vector3.Zero, 0);
        foreach (var entry in blendList)
            entry.Advance(ref posOffset, ref rotOffset);

        blendList.RemoveAll(static entry => entry.Time >= 1);
    }
}
