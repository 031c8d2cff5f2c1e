/*
 * Gets the block the material it is drawn with and writes its colours there. Initialise keeps a
 * material that is already held, so the handlers for a new font, batching group or override let go
 * of the old one before they call it. A mere change of colour goes through Recolour instead, and
 * both ways end in WriteColours.
 */
namespace Dravon;

public partial class UITextBlock
{
    private protected virtual int MaterialGroup => BatchingGroup;

    private protected UIDrawing Drawing => drawing;

    UIMaterialManager.Colours MaterialColours => new(FontColour, FontSecondaryColour, FontTertiaryColour);

    int MaterialVariant => MaterialOutline ? 1 : 0;

    /// <summary>Takes mesh, components and material, as far as they are missing.</summary>
    public void Initialise()
    {
        // Leaving here is no loss: BuildMesh calls again while there is no shared material.
        if (!ReadFlag(CoreFlags.ActiveInHierarchy) || FontStyle.Alive?.ReadyFont() is not { } font)
            return;

        drawing.Obtain(BatchingGroup, CastShadows, ReceiveShadows);
        if (drawing.SharedMaterial != null || font.FontMaterial == null)
            return;

        var original = OverrideMaterial.Alive ?? font.FontMaterial;
        // The texture is the font's even under an override, because the glyphs' UVs are reckoned
        // from the font.
        var material =
            drawing.Use(original, MaterialGroup, MaterialColours, font.FontMaterial.MainTexture, MaterialVariant);
        if (OverrideMaterial != null)
            font.PrepareMaterial(material);
        WriteColours(material);
    }

    public void CleanUp(bool releaseComponents, bool immediate) => drawing.CleanUp(releaseComponents, immediate);

    void OnMaterialPropertyChanged()
    {
        if (drawing.Recolour(MaterialColours, MaterialVariant).Alive is { } material)
            WriteColours(material);
        // Outside the condition, as a decomposed block may hold no material itself.
        RecolourDecomposition();
    }

    /// <summary>
    /// Invalidates nothing itself; FontChanged and the FontStyle subscribers do that.
    /// </summary>
    void OnFontChanged()
    {
        drawing.ReleaseMaterial();
        Initialise();
    }

    private protected void OnBatchingGroupChanged()
    {
        drawing.ReleaseMaterial();
        Initialise();
        // No new measure, since the group has no part in the layout.
        Invalidate(InvalidateFlags.Render | InvalidateFlags.Mesh);
    }

    void OnOverrideMaterialChanged()
    {
        CleanUp(releaseComponents: false, immediate: false);
        Initialise();
        Invalidate(Relayout);
    }

    void WriteColours(Material material)
    {
        UIShaders.SetKeyword(material, UIShaders.OutlineOn, MaterialOutline);
        if (material.Has(UIShaders.MainColour))
            material.Set(UIShaders.MainColour, UIShaders.Halved(FontColour));
        material.Set(UIShaders.TintColour, UIShaders.Halved(FontColour));

        var outlined = material.Has(UIShaders.OutlineColour);
        if (outlined)
            material.Set(UIShaders.OutlineColour, UIShaders.Halved(FontSecondaryColour));
        // Without an outline property the tertiary colour goes unused.
        material.Set(UIShaders.ShadowColour, UIShaders.Halved(outlined ? FontTertiaryColour : FontSecondaryColour));
    }
}
