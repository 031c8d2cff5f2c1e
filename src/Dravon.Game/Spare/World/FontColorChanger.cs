namespace Dravon;

/// <summary>Colours lettering that is a mesh.</summary>
public sealed class FontColorChanger : Script
{
    public Colour MainColor = Colour.Black;

    protected override void OnStarted() => Get<MeshRenderer>().Alive?.Material.Alive?.Set("_Color", MainColor);
}
