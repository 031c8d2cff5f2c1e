using Mode = Dravon.RenderSettingsComponent.Mode;

namespace Dravon;

/// <summary>Switches on one of the lightings below it.</summary>
public sealed class RenderSettingsController : MonoSingleton<RenderSettingsController>
{
    Mode currMode, prevMode;
    bool currModeEditor, prevModeEditor;

    public Mode GetRenderSettingsMode() => currMode;

    /// <param name="modeEditor">True in the front end, false in a mission.</param>
    public void SetRenderSettingsMode(Mode mode, bool modeEditor)
    {
        (currMode, currModeEditor) = (mode, modeEditor);
        UpdateOnChanges();
    }

    public bool UpdateOnChanges()
    {
        if ((currMode, currModeEditor) == (prevMode, prevModeEditor))
            return false;

        UpdateRenderSettings();
        (prevMode, prevModeEditor) = (currMode, currModeEditor);
        return true;
    }

    public void UpdateRenderSettings()
    {
        var lightings = Host.AllBelow<RenderSettingsComponent>();
        foreach (var lighting in lightings)
            lighting.Host.Active = false;
        foreach (var lighting in lightings)
            lighting.Host.Active = (lighting.LightingMode, lighting.ModeEditor) == (currMode, currModeEditor);
    }

    public RenderSettingsComponent? GetCurrentRenderSettingsComponent() =>
        GetRenderSettingsComponentByMode(currMode, currModeEditor);

    public RenderSettingsComponent? GetRenderSettingsComponentByMode(Mode mode, bool modeEditor) =>
        Array.Find(Host.AllBelow<RenderSettingsComponent>(),
            lighting => (lighting.LightingMode, lighting.ModeEditor) == (mode, modeEditor));
}
