namespace QOR;

/// <summary>Numbers the components of a linked template, so that overrides find them again in a copy.</summary>
public sealed class PrefabRoot : Script
{
    /// <summary>Side by side with <see cref="FileComponents"/>; never 0.</summary>
    public int[] FileIDs = [];

    public Component[] FileComponents = [];

    /// <summary>Tells this template from the others.</summary>
    public int PrefabGuid;

    /// <summary>The template's own, made at the first asking.</summary>
    public static PrefabRoot On(SceneObject template)
    {
        var root = template.GetOrAdd<PrefabRoot>();
        // A template that was made from a linked one has inherited numbers that leave out what it adds.
        if (root.FileIDs.Length > 0 && !template.IsTemplate)
            return root;

        root.FileComponents = template.AllBelow<Component>();
        root.FileIDs = [.. Enumerable.Range(1, root.FileComponents.Length)];
        root.PrefabGuid = template.Name.GetHashCodeMonoMethod();
        return root;
    }

    /// <returns>0 for a component that is not of the template.</returns>
    public int FindFileID(Component comp) => FileIDs.ElementAtOrDefault(Array.IndexOf(FileComponents, comp));

    public Component? FindComponent(int fileID) => FileComponents.ElementAtOrDefault(Array.IndexOf(FileIDs, fileID));

    public void ReleaseObjectReferences() => (FileIDs, FileComponents) = ([], []);
}
