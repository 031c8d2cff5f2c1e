namespace Dravon;

/// <summary>A stack of layers that makes one picture, bottom layer first.</summary>
public sealed class TextureComposite
{
    public List<TextureLayer> TextureLayers = [];

    // Where the result is meant to go, and how the stack was last looked at: notes of whoever authored it.
    public string TargetMaterial = "";
    public string TargetTexture = "";
    public bool LayerFoldoutState = true;
    public bool TargetFoldoutState = true;
    public float UpdateAllPreviewsTime;
}
