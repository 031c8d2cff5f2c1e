namespace Dravon;

/// <summary>Enter and Space press what says yes in the dialog that lies on top, if that is one thing.</summary>
/// <remarks>
/// An orange button is the one next step. Otherwise it is the only one that gives or costs something: a red one is never
/// hit by the way. What has no plate to be known by, or waits for an answer without a dialog, has
/// <see cref="UIButton.SaysYes"/>.
/// </remarks>
static class YesKey
{
    static readonly List<UIButton> Buttons = [];

    public static void Strike()
    {
        var dialog = UIRoot.FrontDialog.Alive;
        if (dialog != null)
            dialog.Host.AllBelow(Buttons, inactive: false);
        else
            Buttons.AddRange(SceneObject.All<UIButton>(inactive: false).Where(static button => button.SaysYes));

        Buttons.RemoveAll(static button => button.IgnoresTouches || !button.GetIsVisibleInHierarchy());
        var yes = Buttons.Find(static button => button.SaysYes).Alive
            ?? Only("Button_Orange").Alive ?? Only("Button_Green", "Button_Blue");
        Buttons.Clear();
        if (yes == null || Press.IsUnread(yes))
            return;

        yes.OnClick(default);
        yes.OnRelease(default);
    }

    /// <summary>The one button with words on such a plate.</summary>
    static UIButton? Only(params ReadOnlySpan<string> plates)
    {
        UIButton? only = null;
        foreach (var button in Buttons)
        {
            if (button.Child is not UIBorder plate || !plates.Contains(plate.AtlasSprite)
                || button.Host.Below<UITextBlock>(inactive: false) == null)
                continue;
            if (only != null)
                return null;
            only = button;
        }

        return only;
    }
}
