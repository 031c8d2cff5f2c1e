/*
 * Lets the player pick one numbered icon and reports the number through a callback. BindElements
 * finds the buttons by name and pairs each with its number, and InvokeDialog uses those pairs to
 * mark the current icon each time the dialog opens.
 */
namespace Dravon;

/// <summary>The emblems that a cartel can choose from.</summary>
public sealed class ModalCartelIconDialog : ModalDialogBase
{
    const string IconButtonNamePrefx = "Button: Icon ";

    static readonly Colour ColourIconSelected = Colour.FromBytes(165, 227, 82);
    static readonly Colour ColourIconUnselected = Colour.FromBytes(244, 244, 224);

    readonly List<(int Icon, XUIButton Button)> iconButtonList = [];
    Action<int>? onSelectIcon;

    public static ModalCartelIconDialog? FetchDialog() => Fetch<ModalCartelIconDialog>("UIRoot:CartelIconDialog");

    public static void InvokeAsync(int currentIcon, Action<int>? onSelect) =>
        InvokeWhenLoaded("Cartel", FetchDialog, dialog => dialog.Alive?.InvokeDialog(currentIcon, onSelect));

    public void InvokeDialog(int currentIcon, Action<int>? onSelect)
    {
        onSelectIcon = onSelect;
        if (IsUp)
            return;

        // Every border is set again, since the current icon can differ from the one at the last
        // opening.
        foreach (var (icon, button) in iconButtonList)
            button.SetBorderColour(icon == currentIcon ? ColourIconSelected : ColourIconUnselected);

        ShowDialog(true);
    }

    protected override void BindElements()
    {
        BindCloseButton();
        var available = MetaConstsManager.MetaConsts.CartelNumIcons;
        foreach (var name in Host.Need("Grid: Button Grid").AllBelow<UIButton>().Select(button => button.Host.Name))
        {
            // "Button: Icon 7" gives 7; other names, and numbers that are missing, zero or
            // negative, are skipped.
            if (!name.HasPrefix(IconButtonNamePrefx)
                || !int.TryParse(name[IconButtonNamePrefx.Length..], out var icon) || icon <= 0)
                continue;

            var button = BindButton(name, _ => OnClickBrowseIcon(icon));
            // With 20 available, icon 20 is enabled and 21 is not; a count of zero or less enables
            // them all.
            button.EnableButton(available <= 0 || icon <= available);
            iconButtonList.Add((icon, button));
        }
    }

    void OnClickBrowseIcon(int icon)
    {
        // The choice is reported before the dialog is dismissed.
        onSelectIcon?.Invoke(icon);
        DismissDialogI();
    }
}
