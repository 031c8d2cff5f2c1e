namespace Dravon;

/// <summary>The badge on a button or tab that says that something waits there.</summary>
public sealed class NotificationIcon
{
    public enum NotifyType { Green, Red }

    static readonly string[] Numbers = ["0", "1", "2", "3", "4", "5", "6", "7", "8", "9"];

    readonly UIElement? uiElement;
    readonly UIElement? uiElementLeft;
    readonly UIElement? uiElementRight;
    readonly UITextBlock? uiTextBlock;
    readonly UIBorder? uiBorder;
    readonly UIScrollViewer? uiScrollViewer;
    readonly UIElement? uiElementToTrack;
    int lastGoodPendingCount;
    bool useParentMargin;

    /// <param name="uiElementToTrack">Lies in the scroll viewer; the badge follows it as far as the edges.</param>
    public NotificationIcon(
        UIElement? uiElement, UIScrollViewer? uiScrollViewer = null, UIElement? uiElementToTrack = null)
    {
        (this.uiElement, this.uiScrollViewer, this.uiElementToTrack) = (uiElement, uiScrollViewer, uiElementToTrack);
        uiElementLeft = Helper.FindInChildren<UIElement>(uiElement, "Image: Left");
        uiElementRight = Helper.FindInChildren<UIElement>(uiElement, "Image: Right");
        uiTextBlock = Helper.FindInChildren<UITextBlock>(uiElement, "TextBlock");
        uiBorder = Helper.FindInChildren<UIBorder>(uiElement, "Border");
        uiElement.Alive?.Host.Active = false;
        ShowArrows(left: false, right: false);
    }

    /// <summary>A badge has room for one digit.</summary>
    public static string TextFor(int count) => count < Numbers.Length ? Numbers[count] : "!";

    public static string SpriteFor(bool green) => green ? "Panel_AlertGreen" : "Panel_Alert";

    public void SetUseParentMargin(bool use) => useParentMargin = use;

    public void SetNotifyType(NotifyType notifyType) =>
        uiBorder.Alive?.AtlasSprite = SpriteFor(green: notifyType == NotifyType.Green);

    public void Update(bool hasPending) => Update(hasPending ? 1 : 0, showActualCount: false);

    public void Update(int count, bool showActualCount)
    {
        if (uiElement == null)
            return;

        if (count != lastGoodPendingCount)
        {
            if (count > 0)
                uiTextBlock.Alive?.Text = showActualCount ? TextFor(count) : "!";

            uiElement.Host.Active = count > 0;
            if (count > lastGoodPendingCount)
                uiElement.PopUp(from: 0.3f);
            lastGoodPendingCount = count;
        }

        if (count != 0 && uiScrollViewer != null && uiElementToTrack != null)
            uiElement.OffsetX = Follow(uiElementToTrack, uiScrollViewer, uiElement.FinalRect.Width);
    }

    static float HalfWidth(UIElement? arrow) => arrow == null ? 0 : arrow.FinalRect.Width / 2;

    float Follow(UIElement tracked, UIScrollViewer viewer, float width)
    {
        var margin = useParentMargin && tracked.Parent != null ? tracked.Parent.Margin.Left : 0;
        var x = tracked.FinalRect.XMax + UIUtility.AdjustForDefinition(margin) - width - viewer.ScrollPosition.X;
        var rightmost = viewer.FinalRect.Width - width;

        ShowArrows(left: x < 0, right: x >= 0 && x > rightmost);
        return x < 0 ? HalfWidth(uiElementLeft) : x > rightmost ? rightmost - HalfWidth(uiElementRight) : x;
    }

    void ShowArrows(bool left, bool right)
    {
        uiElementLeft.Alive?.Host.Active = left;
        uiElementRight.Alive?.Host.Active = right;
    }
}
