/*
 * Holds the strings by which materials are looked up and driven, and the few helpers that apply
 * them. UseVertexColours goes through SetKeyword, which alone touches a material's keyword list.
 */
namespace Dravon;

/// <summary>The names that the UI's code and its shaders agree on.</summary>
public static class UIShaders
{
    public const string Transparent = "QOR/GUI/Transparent";
    public const string TransparentSolid = "QOR/GUI/TransparentSolid";
    public const string DiffuseSolid = "QOR/GUI/DiffuseSolid";
    public const string Diffuse = "QOR/GUI/Diffuse";
    public const string ShapedBorder = "QOR/GUI/ShapedBorder";
    public const string TextBasic = "QOR/GUI/Text/Basic";

    public const string VertexColourOn = "VERTEX_COLOUR_ON";
    public const string VertexColourOff = "VERTEX_COLOUR_OFF";
    public const string OutlineOn = "OUTLINE_ON";

    public const string MainColour = "_Color";
    public const string TintColour = "_TintColor";
    public const string OutlineColour = "_OutlineColor";
    public const string ShadowColour = "_ShadowColor";
    public const string Pressed = "_Pressed";

    /// <summary>
    /// Colours travel at half their value and the shaders double them, so that they can brighten as well.
    /// </summary>
    public static Colour Halved(Colour colour) => colour / 2;

    /// <summary>
    /// Gives null when no living shader has that name, so a caller must check before using the
    /// result.
    /// </summary>
    public static Material? NewMaterial(string shaderName) =>
        Shader.Named(shaderName).Alive is { } shader ? new Material(shader) : null;

    /// <summary>
    /// Sets both keywords on each call, so that afterwards exactly one of the pair is on, whatever
    /// the material carried before.
    /// </summary>
    public static void UseVertexColours(Material material, bool use)
    {
        SetKeyword(material, VertexColourOff, !use);
        SetKeyword(material, VertexColourOn, use);
    }

    public static void SetKeyword(Material material, string keyword, bool on)
    {
        // A keyword already in the wanted state is left alone, so repeated calls do not add it
        // twice.
        if (material.HasKeyword(keyword) == on)
            return;

        if (on)
            material.Keywords.Add(keyword);
        else
            material.Keywords.Remove(keyword);
    }
}
