using System.Reflection;
using Dravon.Game.Tests;
using Xunit.v3;

[assembly: NoWrongNames]

namespace Dravon.Game.Tests;

/// <summary>Fails a test whose played game has asked for an element, text, sprite or sound that does not exist.</summary>
/// <remarks>After the test rather than in the game's Dispose, where it would hide the test's own failure.</remarks>
sealed class NoWrongNamesAttribute : BeforeAfterTestAttribute
{
    static readonly List<string> Lines = [];

    static NoWrongNamesAttribute() =>
        PlayedGame.Ended += problems => Lines.AddRange(problems.Where(line => line.HasPrefix(Log.WrongNameMark)));

    public override void After(MethodInfo methodUnderTest, IXunitTest test)
    {
        var lines = string.Join('\n', Lines);
        Lines.Clear();
        Assert.True(lines.Length == 0, lines);
    }
}
