namespace Dravon;

/// <summary>Holds a routine while a <see cref="SceneCollection"/> loads or unloads.</summary>
public sealed class SceneCollectionAsyncOperation : QORYieldInstruction;
