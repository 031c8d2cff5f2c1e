/*
 * Moves a bar towards NormalisedValue a little each step and writes the result into a material
 * found below its host. ForceNormalisedValue jumps there at once. Both ways end in Write, which
 * looks for the material if it has none yet and remembers what was shown.
 */
namespace Dravon;

/// <summary>A bar that its shader draws, from one number of its material.</summary>
public sealed class HUD_3DProgressBarBase : HUD_ElementBase
{
    public string MaterialValuePropertyName = "_Health";

    /// <summary>The most that it moves in one step.</summary>
    public float ProgressInterpRate = 1;

    public float MinimumNormalisedValueForNonZero;
    public bool InvertValue;
    public float ClampMin, ClampMax = 1;

    /// <summary>Null until something has been shown.</summary>
    float? progressNormalisedCurrent;

    Material? progressBarMaterial;

    /// <summary>What it moves towards, from 0 to 1.</summary>
    public float NormalisedValue { get; set => field = Maths.Clamp01(value); }

    protected override void OnCreated() => GetProgressBarTexture();

    protected override void OnStep()
    {
        // The first value is shown without a slide, since there is nothing to move from.
        if (progressNormalisedCurrent != NormalisedValue)
            Write(Maths.MoveTowards(progressNormalisedCurrent ?? NormalisedValue, NormalisedValue, ProgressInterpRate));
    }

    public void ForceNormalisedValue(float value)
    {
        NormalisedValue = value;
        Write(NormalisedValue);
    }

    public void SetBarColor(Colour colour) => progressBarMaterial.Alive?.Set("_BarColor", colour);

    public void GetProgressBarTexture()
    {
        // Only active renderers are searched. As long as none has the property, each Write tries
        // again.
        if (progressBarMaterial == null)
        {
            progressBarMaterial = Host.AllBelow<Renderer>(inactive: false)
                .SelectMany(renderer => renderer.Materials)
                .FirstOrDefault(material => material != null && material.Has(MaterialValuePropertyName));
        }
    }

    void Write(float value)
    {
        GetProgressBarTexture();
        if (progressBarMaterial == null)
            return;

        // Only values above zero are lifted, so an empty bar stays empty. Inverting comes next and
        // the limits last: 0.02 with a minimum of 0.05 is written as 0.95 when inverted.
        var shown = value > 0 ? MathF.Max(value, MinimumNormalisedValueForNonZero) : value;
        progressNormalisedCurrent = shown;
        var written = Maths.Clamp(InvertValue ? 1 - shown : shown, ClampMin, ClampMax);
        progressBarMaterial.Set(MaterialValuePropertyName, written);
    }
}
