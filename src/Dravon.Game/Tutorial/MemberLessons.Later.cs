namespace Dravon;

public sealed partial class TutorialDialog
{
    // Later: explains the button that raises a member's level.
    public static void DoUpgradeSquad2() { }

    // Later: sends a player who lacks the medals back to the raids.
    public static void DoUpgradeSquad_1End() { }

    // Later: begins the lesson on a second member's level, and says whether it has.
    public static bool DoUpgradeSquadB_1() => false;

    // Later: explains where the medals for that second member come from.
    public static void DoUpgradeSquad3B() { }

    // Later: explains the timer of the first promotion.
    public static void DoPromoteSquad2() { }

    // Later: consumes the lesson on promotions if the member has got that far, and says whether it has.
    public static bool CheckPromotionComplete(TutorialEventManager.TutorialData data) => false;

    // Later: explains the first buff, if that lesson is due.
    public static void DoGeneralBuff() { }
}

public static partial class UITutorialArrowHelpers
{
    // Later: the first lesson that is active among those which the member's screen follows.
    public static TutorialEventManager.TutorialData? GetFocusOn_SquadMember() => null;
}

public sealed partial class UITutorialArrow
{
    // Later: what it points at.
    public static UIElement? TrackElement() => null;

    // Later: hides the arrow without forgetting its target.
    public static void SetVisibility(UIElement.VisibilityType visibility) { }
}
