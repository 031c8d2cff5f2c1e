namespace QOR;

public sealed partial class InputManager
{
    /// <summary>The last three samples of one finger. The middle one is reported.</summary>
    sealed class TouchInformation
    {
        const int Slots = 3;

        readonly Sample[] samples = new Sample[Slots];

        /// <summary>The newest sample that had begun or moved, among those that are no longer reported.</summary>
        Sample lastValid;

        public int FingerID { get; private set; }

        /// <summary>Negative while the history is too young to report anything.</summary>
        public int ReadIndex { get; private set; }

        public int WriteIndex { get; private set; }

        public bool TouchBegan => Phase is TouchPhase.Began;

        public bool TouchEnded => Phase is TouchPhase.Ended or TouchPhase.Canceled;

        public bool TouchActive => Phase is TouchPhase.Began or TouchPhase.Moved or TouchPhase.Stationary;

        public float TouchPressure => ReadIndex < 0 ? 0 : Read.Pressure;

        public float TouchPressureMax => ReadIndex < 0 ? 0 : Read.PressureMax;

        /// <summary>A finger that seems to stand still between two moves has only not been reported.</summary>
        public Vector3 Position => Phase switch
        {
            null => Mouse,
            TouchPhase.Stationary when Next.Phase == TouchPhase.Moved =>
                Vector2.LerpClamped(LastMove.Position, Next.Position, ShareOfPause).WithZ(0),
            TouchPhase.Stationary when Previous.Phase == TouchPhase.Moved =>
                (Previous.Position + Previous.Velocity * Read.SecondsSince(Previous)).WithZ(0),
            _ => Read.Position.WithZ(0),
        };

        public Vector3 Velocity => Phase switch
        {
            null or TouchPhase.Began => Vector3.Zero,
            TouchPhase.Ended or TouchPhase.Canceled => lastValid.Velocity.WithZ(0),
            TouchPhase.Stationary when Next.Phase == TouchPhase.Moved =>
                Vector2.LerpClamped(LastMove.Velocity, Next.Velocity, ShareOfPause).WithZ(0),
            _ => Read.Velocity.WithZ(0),
        };

        TouchPhase? Phase => ReadIndex < 0 ? null : Read.Phase;

        Sample Read => samples[ReadIndex];

        Sample Previous => samples[IndexOffset(ReadIndex, -1)];

        Sample Next => samples[IndexOffset(ReadIndex, 1)];

        Sample LastMove => Previous.Phase == TouchPhase.Moved ? Previous : lastValid;

        float ShareOfPause => Maths.InverseLerp(0, Next.SecondsSince(LastMove), Read.SecondsSince(LastMove));

        public TouchInformation Begin(int fingerId)
        {
            (FingerID, ReadIndex, WriteIndex, lastValid) = (fingerId, -2, -1, default);
            Array.Fill(samples, new Sample { Phase = TouchPhase.Canceled });
            return this;
        }

        public void Refresh(in InputTouch touch)
        {
            if (Phase is TouchPhase.Began or TouchPhase.Moved)
                lastValid = Read;

            IncrementReadIndex();
            WriteIndex = Advanced(WriteIndex);
            var velocity = touch.Phase switch
            {
                TouchPhase.Began => Vector2.Zero,
                TouchPhase.Moved when touch.DeltaTime > 0 && touch.DeltaPosition != Vector2.Zero =>
                    touch.DeltaPosition / touch.DeltaTime,
                _ => lastValid.Velocity,
            };
            samples[WriteIndex] = new Sample(
                Clock.UnscaledNow, touch.Phase, touch.Position,
                velocity, touch.Pressure, touch.MaximumPossiblePressure);
        }

        /// <summary>A step without news of the finger. One that vanished without an end counts as cancelled.</summary>
        public void RunOut()
        {
            if (ReadIndex == WriteIndex)
            {
                samples[ReadIndex].Phase = TouchPhase.Canceled;
                return;
            }

            // The last move before the end is the fling, also when it is the only one.
            if (Phase is TouchPhase.Began or TouchPhase.Moved)
                lastValid = Read;
            IncrementReadIndex();
        }

        static int IndexOffset(int index, int offset) => (index + offset + Slots) % Slots;

        static int Advanced(int index) => index < 0 ? index + 1 : IndexOffset(index, 1);

        void IncrementReadIndex() => ReadIndex = Advanced(ReadIndex);

        record struct Sample(
            double Time, TouchPhase Phase, Vector2 Position, Vector2 Velocity, float Pressure, float PressureMax)
        {
            public readonly float SecondsSince(in Sample other) => (float)(Time - other.Time);
        }
    }
}
