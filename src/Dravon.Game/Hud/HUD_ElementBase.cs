namespace Dravon;

/// <summary>A piece of the HUD that the <see cref="HUDManager"/> shows and hides by the name of its object.</summary>
public class HUD_ElementBase : Script
{
    /// <summary>Whether <see cref="HUDManager.HideActiveHUDs"/> hides it.</summary>
    public bool AllowAutoToggleHandling = true;

    [Runtime]
    public bool IsShowing { get; set; }

    protected override void OnStarted() => HUDManager.Instance.Alive?.AddHUDElement(Host, bShow: false, index: -1);

    public virtual void Show(bool bShow) => IsShowing = bShow;

    public virtual void Hide() => Show(false);

    /// <summary>Comes before <see cref="Show"/>. An element that has an exit to play may stay on.</summary>
    public virtual bool Activate(bool active)
    {
        Host.Active = active;
        return true;
    }
}
