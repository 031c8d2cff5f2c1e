namespace Dravon;

/// <summary>Marks an element of a screen that shows a downloaded picture.</summary>
public sealed class RemoteUIContentRef : Script
{
    /// <summary>The picture's key within its offer or event.</summary>
    public string ContentID = "";

    /// <summary>The texture slot of the element's material that takes it.</summary>
    public string ContentTarget = "";

    public bool HasValidContent => !string.IsNullOrEmpty(ContentID);
}
