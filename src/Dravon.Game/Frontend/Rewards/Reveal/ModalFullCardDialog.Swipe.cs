namespace Dravon;

// A swipe turns the view away from the card, puts the next one in, and comes round to it from the other side.
public sealed partial class ModalFullCardDialog
{
    /// <summary>The turn at which the card has just left the screen, and the degrees a second.</summary>
    const float TurnLimit = 35, TurnSpeed = 180;

    const float SlidePerDegree = 640 / TurnLimit, TiltPerDegree = 0.25f;

    UIElement? uiElementCard;
    List<MetaID> swipeCardList = [];
    bool closeButtonHeld;
    float closeButtonHeldX;
    double closeButtonHeldTime;

    /// <summary>From the press to the last step of it, in widths of the screen.</summary>
    float dragged;

    /// <summary>Null once it has been put in, and while no swipe runs.</summary>
    MetaCard? swipeTransitionToCard;

    bool swipeTransitionToTheRight;

    /// <summary>Rises to the limit, jumps to its negative, and rises to 0. Null while no swipe runs.</summary>
    float? swipeTurn;

    static float? FingerX => Input.Touches is [var touch, ..] ? touch.Position.X : null;

    /// <summary>The card is flat and drawn with the screen, so it is the card that goes the other way.</summary>
    void SetCardCameraRotationY(float angle)
    {
        uiElementCard.Alive?.Offset = new(-angle * SlidePerDegree, 0);
        uiElementCard.Alive?.Angle = -angle * TiltPerDegree;
    }

    void ResetSwipe(List<MetaID>? cards)
    {
        (swipeCardList, closeButtonHeld, swipeTransitionToCard, swipeTurn) = (cards ?? [], false, null, null);
        SetCardCameraRotationY(0);
    }

    void UpdateSwipe()
    {
        if (swipeTurn is { } turn)
        {
            turn += Clock.Delta * TurnSpeed;
            if (swipeTransitionToCard is { } next && turn >= TurnLimit)
            {
                PopulateForCard(next);
                (swipeTransitionToCard, turn) = (null, -TurnLimit);
            }

            swipeTurn = swipeTransitionToCard == null && turn >= 0 ? null : turn;
            SetCardCameraRotationY((swipeTransitionToTheRight ? -swipeTurn : swipeTurn) ?? 0);
        }
        else if (closeButtonHeld && FingerX is { } x)
        {
            dragged = (x - closeButtonHeldX) / Playfield.Width;
            SetCardCameraRotationY(-dragged * TurnLimit);
        }
    }

    void OnHoldClose(UIControl control)
    {
        closeButtonHeld = swipeCardList.Count > 0;
        (closeButtonHeldX, closeButtonHeldTime, dragged) = (FingerX ?? 0, Clock.Now, 0);
    }

    void OnClickClose(UIControl control)
    {
        var tunables = MetaConstsManager.MetaConsts;
        var (distance, seconds) = (MathF.Abs(dragged), Clock.Now - closeButtonHeldTime);
        var isDrag = closeButtonHeld && seconds > 0 && distance >= tunables.SwipeMinDragDistance;
        closeButtonHeld = false;
        if (!isDrag)
        {
            DismissCard();
            return;
        }

        var isSwipe = distance > tunables.SwipeMinSwipeDistance || distance / seconds > tunables.SwipeMinSwipeSpeed;
        if (isSwipe && Neighbour(dragged > 0 ? -1 : 1) is { } next)
        {
            Audio.Post("Hud/SquadWheel_Select");
            (swipeTransitionToCard, swipeTransitionToTheRight, swipeTurn) = (next, dragged > 0, distance * TurnLimit);
        }
        else
        {
            SetCardCameraRotationY(0);
        }
    }

    MetaCard? Neighbour(int step) => swipeCardList.FindIndex(id => id == displayMetaCard?.IID) is >= 0 and var index
        ? ProfileManager.Instance.FindCard(swipeCardList[(index + step + swipeCardList.Count) % swipeCardList.Count])
        : null;
}
