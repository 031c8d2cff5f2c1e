namespace QOR;

/// <summary>Marks an object that belongs to the running game and never into a saved scene.</summary>
public sealed class DestroyOnSave : Script;
