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

    /// <summary>Never while a question is open: the clip would take its place, and it would go unanswered.</summary>
    public bool IsReady(string zone) => initialised && !showing && !Window.Asking;

    public void Show(string zone, string playerId, Action<ShowResult> done)
    {
        if (Fails || !IsReady(zone))
            done(ShowResult.Failed);
        else
            Run(Play(done));
    }

    Steps Play(Action<ShowResult> done)
    {
        showing = true;
        var (end, message) = (Clock.Real + ClipSeconds, TextManager.Msg("ADVERT_Body"));
        Say("ADVERT_Body", "ADVERT_Skip");

        // An error may take the clip's place. It needs its answer, so nothing may take the place of that.
        while (Window.QuestionText == message && Clock.Real < end)
            yield return Wait.Frame;

        var watched = Window.QuestionText == message;
        if (watched)
            Say("ADVERT_Thanks", "NATIVE_Close");
        while (Window.Asking)
            yield return Wait.Frame;

        showing = false;
        done(watched ? ShowResult.Finished : ShowResult.Skipped);

        static void Say(string body, string button) =>
            Window.Ask(TextManager.Msg("ADVERT_Title"), TextManager.Msg(body), [TextManager.Msg(button)], _ => { });
    }
}
