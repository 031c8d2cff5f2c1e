namespace Dravon.Engine;

/// <summary>What a curve does beyond its first or last key.</summary>
public enum CurveWrap
{
    Clamp,
    Loop,
    PingPong,
}
