namespace Dravon;

/// <summary>A button without words tells its name while the pointer rests on it.</summary>
static class PointerHint
{
    const float RestSeconds = 0.5f;

    /// <summary>Since when the pointer has rested where it was last looked at.</summary>
    static double lookedAt;

    static PointerHint() => GameLoop.OnReset(() => lookedAt = 0);

    internal static void Step()
    {
        if (Press.RestsSince == lookedAt || Clock.UnscaledNow < Press.RestsSince + RestSeconds)
            return;

        lookedAt = Press.RestsSince;
        if (!Press.HasPressedWhereItRests // or the name would stand over the page that the button has opened
            && UIRoot.FindControlAt(Input.Mouse).Alive is UIButton { Hint: { } hint } button)
            Show(button, hint());
    }

    /// <summary>Apart, because its lambda would cost each step an object.</summary>
    static void Show(UIButton button, string name) =>
        ModalToolTipDialog.ShowTip( // the next button often stands above or below
            button, name, ModalToolTipDialog.HorizontalLayout.Beside, ModalToolTipDialog.VerticalLayout.At,
            () => Press.RestsSince == lookedAt ? name : null);
}
