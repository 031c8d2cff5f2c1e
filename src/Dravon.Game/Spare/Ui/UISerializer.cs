namespace Dravon;

/// <summary>Marks a tree that the authoring tools write out as a layout document.</summary>
public sealed class UISerializer : Script
{
    public enum Formatting { None, Indented }

    [AlsoNamed("formatting")]
    public Formatting Format;

    public string LayoutID = "";
}
