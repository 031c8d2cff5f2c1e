namespace Dravon;

/// <summary>An island that is only there to be looked at, and says so.</summary>
public sealed class UIPlotUndefined : UIPlotBase
{
    public override void OnRelease(UIButton? button)
    {
        base.OnRelease(button);
        ShowTip(TextManager.Msg("TOOLTIP_IslandWild"));
    }
}

/// <summary>The island of the cinema. It has no sign, and a tap does nothing.</summary>
public sealed class UIPlotCinema : UIPlotBase;
