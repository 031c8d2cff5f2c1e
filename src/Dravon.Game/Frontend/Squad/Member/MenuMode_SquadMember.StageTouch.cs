namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>
    /// The finger on the stage. A drag in the upper half of the screen turns the member, one in the lower half brings
    /// the next, and a tap lets it fire.
    /// </summary>
    sealed class StageTouch
    {
        const float TurnPerScreen = 1500, TurnDamping = 0.9f;

        /// <summary>A press that turns or moves the member by more is no tap.</summary>
        const float TapTurnSpeed = 4, TapOffset = 0.1f;

        float pressedX, previousX;
        double pressedAt;
        bool swipes, turns, mayBeTap;

        /// <summary>By how many stages the finger drags them towards the next member.</summary>
        public float StageOffset { get; private set; }

        /// <summary>At which the member turns, in degrees a second.</summary>
        public float TurnSpeed { get; private set; }

        public void Reset() => (StageOffset, swipes, turns, mayBeTap) = (0, false, false, false);

        public void StopTurning() => (TurnSpeed, turns) = (0, false);

        /// <param name="maySwipe">There is another member to swipe to.</param>
        public void Press(bool maySwipe)
        {
            var lowerHalf = InputManager.TouchPosition(0).Y < Window.Height / 2;
            (swipes, turns, mayBeTap) = (lowerHalf && maySwipe, !lowerHalf, true);
            (pressedX, previousX, pressedAt) = (PointerX, PointerX, Clock.Now);
        }

        /// <returns>
        /// The way is 1 towards the next card, -1 towards the previous, and 0 if the drag was neither far nor fast
        /// enough.
        /// </returns>
        public (int Way, bool Tapped) Release()
        {
            var ended = (SwipedWay(), mayBeTap);
            (StageOffset, swipes, mayBeTap) = (0, false, false);
            return ended;
        }

        public void UpdateTurn(bool mayTurn)
        {
            TurnSpeed *= TurnDamping;
            turns &= InputManager.TouchActive(0);
            if (turns && mayTurn)
                TurnSpeed += (PointerX - previousX) * TurnPerScreen;

            previousX = PointerX;
            mayBeTap &= MathF.Abs(TurnSpeed) <= TapTurnSpeed && MathF.Abs(StageOffset) <= TapOffset;
        }

        public void UpdateSwipe()
        {
            if (swipes)
                StageOffset = pressedX - PointerX;
        }

        int SwipedWay()
        {
            var tunables = MetaConstsManager.MetaConsts;
            var (distance, seconds) = (MathF.Abs(StageOffset), Clock.Now - pressedAt);
            var taken = swipes && seconds > 0 && distance >= tunables.SwipeMinDragDistance
                && (distance > tunables.SwipeMinSwipeDistance || distance / seconds > tunables.SwipeMinSwipeSpeed);
            return taken ? Math.Sign(StageOffset) : 0;
        }
    }
}
