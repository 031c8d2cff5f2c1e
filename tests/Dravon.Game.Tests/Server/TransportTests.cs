/*
 * Sends commands through the client's transport to a test server that can be stopped and started,
 * and checks that both sides agree on what was done. Requests wait in a queue, carry a nonce and
 * are answered by callback as the loop is stepped. When the server is silent or refuses,
 * ServerErrorHandler opens a dialog, which Press answers by its caption. Count reads the commodity
 * whose rewards show whether a command was lost or done twice.
 */
using System.Text.RegularExpressions;
using Dravon.Server;
using static Dravon.ServerDataManager;

namespace Dravon.Game.Tests;

public sealed class TransportTests : IDisposable
{
    const string Counter = "commodityLegend";

    readonly ConnectedGame game = new();

    /// <summary>
    /// Looked up at each call, because a restart brings new cards. Single throws if the card is
    /// missing.
    /// </summary>
    int Count => game.Profile.GetCards().Single(card => card.FID == Counter).Value;

    public void Dispose() => game.Dispose();

    [Fact]
    public void Normal_quick_refused_and_long_commands_keep_both_sides_in_step()
    {
        var seen = new List<(bool, ServerErrorType)>();
        // Reads the error type within the callback, while it still belongs to this command.
        void Note(bool error) => seen.Add((error, game.Transport.GetErrorType()));
        // One text is very long, one looks like the nonce field of a message and one has letters
        // outside ASCII. All must come back unchanged.
        string[] texts = [new('x', 5000), "\"nonce\":2147483647", "größer"];

        game.Profile.RequestSetClientData(texts, Note);
        game.Profile.RequestGenerateCode(Note);
        // An exception in one caller's callback must not keep the next request from its answer.
        game.Profile.RequestGetClientData(_ => throw new InvalidOperationException("a careless caller"));
        game.Profile.RequestServerTime(Note);
        game.FetchPostBoot();
        game.Succeed(game.Profile.RequestProfile);

        // The refused code is a GracefulFail without the error flag, so the queue goes on and the
        // following command succeeds.
        Assert.Equal([(false, ServerErrorType.None), (false, ServerErrorType.GracefulFail),
            (false, ServerErrorType.None)], seen);
        Assert.Equal(texts, game.Profile.ClientData!);
    }

    /// <summary>
    /// The limit lies at 240: one character less yields no data to post, and 240 characters yield
    /// 272 bytes, 32 more than the body.
    /// </summary>
    [Theory]
    [InlineData(239, null)]
    [InlineData(240, 272)]
    public void A_long_body_is_posted(int length, int? posted) =>
        Assert.Equal(
            posted, new ClientCipher(ServerAccess.CreateRandom()).Seal("X", new string('x', length)).Data?.Length);

    [Theory]
    [InlineData(false)]
    [InlineData(true)] // the server took the command, but its reply was lost
    public void Retry_goes_on_after_the_server_is_back_and_nothing_is_lost_or_doubled(bool arrived)
    {
        var answered = 0;
        // The server has already added the 1 under the nonce that the client will use for its own
        // first command. It has to recognise the repetition and not add it again.
        if (arrived)
            DeliverUnheard("DebugAddReward", new CardMessageMulti($"{Counter}:1"));

        game.StopServer();
        game.Profile.DebugRequestAddReward($"{Counter}:1", _ => answered++);
        game.Profile.DebugRequestAddReward($"{Counter}:10", _ => answered++);
        var start = Clock.UtcNow;
        Assert.True(game.Loop.StepUntil(() => ServerErrorHandler.DialogOpen));
        // The dialog comes only after about 30 seconds of silence by the game's clock.
        Assert.InRange((Clock.UtcNow - start).TotalSeconds, 30, 31);

        Press("Try again"); // too early: the probe finds nobody
        Assert.True(game.Loop.StepUntil(() => ServerErrorHandler.DialogOpen, most: 10));
        game.StartServer();
        Press("Try again");

        Assert.True(game.Loop.StepUntil(() => game.Transport.RequestsInQueue == 0));
        // Rewards of 1 and 10 make the sum telling: 11 means once each, 12 would be the first one
        // doubled, and 1 or 10 a lost command.
        Assert.Equal((2, 11), (answered, Count));
        // The first count was the client's. After the restart it comes from the server and must be
        // the same.
        game.Restart();
        Assert.Equal(11, Count);
    }

    [Fact]
    public void Restart_in_the_retry_dialog_restarts_even_if_the_command_has_no_callback()
    {
        new SceneObject("Flow").Add<GameFlowController>();
        GameFlowController.Instance.Enabled = false; // only its flags are wanted, not its shell
        game.StopServer();
        game.Profile.RequestServerTime();
        game.Loop.StepUntil(() => ServerErrorHandler.DialogOpen);

        Press("Restart");

        Assert.True(GameFlowController.ForceRestart);
        game.StartServer();
        Assert.True(game.Boot());
    }

    [Fact]
    public void An_error_stops_the_queue_until_the_next_boot_and_is_shown_once()
    {
        // The server does not expect this nonce and refuses the next command.
        game.Transport.SetMsgNonce(-5);

        Assert.Equal(ServerErrorType.ServerRefused, game.Send(game.Profile.RequestServerTime));
        game.Profile.RequestServerTime();
        game.Loop.Step(20);

        // The second request is still waiting after 20 steps, since the error holds the queue
        // until a boot clears it.
        Assert.Equal(1, game.Transport.RequestsInQueue);
        Assert.True(ServerErrorHandler.ProcessServerError());
        Assert.False(ServerErrorHandler.ProcessServerError());
        Assert.EndsWith(" [2]", Window.QuestionText);
        Assert.True(game.Boot());
    }

    [Fact]
    public void Somebody_else_at_the_address_is_a_portal()
    {
        var real = Access!.Value;
        // Changes only the marker, so the running server answers but is not recognised as the
        // right one.
        Access = new(Json.Read<ServerAccess>(Json.Write(real).Replace(real.Marker, "0123456789")));
        ServerErrorType? reported = null;
        game.Transport.RegisterNetworkErrorDel(error => reported = error);
        game.Transport.RetryConnectivity();

        game.Profile.RequestServerTime();
        game.Loop.Step(5);

        Assert.Equal((MetaConnectivity.Wrong, ServerErrorType.Portal), (game.Transport.Connectivity, reported));
    }

    [Fact]
    public void Only_a_faster_probe_or_a_reset_sets_the_clock()
    {
        // Seconds by which the game's idea of server time is off. Both sides run on the same
        // clock, so the true value is near 0.
        double Error() => (game.Profile.GetServerTime() - Clock.UtcNow).TotalSeconds;
        game.Profile.SetServerTime(Clock.UtcNow.AddHours(1));
        game.Transport.RetryTimeSync(0);

        // For 32 seconds of steps the hour of error stays, although time is being probed. Only
        // RetryConnectivity below lets a probe set the clock again.
        game.Loop.Step(32 * Clock.Rate);
        Assert.Equal(3600, Error(), 0.01);

        game.Transport.RetryConnectivity();
        game.Loop.Step(5);
        Assert.InRange(Error(), -0.2, 0);
    }

    [Fact]
    public void The_connectivity_dialog_holds_the_game_until_a_probe_gets_through()
    {
        MetaConstsManager.MetaConsts.ProcessConnectivity = true;
        game.StopServer();
        // UpdateConnectivity returns false while the game has to wait and true once it may go on.
        Assert.True(game.Loop.StepUntil(() => !ServerErrorHandler.UpdateConnectivity()));
        Assert.True(game.Loop.StepUntil(() => Window.Asking));
        game.StartServer();

        Press("Try again");

        Assert.True(game.Loop.StepUntil(ServerErrorHandler.UpdateConnectivity));
    }

    [Fact]
    public void The_server_knows_every_command_that_the_client_can_send()
    {
        // Collects the command names from the source text: the first string argument of each call
        // whose name starts with Send.
        var sent = Directory.GetFiles(Path.Combine(Repository.Root, "src/Dravon.Game/Server/Commands"))
            .SelectMany(file => Regex.Matches(File.ReadAllText(file), """Send\w*\(\s*"(\w+)"""))
            .Select(match => match.Groups[1].Value).ToList();

        // Assert.All passes on an empty list, so a pattern that no longer matches would go
        // unnoticed without this.
        Assert.True(sent.Count > 140);
        Assert.All(sent, command => Assert.NotNull(CommandTable.Find(command, debugCommands: true)));
    }

    [Fact]
    public void A_command_that_the_server_does_not_serve_is_no_success() =>
        Assert.Equal(ServerErrorType.ServerRefused, game.Send(game.Profile.RequestFreeCooldown));

    /// <summary>
    /// The server gets the command that the client will send next, but the client hears nothing of it.
    /// </summary>
    void DeliverUnheard(string command, CardMessageRequest body)
    {
        // Takes the nonce that the server expects next, which is also the one the client will
        // send.
        game.Server.Edit(game.Profile.GetUID(), profile => (body.Nonce, body.Retry) = (profile.Session.Nonce, 0));
        using var envelope = new Envelope(Access!.Value);
        var message = envelope.Encrypt(Json.WriteUtf8(body));
        // The last 16 bytes of the message are handed over apart from the rest.
        game.Server.Answer(command, message.AsSpan(^16), message.AsSpan(..^16));
        // The nonce has risen by one, which proves that the server took the command while the
        // client still holds the old number.
        game.Server.Edit(game.Profile.GetUID(), profile => Assert.Equal(body.Nonce + 1, profile.Session.Nonce));
    }

    void Press(string caption)
    {
        new Driver(game.Loop, Repository.Pictures).Tap(caption);
        game.Loop.Step();
    }
}
