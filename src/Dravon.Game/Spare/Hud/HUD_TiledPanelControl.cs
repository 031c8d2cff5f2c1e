namespace Dravon;

/// <summary>Tells the material of the frame on its object how large the frame is, so that it can tile.</summary>
public class HUD_TiledPanelControl : HUD_Driver
{
    static readonly int WidthID = Shader.Id("_PanelWidth"), HeightID = Shader.Id("_PanelHeight");

    protected virtual Vector2 Scale => Vector2.One;

    protected override void OnLateStep()
    {
        if (Get<UIBorder>().Alive is not { } border || OwnMaterial.Alive is not { } material)
            return;

        material.Set(WidthID, border.RenderSize.Width * Scale.X);
        material.Set(HeightID, border.RenderSize.Height * Scale.Y);
    }
}
