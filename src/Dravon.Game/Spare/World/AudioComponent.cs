namespace Dravon;

/// <summary>Stands for the file of sound events that bears its object's name.</summary>
public sealed class AudioComponent : Component;
