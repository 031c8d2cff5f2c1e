/*
 * Turns the corner radius, notch and home bar of a screen into insets around the child. Each step
 * compares the device's orientation with the last one seen, and a change leads to UpdateMargin.
 * That needs an entry for ThisDevice in both tables and otherwise leaves the border as it stands.
 * Code that edits the tables must call UpdateMargin itself, as only a turn of the device triggers
 * it here.
 */
namespace Dravon;

/// <summary>
/// Keeps its child clear of a screen's round corners, notch and home bar, as far as its tables name any.
/// </summary>
public class UIDeviceBorder : UIDecorator
{
    /// <summary>The edge of the upright device.</summary>
    public enum NotchLocation { Top, Bottom }

    /// <summary>
    /// Says which thickness of the border receives the insets; the other is not touched.
    /// </summary>
    public enum AdjustmentType { Margin, Padding }

    /// <summary>The features of one screen, in pixels.</summary>
    public sealed record LayoutInformation(
        string DeviceID, int CornerRadius, int NotchHeight, NotchLocation NotchLocation, int HomeBarHeight)
    {
        public LayoutInformation()
            : this("", 0, 0, NotchLocation.Top, 0)
        {
        }
    }

    /// <summary>Which of them to keep clear of.</summary>
    public sealed class AdjustmentInformation
    {
        public string? DeviceID;
        public AdjustmentType AdjustmentType;
        public bool Notch;
        public bool HomeBar;
        /// <summary>
        /// These four flags name sides, not single corners: each insets its whole side by the
        /// corner's size.
        /// </summary>
        public bool CornerLeft;
        public bool CornerRight;
        public bool CornerTop;
        public bool CornerBottom;
        /// <summary>
        /// The share of the corner radius to keep clear: 50 of a radius of 132 gives 66 pixels.
        /// </summary>
        public float CornerPercentage = 100;
    }

    /// <summary>The entry that counts, in both tables.</summary>
    const string ThisDevice = "Generic";

    [AlsoNamed("layoutInformation")]
    public LayoutInformation[] Layouts = [new("iPhoneX", 132, 102, NotchLocation.Top, 64)];

    [AlsoNamed("adjustmentInformation")]
    public List<AdjustmentInformation> Adjustments = [];

    ScreenOrientation screenOrientation;

    public void UpdateMargin()
    {
        var adjustment = Adjustments.Find(entry => entry.DeviceID == ThisDevice);
        var layout = Array.Find(Layouts, entry => entry.DeviceID == ThisDevice);
        if (adjustment == null || layout == null)
            return;

        var corner = (int)(adjustment.CornerPercentage * layout.CornerRadius / 100);
        // Null, for no notch wanted or an orientation not listed, equals no side, so Inset then
        // adds no notch height.
        var notchSide = adjustment.Notch ? NotchSide(layout.NotchLocation) : null;
        // The order is left, right, top, bottom. The home bar counts at the bottom however the
        // device is turned.
        var insets = new Thickness(
            Inset(UIDockPanel.DockType.Left, adjustment.CornerLeft),
            Inset(UIDockPanel.DockType.Right, adjustment.CornerRight),
            Inset(UIDockPanel.DockType.Top, adjustment.CornerTop),
            Inset(UIDockPanel.DockType.Bottom, adjustment.CornerBottom, adjustment.HomeBar ? layout.HomeBarHeight : 0));
        if (adjustment.AdjustmentType == AdjustmentType.Margin)
            Margin = insets;
        else
            Padding = insets;

        // Takes the largest feature on a side, not the sum. With a corner of 132 and a notch of
        // 102 the inset is 132 pixels, or 102 if the corner is not avoided. Dividing by the scalar
        // gives layout units, cut to a whole number: 132 at a scalar of 2 becomes 66.
        int Inset(UIDockPanel.DockType side, bool avoidsCorner, int least = 0)
        {
            var pixels = Math.Max(avoidsCorner ? corner : 0, side == notchSide ? layout.NotchHeight : 0);
            return (int)(Math.Max(pixels, least) / UIManager.DefinitionScalar);
        }
    }

    protected override void OnStep()
    {
        if (screenOrientation == InputManager.Orientation)
            return;

        // Must be stored before the call, because NotchSide reads this field.
        screenOrientation = InputManager.Orientation;
        UpdateMargin();
    }

    /// <summary>
    /// Follows the notch from its edge on the upright device to the side where it lies now: a top
    /// notch is on the right in LandscapeLeft and on the left in LandscapeRight.
    /// </summary>
    UIDockPanel.DockType? NotchSide(NotchLocation notch) => (screenOrientation, notch) switch
    {
        (ScreenOrientation.Portrait, NotchLocation.Top) => UIDockPanel.DockType.Top,
        (ScreenOrientation.Portrait, NotchLocation.Bottom) => UIDockPanel.DockType.Bottom,
        (ScreenOrientation.PortraitUpsideDown, NotchLocation.Top) => UIDockPanel.DockType.Bottom,
        (ScreenOrientation.PortraitUpsideDown, NotchLocation.Bottom) => UIDockPanel.DockType.Top,
        (ScreenOrientation.LandscapeLeft, NotchLocation.Top) => UIDockPanel.DockType.Right,
        (ScreenOrientation.LandscapeLeft, NotchLocation.Bottom) => UIDockPanel.DockType.Left,
        (ScreenOrientation.LandscapeRight, NotchLocation.Top) => UIDockPanel.DockType.Left,
        (ScreenOrientation.LandscapeRight, NotchLocation.Bottom) => UIDockPanel.DockType.Right,
        _ => null,
    };
}
