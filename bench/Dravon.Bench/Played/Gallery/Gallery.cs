using System.Text.RegularExpressions;
using Dravon.Game.Tests;
using Dravon.Server;

namespace Dravon.Bench;

/// <summary>
/// Leaves a picture of each screen, dialog, tab and state that a player can meet. Each visit is one way through some of
/// them, with a player for whom they have something to show; the same pictures come under the same names every time.
/// </summary>
sealed partial class Gallery : IDisposable
{
    readonly string language, folder;
    readonly HashSet<string> met = [];
    PlayedGame game = null!;
    string visit = "";
    int pictures, number, errors;

    Gallery(string language)
    {
        this.language = language;
        var name = Size == null ? language : $"{language} {Size}";
        folder = Directory.CreateDirectory(Path.Combine(Repository.Pictures, "gallery", name)).FullName;
    }

    /// <summary>PICTURE=1280x720 takes them in a window of that size, into a folder of their own.</summary>
    static string? Size => Environment.GetEnvironmentVariable("PICTURE");

    static LoopOptions Frame => new()
    {
        Content = [Repository.Content, Repository.Samples],
        PictureSize = Size?.Split('x') is [var width, var height]
            ? (int.Parse(width), int.Parse(height))
            : null,
    };

    /// <summary>What the picture is named after, and the way there.</summary>
    (string Name, Action Walk)[] Visits =>
    [
        ("start", Start), ("lessons", Lessons), ("hints", Hints), ("home", Home), ("locked", Locked), ("building", Building),
        ("builders", Builders), ("defences", Defences), ("reloading", Reloading), ("research", Research),
        ("layouts", Layouts), ("squad", Squad), ("member", Member), ("promotion", Promotion), ("pick", Pick),
        ("skills", Skills), ("top", Top), ("map", Map), ("popups", Popups), ("base", ResourceBase), ("raid", Raid),
        ("defeat", Defeat), ("captain", Captain), ("harbour", Harbour), ("visitors", Visitors), ("gifts", Gifts),
        ("quests", Quests), ("reveal", Reveal), ("packs", Packs), ("shop", Shop), ("offers", Offers),
        ("guests", Guests), ("ranks", Ranks), ("events", Events), ("wars", Wars), ("options", Options), ("chat", Chat),
        ("cartel", Cartel), ("founder", Founder), ("typing", Typing), ("boss", Boss), ("messages", Messages), ("errors", Errors),
    ];

    public void Dispose()
    {
        if (game == null)
            return;

        if (visit is not ("errors" or "start"))
            errors += Games.Tell($"{language}, {visit}", game.Problems);
        game.Dispose();
        game = null!;
    }

    /// <param name="only">Repeats a single visit.</param>
    [Measurement("gallery")]
    static void Run(string language = "English", string only = "")
    {
        GameTypes.Register();
        using var gallery = new Gallery(language);
        foreach (var (name, walk) in gallery.Visits.Where(visit => only is "" || visit.Name == only))
            gallery.Go(name, walk);

        if (only is "")
            Console.Error.WriteLine($"{language}: not met: {string.Join(", ", AllRoots().Except(gallery.met).Order())}");
        Probe.Report("pictures", gallery.pictures);
        Probe.Report("errors", gallery.errors);
    }

    /// <summary>All that the content has, but for the frames that others are made of.</summary>
    internal static IEnumerable<string> AllRoots() => Directory
        .EnumerateFiles(Workbench.Content, "*.*", SearchOption.AllDirectories)
        .Where(file => Path.GetExtension(file) is ".scene" or ".prefab")
        .SelectMany(file => Roots().Matches(File.ReadAllText(file)), (_, root) => root.Groups[1].Value);

    [GeneratedRegex("""<(?:UIRoot|Use template="Assets/Interface/Widgets/IslandDialog") name="([^"]*)"(?! modal="true">\s*<UIGrid name="Grid:Screen")""")]
    private static partial Regex Roots();

    void Go(string name, Action walk)
    {
        (visit, number) = (name, 0);
        try
        {
            walk();
        }
        catch (Exception trouble)
        {
            errors++;
            Console.Error.WriteLine($"{language}, {visit}, after picture {number}: {trouble.Message}");
            game?.Driver.Screenshot(Path.Combine(folder, $"{visit}-{number:D2} STOPPED HERE.png"));
        }

        Dispose();
    }

    /// <summary>Another player's game, in place of the one before.</summary>
    void Play(Action<PlayerProfile> prepare, bool tutorial = false, bool greetings = false)
    {
        Dispose();
        game = PlayedGame.Start(Speaking(prepare), pictures: true, tutorial, Frame);
        game.Greetings = greetings;
        game.Driver.Wait(1);
    }

    Action<PlayerProfile> Speaking(Action<PlayerProfile>? prepare = null) => player =>
    {
        LanguageManager.SetLanguageAndStore(language);
        player.Seed(1);
        prepare?.Invoke(player);
    };

    /// <summary>Does what the script says, and takes the picture a moment later.</summary>
    void Show(string what, string script = "", float after = 1)
    {
        game.Run(script);
        game.Driver.Wait(after);
        game.Driver.Screenshot(Path.Combine(folder, $"{visit}-{++number:D2} {what}.png"));
        pictures++;
        met.UnionWith(UIRoot.ActiveUIRoots.Select(root => root.Name));
    }

    void Back(int times = 1)
    {
        for (var time = 0; time < times; time++)
            game.Run("back\nwait 0.8");
    }

    /// <summary>A captain with gems to spend, whom neither raiders nor the calendar disturb.</summary>
    static void Mabel(PlayerProfile player)
    {
        ShopPlay.UndisturbedCaptain(player);
        player.Holds(Commodities.Gem, 2400);
    }
}
