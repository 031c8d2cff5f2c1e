namespace Dravon;

/// <summary>Shader warm-up, detail level and the values that all shaders share.</summary>
public sealed class ShaderManager : MonoSingletonAuto<ShaderManager>;
