namespace Dravon;

/// <summary>Whether the interface uses the plain sprites, or the fine ones at twice the size.</summary>
public enum UIDefinition { Invalid = -1, SD, HD }
