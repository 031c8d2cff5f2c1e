/*
 * Builds a data folder with a prepared player in it and prints the command that plays it. A
 * headless game logs in to a home server on that folder, which makes the profile; only then can
 * the named preparation edit it, followed by the gifts in the order given. Exit code 2 means wrong
 * arguments, 1 a folder that is not empty or a failed login.
 */
#:project ../src/Dravon.Desktop
#:property PublishAot=false

using System.Globalization;
using Dravon;
using Dravon.Desktop;
using Dravon.Engine;
using Dravon.Server;

const string Lesson = "lesson:";

CultureInfo.CurrentCulture = CultureInfo.DefaultThreadCurrentCulture = CultureInfo.InvariantCulture;

if (args is not [var content, var name, var folder, .. var gifts]
    || !PreparedPlayers.ByName.TryGetValue(name, out var prepare))
{
    var names = string.Join(' ', PreparedPlayers.ByName.Keys);
    Console.Error.WriteLine($"tools/player NAME FOLDER [GIFT...], where NAME is one of: {names}");
    return 2;
}

// A folder that does not exist yet passes, just like an empty one.
if (Directory.Exists(folder) && Directory.EnumerateFileSystemEntries(folder).Any())
{
    Console.Error.WriteLine($"{folder} is not empty, and may hold somebody's progress.");
    return 1;
}

// The game's own first login makes the profile, and the identity file that leads to it.
var command = new CommandLine { Content = content };
using var loop = GameLoop.Headless(command.LoopOptions(folder));
using var server = new HomeServer(command.ServerSettings(folder) with { Clock = new SteppedTime() });
if (!loop.StepUntil(() => ProfileManager.Instance.CurrentLogInStatus == ProfileManager.LogInStatus.Ended))
{
    Console.Error.WriteLine("The game could not log in.");
    return 1;
}

server.Server!.Game.Edit(ProfileManager.Instance.GetUID(), player =>
{
    prepare(player);
    foreach (var gift in gifts)
    {
        // For example, "lesson:abc" reopens the lesson "abc", while a gift without the prefix is
        // granted as it stands.
        if (gift.StartsWith(Lesson, StringComparison.Ordinal))
            PreparedPlayers.Reopen(player, gift[Lesson.Length..]);
        else
            player.Grant([gift]);
    }
});
Console.WriteLine($"./play --data {folder}");
return 0;
