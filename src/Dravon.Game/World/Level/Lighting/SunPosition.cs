namespace Dravon;

/// <summary>Tells the shaders where the sun stands.</summary>
public sealed class SunPosition : Script
{
    static readonly int PositionId = Shader.Id("sunPositionQOR"), ColourId = Shader.Id("sunColourQOR");

    public Colour SunColour = new(1, 0.7f, 0.4f);

    protected override void OnStep()
    {
        Shader.SetGlobal(PositionId, Vector4.Normalize(new Vector4(Transform.Position, 1)));
        Shader.SetGlobal(ColourId, SunColour);
    }
}
