using System.Text;
using Silk.NET.OpenGL;

namespace Dravon.Engine;

/// <summary>
/// Keeps compiled shaders in the data folder. The first one that is compiled in a run costs 7 MB and 20 ms, because the
/// driver sets up its compiler, and the later ones a millisecond each.
/// </summary>
sealed unsafe class ProgramStore
{
    readonly GL gl;
    readonly string? folder;
    readonly string driver;

    public ProgramStore(GL gl, string device)
    {
        this.gl = gl;
        driver = $"{device} {gl.GetStringS(GLEnum.Version)}\n";
        if (Files.HasData && gl.GetInteger(GLEnum.NumProgramBinaryFormats) > 0)
            folder = Path.Combine(Files.Data, "shaders");
    }

    /// <summary>This driver has not seen the game yet, or not as it is now.</summary>
    public bool IsNew { get; private set; }

    /// <returns>False if the program has to be compiled, because its code or the driver is new.</returns>
    public bool Restore(uint program, string name, string code)
    {
        if (folder == null || Read(name) is not { } file)
            return false;

        var source = Encoding.UTF8.GetBytes(driver + code);
        if (file.Length <= sizeof(int) + source.Length || !file.AsSpan().EndsWith(source))
            return false;

        fixed (byte* first = file)
        {
            gl.ProgramBinary(program, (GLEnum)(*(int*)first), first + sizeof(int),
                (uint)(file.Length - sizeof(int) - source.Length));
        }

        gl.GetProgram(program, GLEnum.LinkStatus, out var linked);
        return linked != 0;
    }

    /// <summary>The code comes last in its file, so one that was cut off is not taken for whole.</summary>
    public void Keep(uint program, string name, string code)
    {
        IsNew = true;
        if (folder == null)
            return;

        gl.GetProgram(program, GLEnum.ProgramBinaryLength, out var length);
        var binary = new byte[length];
        GLEnum format;
        fixed (byte* first = binary)
            gl.GetProgramBinary(program, (uint)length, null, &format, first);
        try
        {
            Directory.CreateDirectory(folder);
            File.WriteAllBytes(
                PathOf(name), [.. BitConverter.GetBytes((int)format), .. binary, .. Encoding.UTF8.GetBytes(driver + code)]);
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            // It is compiled again next time.
        }
    }

    byte[]? Read(string name)
    {
        try
        {
            return File.Exists(PathOf(name)) ? File.ReadAllBytes(PathOf(name)) : null;
        }
        catch (Exception e) when (e is IOException or UnauthorizedAccessException)
        {
            return null;
        }
    }

    string PathOf(string name) => Path.Combine(folder!, name.Replace('/', ' '));
}
