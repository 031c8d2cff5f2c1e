namespace Dravon.Game.Tests;

/// <summary>
/// The client's real services, logged in to a real server over HTTP: headless, without scenes or shell.
/// </summary>
sealed class ConnectedGame : TestGame
{
    /// <param name="boot">False leaves the first <see cref="Boot"/> to the test.</param>
    public ConnectedGame(bool boot = true, Display display = Display.None)
    {
        Open(new TestClock().Now, new() { Content = [Repository.Content, Repository.Samples], Display = display });
        if (boot)
            Assert.True(Boot(), Transport.GetErrorString());
    }

    /// <summary>Fetches the files that the front end needs beyond the boot's.</summary>
    public void FetchPostBoot() => Succeed(done =>
        Profile.Run(Profile.GetServerFileGroup("PostBoot").RequestFiles_Async(null, done)));

    /// <summary>Ends client and server, and starts both again with the same files.</summary>
    public void Restart(TimeSpan away = default, bool boot = true)
    {
        Open(Close() + away);
        if (boot)
            Assert.True(Boot(), Transport.GetErrorString());
    }
}
