namespace Dravon.Engine;

/// <summary>An authored record: an .asset file whose root element names the class.</summary>
public abstract class DataAsset : EngineObject
{
    /// <summary>Once, when content has set all its members.</summary>
    protected internal virtual void OnLoaded()
    {
    }
}
