namespace Dravon;

// A drag in the upper half turns the member, one in the lower half brings the next, and a tap lets it fire.
public partial class MenuMode_SquadMember
{
    const int TestFireHints = 5;
    const float TurnPerScreen = 1500, TurnDamping = 0.9f;

    /// <summary>A press that turns or moves the member by more is no tap.</summary>
    const float TapTurnSpeed = 4, TapOffset = 0.1f;

    /// <summary>Cards swiped by that the stages have not followed yet; above 0 towards the next.</summary>
    int swipeBasePosition;

    /// <summary>A released swipe that the next step applies.</summary>
    int swipeTransitionTarget;

    /// <summary>In stages: how far the finger has dragged them, and where they stand.</summary>
    float stageOffset, stageOffsetSmooth;

    Vector3 closeButtonHeldPos;
    float closeButtonHeldLastGoodX;
    double closeButtonHeldTime;
    bool closeButtonHeld, mouseDragActive;

    /// <summary>The press may still turn out to be a tap.</summary>
    bool trackingFireToggle;

    float previousMouseDragX, characterRotationVelocity;
    int fireActiveNum = -1, testFireCount;

    protected bool IsFiring => fireActiveNum >= 0;

    /// <summary>In widths of the screen.</summary>
    protected static float PointerX => InputManager.TouchPosition(0).X / Window.Width;

    bool PressSwipes => closeButtonHeldPos.Y < Window.Height / 2;

    protected virtual bool CanFire() => levelUpTimeout <= 0 && !promotion.IsShowing && characterLoading <= 0;

    protected virtual bool FireStart(int num)
    {
        if (IsFiring || GetCharacterViewer(num).Alive is not { } viewer)
            return false;

        ResetSwipe();
        (fireActiveNum, testFireCount) = (num, testFireCount + 1);
        ShowHint(null);
        if (showingPromotion != CentreSlot)
            viewer.EnemyInstance().Alive?.AiBrain.Alive?.UserEvent("UIFireStart", null);

        viewer.SetSkinRotation(Vector3.Zero);
        CutTo(TestFireCameraName);
        characterCamera.CullingMask = TestFireLayers;
        return true;
    }

    protected virtual void FireEnd()
    {
        if (!IsFiring)
            return;

        GetCharacterViewer(fireActiveNum).Alive?.EnemyInstance().Alive?.AiBrain.Alive?.UserEvent("UIFireEnd", null);
        (fireActiveNum, trackingFireToggle) = (-1, false);
        CutTo(NormalCameraName);
        characterCamera.CullingMask = StageLayers;
        ShowTestFireHint();
    }

    protected virtual void UpdateRotation()
    {
        var viewer = characterViewer[CentreSlot];
        if (levelUpTimeout > 0)
        {
            (characterRotationVelocity, mouseDragActive) = (0, false);
            FaceForward(viewer, rate: 3);
            return;
        }

        characterRotationVelocity *= TurnDamping;
        if (IsFiring)
            return;

        var training = showingPromotion == CentreSlot;
        mouseDragActive &= InputManager.TouchActive(0);
        if (mouseDragActive && !PressSwipes && !training)
            characterRotationVelocity += (PointerX - previousMouseDragX) * TurnPerScreen;

        previousMouseDragX = PointerX;
        if (MathF.Abs(characterRotationVelocity) > TapTurnSpeed || MathF.Abs(stageOffset) > TapOffset)
            trackingFireToggle = false;

        if (CanMoveCharacter())
        {
            var turn = Vector3.UnitY * characterRotationVelocity * Clock.Delta;
            viewer.SetSkinRotation(training ? Vector3.Zero : viewer.GetSkinRotation() - turn);
        }

        FaceForward(characterViewer[0], rate: 2);
        FaceForward(characterViewer[2], rate: 2);
    }

    static void FaceForward(CharacterViewer viewer, float rate) =>
        viewer.SetSkinRotation(
            Vector3.UnitY * Maths.DeltaAngle(0, viewer.GetSkinRotation().Y) * (1 - rate * Clock.Delta));

    bool CanMoveCharacter() =>
        SquadCardList.Count > 1 && !isWhitening && dialog.Alive?.IsOpen != true && !PrestigeIsShowing && !promotion.IsShowing
        && uiGridGeneralBuffs.Visibility != UIElement.VisibilityType.Visible;

    void ShowTestFireHint() => ShowHint(testFireCount < TestFireHints ? "SQUAD_TestFire" : null);

    void ResetSwipe() => (swipeBasePosition, swipeTransitionTarget, stageOffset, stageOffsetSmooth) = (0, 0, 0, 0);

    void UpdateSwipe()
    {
        if (!CanMoveCharacter())
            return;

        if (swipeTransitionTarget != 0)
            (swipeBasePosition, swipeTransitionTarget, stageOffset) = (swipeBasePosition + swipeTransitionTarget, 0, 0);

        if (!closeButtonHeld || !PressSwipes || IsFiring)
            return;

        closeButtonHeldLastGoodX = PointerX;
        stageOffset = closeButtonHeldPos.X / Window.Width - closeButtonHeldLastGoodX;
    }

    void OnHoldCharacterPanel(UIControl control)
    {
        (closeButtonHeldPos, closeButtonHeldTime) = (InputManager.TouchPosition(0), Clock.Now);
        closeButtonHeldLastGoodX = previousMouseDragX = PointerX;
        (closeButtonHeld, trackingFireToggle, mouseDragActive) = (CanMoveCharacter(), true, true);
    }

    void OnClickCharacterPanel(UIControl control)
    {
        var way = closeButtonHeld && CanMoveCharacter() && !IsFiring && PressSwipes ? SwipedWay() : 0;
        closeButtonHeld = false;
        if (way != 0)
        {
            swipeTransitionTarget = way;
            Audio.Post("Hud/SquadWheel_Select");
            return;
        }

        stageOffset = 0;
        if (IsFiring)
            FireEnd();
        else if (trackingFireToggle && !PrestigeIsShowing && swipeBasePosition == 0 && CanFire())
            FireStart(0);
    }

    /// <returns>
    /// 1 towards the next card, -1 towards the previous, 0 if the drag was neither far nor fast enough.
    /// </returns>
    int SwipedWay()
    {
        var tunables = MetaConstsManager.MetaConsts;
        var (dx, seconds) =
            (closeButtonHeldLastGoodX - closeButtonHeldPos.X / Window.Width, Clock.Now - closeButtonHeldTime);
        var distance = MathF.Abs(dx);
        var taken = seconds > 0 && distance >= tunables.SwipeMinDragDistance
            && (distance > tunables.SwipeMinSwipeDistance || distance / seconds > tunables.SwipeMinSwipeSpeed);
        return taken ? -Math.Sign(dx) : 0;
    }
}
