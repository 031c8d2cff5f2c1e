namespace Dravon;

/// <summary>The shader values that tints and flashes write.</summary>
static class MaterialProperties
{
    public static readonly int TintColor = Shader.Id("_TintColor");
    public static readonly int TintColor2 = Shader.Id("_TintColor2");
    public static readonly int FlashColor = Shader.Id("_FlashColor");
    public static readonly int FresnelPower = Shader.Id("_FresnelPower");
    public static readonly int Speed = Shader.Id("_Speed");
    public static readonly int Scale = Shader.Id("_Scale");
}
