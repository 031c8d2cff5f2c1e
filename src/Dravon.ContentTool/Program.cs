using System.Globalization;
using Dravon;
using Dravon.ContentTool;

CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;
GameTypes.Register();

var problems = 0;
Log.Line += Report;
Log.OtherThreadLine += Report;

switch (args)
{
    case ["check", .. var only]:
        ContentCheck.Run("content", only);
        break;
    case ["build", .. var output] when output.Length <= 1:
        Console.WriteLine($"content version {ContentBuild.Run("content", output.FirstOrDefault("artifacts/patches"))}");
        break;
    case ["atlases", var sprites]:
        AtlasBuilder.Build(sprites, "content");
        NumberFontBuilder.Build("content");
        break;
    default:
        Console.Error.WriteLine("""
            Run from the repository's root:
              check [PATH ...]    reads all of content/ as the game would, or only what begins with a PATH
              build [FOLDER]      makes the patch set that the server delivers, in artifacts/patches or FOLDER
              atlases FOLDER      packs the sprites in FOLDER into atlases, and draws the font of damage numbers
            """);
        return 2;
}

Console.WriteLine(problems == 0 ? $"{args[0]}: all is well" : $"{args[0]}: {problems} problems");
return problems == 0 ? 0 : 1;

void Report(string text, string stack, LogKind kind)
{
    if (kind == LogKind.Info)
        return;

    Interlocked.Increment(ref problems);
    Console.Error.WriteLine(stack.Length == 0 ? text : $"{text}\n{stack}");
}
