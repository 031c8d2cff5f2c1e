namespace Dravon.Game.Tests;

/// <summary>A test that plays a timeline written in place, and notes its events. Nothing may go wrong.</summary>
public abstract class TimelineTest : IDisposable
{
    private protected readonly TempFolder Content = new();
    private protected readonly LogWatch Watch = new();
    private protected readonly List<string> Noted = [];

    protected LoopSession Loop { get; private set; } = null!;

    /// <summary>The first one of what is played.</summary>
    protected TimelineController Timeline { get; private set; } = null!;

    /// <summary>The markers' names, with "+" for a start or a showing and "-" for an end or a hiding.</summary>
    protected string Events => string.Join(' ', Noted);

    protected int ProblemsExpected { get; set; }

    public void Dispose()
    {
        Loop.Dispose();
        Watch.Dispose();
        Content.Dispose();
        Assert.True(Watch.Problems.Count == ProblemsExpected, string.Join('\n', Watch.Problems));
    }

    protected SceneObject Read(string template)
    {
        Content.Write("Timeline.prefab", template);
        Loop = GameLoop.Headless(new() { Content = [Repository.Content, Repository.Samples, Content.Path] });
        return Packaged.Load<SceneObject>("Timeline")!;
    }

    protected void Play(string template)
    {
        Timeline = Read(template).Copy().Below<TimelineController>()!;
        Timeline.EventCallback = data =>
        {
            var begins = data.EventType is TimelineEvent.EventTypes.OnStartTime or TimelineEvent.EventTypes.OnEnable;
            Noted.Add(data.TimelineThread!.Name + (begins ? "+" : "-"));
            return TimelineEventCallbackData.ReturnType.Continue;
        };
    }
}
