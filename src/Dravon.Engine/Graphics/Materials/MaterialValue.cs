namespace Dravon.Engine;

/// <summary>What was set under one name: up to four numbers, or a texture.</summary>
readonly record struct MaterialValue(int Id, Vector4 Numbers, Texture? Texture);
