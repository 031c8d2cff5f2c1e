/*
 * Enabling collects the renderers and their own tints in two arrays that share an index; each late
 * step then sets every tint from the curves, or from the stored colour where a curve has no keys.
 */
namespace Dravon;

/// <summary>Tints all that is drawn below it by curves over seconds. A channel without keys stays as it is.</summary>
public sealed class GUIAnimator : Script
{
    static readonly int Tint = Shader.Id("_TintColor");

    public KeyCurve RedCurve = new(), GreenCurve = new(), BlueCurve = new(), AlphaCurve = new();

    Renderer[] renderers = [];
    Colour[] colours = [];
    float timer;

    protected override void OnEnabled()
    {
        renderers = Host.AllBelow<Renderer>();
        // A renderer without the tint gets a filler colour, which keeps the indices in line.
        colours = Array.ConvertAll(renderers, renderer => Tinted(renderer).Alive?.GetColour(Tint) ?? Colour.Clear);
    }

    protected override void OnLateStep()
    {
        for (var i = 0; i < renderers.Length; i++)
        {
            var own = colours[i];
            Tinted(renderers[i]).Alive?.Set(Tint, new Colour(
                Channel(RedCurve, own.R), Channel(GreenCurve, own.G), Channel(BlueCurve, own.B),
                Channel(AlphaCurve, own.A)));
        }

        // Advanced after tinting, so the first frame samples the curves at 0.
        timer += Clock.Delta;
    }

    /// <summary>
    /// The shared material is tested first, so that Material is only asked for where there is a
    /// tint to set.
    /// </summary>
    static Material? Tinted(Renderer renderer) =>
        renderer.Alive?.SharedMaterial.Alive?.Has(Tint) == true ? renderer.Material : null;

    float Channel(KeyCurve curve, float own) => curve.Keys.Count > 0 ? curve.At(timer) : own;
}
