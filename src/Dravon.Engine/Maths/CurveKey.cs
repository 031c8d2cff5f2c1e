namespace Dravon.Engine;

/// <summary>
/// A point of a curve, with its slope on either side. An infinite slope holds the value until the next key.
/// </summary>
public record struct CurveKey(float Time, float Value, float InTangent = 0, float OutTangent = 0);
