namespace Dravon;

/// <summary>Names the parts of a model that stay when the building sinks.</summary>
public sealed class BuildingStaticPart : Script
{
    public List<string> StaticPartIDs = [];

    public IEnumerable<Transform> Transforms() =>
        StaticPartIDs.Select(name => Host.Below(name).Alive?.Transform).OfType<Transform>();
}
