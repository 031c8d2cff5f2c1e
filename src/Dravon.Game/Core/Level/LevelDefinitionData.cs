namespace Dravon;

/// <summary>A level that the shell can load by name, and its scenes.</summary>
/// <param name="LevelType">"UI", "Game" or "Island".</param>
public sealed record LevelDefinitionData(string LevelName, string LevelType, params string[] SceneList);
