namespace Dravon;

// What the finger on the stage does to the member: it turns, makes way for the next, or fires.
public partial class MenuMode_SquadMember
{
    const string TestFireKey = "TestFire";
    const int TestFireHints = 5;

    /// <summary>Of the narrowest screen's width: there the arrows point to the neighbours, who stand beyond them.</summary>
    const float ArrowShare = 0.13f;

    readonly StageTouch touch = new();
    int fireActiveNum = -1, testFireCount;

    protected bool IsFiring => fireActiveNum >= 0;

    /// <summary>In widths of the narrowest screen.</summary>
    protected static float PointerX => Playfield.ShareOf(InputManager.TouchPosition(0)).X;

    protected virtual bool CanFire() => !View.IsCloseUp && !promotion.IsShowing && !Stages.IsLoading;

    protected virtual bool FireStart(int num)
    {
        if (IsFiring || GetCharacterViewer(num).Alive is not { } viewer)
            return false;

        Stages.ResetSwipe();
        (fireActiveNum, testFireCount) = (num, testFireCount + 1);
        ShowHint(null);
        if (!Stages.CurrentIsPromoting)
            viewer.EnemyInstance().Alive?.AiBrain.Alive?.UserEvent("UIFireStart", null);

        viewer.SetSkinRotation(Vector3.Zero);
        View.CutTo(StageCamera.TestFireCameraName);
        View.ShowShots(true);
        return true;
    }

    protected virtual void FireEnd()
    {
        if (!IsFiring)
            return;

        GetCharacterViewer(fireActiveNum).Alive?.EnemyInstance().Alive?.AiBrain.Alive?.UserEvent("UIFireEnd", null);
        fireActiveNum = -1;
        View.CutTo(StageCamera.NormalCameraName);
        View.ShowShots(false);
        ShowTestFireHint();
    }

    protected virtual void UpdateRotation()
    {
        if (View.IsCloseUp)
        {
            touch.StopTurning();
            Stages.FaceCurrentForward();
            return;
        }

        touch.UpdateTurn(mayTurn: !IsFiring && !Stages.CurrentIsPromoting);
        if (IsFiring)
            return;

        if (CanMoveCharacter())
            Stages.TurnCurrent(touch.TurnSpeed);

        Stages.FaceNeighboursForward();
    }

    protected virtual void UpdateStreaming()
    {
        PopulateSquadMemberDetails(promoted: false);
        if (Stages.IsLoading || !Stages.IsSwiping)
            return;

        Lesson.GeneralBuff.End();
        StartLoad(Stages.FollowSwipe());
    }

    bool CanMoveCharacter() => SquadCardList.Count > 1 && IsFree;

    /// <summary>Nothing about the member on show wants to be seen or answered first.</summary>
    bool IsFree =>
        !isWhitening && dialog.Alive?.IsOpen != true && !prestige.IsShowing && !promotion.IsShowing && !generalBuffs.IsShowing;

    void ShowTestFireHint() => ShowHint(testFireCount < TestFireHints ? TextManager.Msg("SQUAD_TestFire") : null);

    void OnHoldCharacterPanel(UIControl control) => touch.Press(maySwipe: CanMoveCharacter());

    void OnClickCharacterPanel(UIControl control) => EndTouch(touch.Release());

    /// <summary>The finger has gone elsewhere: a swipe still counts, a tap does not, and neither on the way out.</summary>
    void OnLeaveCharacterPanel(UIControl control)
    {
        var (way, _) = touch.Release();
        if (!TransitionOutActive)
            EndTouch((way, false));
    }

    void EndTouch((int Way, bool Tapped) touched)
    {
        var (way, tapped) = touched;
        if (tapped && PointerX is < ArrowShare or > 1 - ArrowShare)
            way = PointerX < ArrowShare ? -1 : 1;
        if (way != 0 && !IsFiring && CanMoveCharacter())
        {
            Stages.Swipe(way);
            Audio.Post("Hud/SquadWheel_Select");
        }
        else if (IsFiring)
        {
            FireEnd();
        }
        else if (tapped && !prestige.IsShowing && !Stages.IsSwiping && CanFire())
        {
            FireStart(0);
        }
    }
}
