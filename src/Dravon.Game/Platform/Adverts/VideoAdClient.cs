namespace Dravon;

/// <summary>
/// Stands in for an advert network: a few seconds of the game's own message, which the player may skip.
/// </summary>
public sealed class VideoAdClient : Script
{
    public const float ClipSeconds = 5;

    bool initialised;
    bool showing;

    public enum ShowResult
    {
        Failed,
        Skipped,
        Finished,
    }

    /// <summary>Makes every advert fail, to try that road.</summary>
    public bool Fails { get; set; }

    public void Initialize(string gameId) => initialised = gameId.Length > 0;

    /// <summary>Never while a question is open: when that is answered, the player is about something else.</summary>
    public bool IsReady(string zone) => initialised && !showing && !Window.Asking;

    public void Show(string zone, string playerId, Action<ShowResult> done)
    {
        if (Fails || !IsReady(zone))
            done(ShowResult.Failed);
        else
            Run(Play(done));
    }

    /// <summary>Reports as the thanks appear: what they call ready must not depend on their being closed.</summary>
    Steps Play(Action<ShowResult> done)
    {
        showing = true;
        var (clip, thanks) = (TextManager.Msg("ADVERT_Body"), TextManager.Msg("ADVERT_Thanks"));
        var (end, watched) = (Clock.Real + ClipSeconds, false);
        Say(clip, "ADVERT_Skip", () =>
        {
            if (watched)
                Say(thanks, "NATIVE_Close", () => { });
        }, declines: true);
        yield return Wait.While(() => Window.QuestionText == clip && Clock.Real < end);

        watched = Window.QuestionText == clip;
        if (watched)
            Window.Answer(null);
        showing = false;
        done(watched ? ShowResult.Finished : ShowResult.Skipped);

        static void Say(string message, string button, Action closed, bool declines = false) => Window.Ask(
            TextManager.Msg("ADVERT_Title"), message, [TextManager.Msg(button)], _ => closed(), declines);
    }
}
