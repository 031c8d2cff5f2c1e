namespace Dravon;

/// <summary>Marks a scene that is saved together with the template it shows.</summary>
public sealed class PrefabSceneAutoSave : Script;
