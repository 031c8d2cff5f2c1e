namespace Dravon.Engine;

/// <summary>
/// Gives <c>Shader.Id(name)</c>. As a member of the class it would hide the id that each shader has itself.
/// </summary>
public static class ShaderIds
{
    static readonly Dictionary<string, int> Ids = [];

    extension(Shader)
    {
        /// <summary>A number that stands for a value's name in every call, and is faster.</summary>
        public static int Id(string name)
        {
            if (!Ids.TryGetValue(name, out var id))
                Ids[name] = id = Ids.Count + 1;
            return id;
        }
    }
}
