namespace Dravon;

/// <summary>Gives its renderer a material of its own that knows how large the object is.</summary>
public sealed class MakeMaterialUnique : Script
{
    protected override void OnStarted() =>
        Get<Renderer>().Alive?.Material.Alive?.Set(MaterialProperties.Scale, new Vector4(Transform.WorldScale, 1));
}
