/*
 * Copies the prefab row into the list and flips its state on each toggle event; the callback runs
 * after the flip and the redraw, so it reads the new IsOn.
 */
namespace Dravon;

/// <summary>A line of a list that has a name and a switch.</summary>
sealed class SwitchRow
{
    readonly XUIButton buttonToggle;

    public SwitchRow(UIStackPanel list, string name, bool isOn, Action toggled)
    {
        IsOn = isOn;
        Host = MenuController.Instance.UiPrefabs!.PrafabChatMuteItem!.Copy(list.Host);
        Host.Need<UISystemText>("SystemText: Name").Text = name;
        // The lambda uses the field that this statement assigns, so events are installed only
        // afterwards.
        buttonToggle = new XUIButton(Host.Need<UIButton>("Button: Toggle"), _ =>
        {
            IsOn = !IsOn;
            buttonToggle!.ShowSwitch(IsOn);
            toggled();
        });
        buttonToggle.InstallEventHandlers();
        buttonToggle.ShowSwitch(IsOn);
    }

    public SceneObject Host { get; }

    public bool IsOn { get; private set; }
}
