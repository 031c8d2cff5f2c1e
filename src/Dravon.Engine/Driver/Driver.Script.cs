using System.Text.RegularExpressions;

namespace Dravon.Engine;

public sealed partial class Driver
{
    string[] scriptLeads = [];

    /// <summary>
    /// Plays a script of one action a line; "#" begins a comment. Names stand in double quotes, points are shares of
    /// the picture from the bottom left:
    /// <code>
    /// tap "Button: Map"             tap 0.5 0.5             hold "Button: Info" 1.5
    /// drag "Card" to "Slot"         drag 0.2 0.5 to 0.8 0.5 in 0.3
    /// wheel -2                      type "Mabel"            back
    /// wait 2                        wait for "UIRoot:Map"   wait for "UIRoot:Wait" to close
    /// twist 45                      screenshot map.png      skip 8h (s, m, h or d)
    /// press "Card"                  press right 0.5 0.5     move to "Slot" in 1
    /// move to 0.2 0.3               release                 minimise, restore
    /// leads "Guide" "Arrow"         follow until "Foe"      chase "Foe" until "Button:Continue"
    /// </code>
    /// </summary>
    public void Run(string script)
    {
        var lines = script.Split('\n');
        for (var i = 0; i < lines.Length; i++)
        {
            try
            {
                Do([.. Words().Matches(lines[i]).TakeWhile(word => word.Value[0] != '#').Select(ValueOf)]);
            }
            catch (DriverException e)
            {
                throw new DriverException($"line {i + 1}, {lines[i].Trim()}: {e.Message}");
            }
        }
    }

    [GeneratedRegex("\"(?<quoted>[^\"]*)\"|\\S+")]
    private static partial Regex Words();

    static object ValueOf(Match word) => word.Groups["quoted"] is { Success: true } quoted ? quoted.Value
        : float.TryParse(word.Value, out var number) ? number
        : word.Value;

    static TimeSpan TimeOf(string text) => text switch
    {
        [.. var count, 's'] => TimeSpan.FromSeconds(CountOf(count)),
        [.. var count, 'm'] => TimeSpan.FromMinutes(CountOf(count)),
        [.. var count, 'h'] => TimeSpan.FromHours(CountOf(count)),
        [.. var count, 'd'] => TimeSpan.FromDays(CountOf(count)),
        _ => throw new DriverException("a time is written as 30s, 5m, 8h or 2d"),
    };

    static ushort CountOf(string text) =>
        ushort.TryParse(text, out var count) ? count : throw new DriverException($"\"{text}\" is no whole number");

    void Do(object[] words)
    {
        Action action = words switch
        {
            [] => () => { }
            ,
            ["tap", string name] => () => Tap(name),
            ["tap", float x, float y] => () => Tap(x, y),
            ["hold", string name, float seconds] => () => Hold(name, seconds),
            ["drag", string from, "to", string to] => () => Drag(from, to),
            ["drag", string from, "to", string to, "in", float seconds] => () => Drag(from, to, seconds),
            ["drag", float x, float y, "to", float toX, float toY] =>
                () => Drag(new Vector2(x, y), new Vector2(toX, toY)),
            ["drag", float x, float y, "to", float toX, float toY, "in", float seconds] =>
                () => Drag(new Vector2(x, y), new Vector2(toX, toY), seconds),
            ["press", float x, float y] => () => Press(x, y),
            ["press", string name] => () => Press(name),
            ["press", "right", float x, float y] => () => Press(x, y, MouseButton.Right),
            ["press", "right", string name] => () => Press(name, MouseButton.Right),
            ["move", "to", string name] => () => Move(name),
            ["move", "to", string name, "in", float seconds] => () => Move(name, seconds),
            ["move", "to", float x, float y] => () => Move(x, y),
            ["move", "to", float x, float y, "in", float seconds] => () => Move(x, y, seconds),
            ["release"] => Release,
            ["leads", .. var names] => () => scriptLeads = [.. names.OfType<string>()],
            ["follow", "until", string goal] => () => Follow(scriptLeads, goal),
            ["chase", string quarry, "until", string goal] => () => Chase(quarry, goal),
            ["minimise"] => Minimise,
            ["restore"] => Restore,
            ["skip", string time] => () => Skip(TimeOf(time)),
            ["wheel", float notches] => () => Wheel(notches),
            ["twist", float degrees] => () => Twist(degrees),
            ["type", string text] => () => Type(text),
            ["back"] => Back,
            ["wait", float seconds] => () => Wait(seconds),
            ["wait", "for", string name] => () => WaitFor(name),
            ["wait", "for", string name, "to", "close"] => () => WaitGone(name),
            ["screenshot", string file] => () => Screenshot(file),
            _ => throw new DriverException("there is no such action"),
        };
        action();
    }
}
