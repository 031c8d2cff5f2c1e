namespace Dravon.Engine;

/// <summary>What a level will draw, so that it can be compiled while the level loads.</summary>
public sealed class ShaderList : DataAsset
{
    /// <summary>In the order in which <c>bench/run shaders</c> has met them in play.</summary>
    [Authored]
    internal List<ShaderVariant> Variants = [];
}
