/*
 * Moves a profile from one social account to another with a generated code, and checks who is
 * turned away. One game plays both roles: it makes the code as the giver, then takes another
 * island, restarts and signs in as the taker. ProfileTransferUtil is a shared instance that
 * answers by callback, so Ask steps the loop until the answer is there. A role has to be validated
 * before a code can be made or looked at.
 */
using static Dravon.ProfileTransferUtil;

namespace Dravon.Game.Tests;

public sealed class ProfileTransferTests : IDisposable
{
    readonly ConnectedGame game = new();
    /// <summary>
    /// Set once a test has switched transfers on at the server, so that Dispose can switch them off
    /// again. Null means that there is nothing to undo.
    /// </summary>
    MetaConsts? serversTunables;

    static ProfileTransferUtil Transfer => ProfileTransferUtil.Instance;

    static MetaConsts Tunables => MetaConstsManager.MetaConsts;

    public void Dispose()
    {
        serversTunables?.ProfTransferEnabled = false; // all tests share them
        game.Dispose();
    }

    [Fact]
    public void A_code_moves_a_profile_to_another_account_once_and_the_old_identity_is_kept()
    {
        game.Edit(player =>
        {
            player.Holds(Commodities.Gem, 321).Record.Name = new("Zoë");
            (serversTunables = player.Data.Tunables).ProfTransferEnabled = true;
        });
        var source = game.Profile.GetUID();
        SignInAs("giver");
        Assert.Equal(Result.Success, Transfer.ValidateSourceRoleParticipation());
        Assert.Equal(Result.Success, Ask(Transfer.RequestGenerateCode));
        var stale = Transfer.GetGeneratedCode();
        // The giver is still signed in here, so the code is turned down for coming from the same
        // account.
        Assert.Equal(Result.SameSocialPlatform, Preview(stale));
        // An hour outlasts the code: no time remains and the preview fails, so a second code is
        // made for the real transfer.
        new Driver(game.Loop).Skip(TimeSpan.FromHours(1));
        Assert.Equal((0, Result.InvalidCodeOrExpired), (Transfer.GetTimeRemaining(), Preview(stale)));
        Assert.Equal(Result.Success, Ask(Transfer.RequestGenerateCode));
        var code = Transfer.GetGeneratedCode();
        Assert.Equal(GetNumExpectedDigits(), code.Length);

        game.TakeAnotherIsland();
        game.Restart();
        SignInAs("taker");
        // Refused although the code is good, because the target role has not been validated since
        // the restart. The next line does that.
        Assert.Equal(Result.SessionNotEstablished, Preview(code));
        Assert.Equal(Result.Success, Transfer.ValidateTargetRoleParticipation());
        // Goes past the util straight to the profile's request. The server declines it gracefully,
        // and the code is not used up by it, since the preview below still succeeds.
        Assert.Equal(
            ServerDataManager.ServerErrorType.GracefulFail,
            game.Send(done => game.Profile.RequestTransferProfile($"SG:{code}", "giver", "G", done)));
        Assert.Equal([Result.InvalidCodeOrExpired, Result.Success], [Preview(stale), Preview(code)]);
        Assert.Equal(["Zoë", "1", "321"], Transfer.GetPreviewItems());
        Assert.Equal(Result.Success, Ask(done => Transfer.RequestTransfer(code, done, CodeSource.ServerGenerated)));

        Assert.True(game.Boot());
        // After the transfer the device boots into the giver's profile, and its former identity is
        // left as a local backup.
        Assert.Equal((source, true), (game.Profile.GetUID(), HasLocalBackup()));
        game.Restart();
        SignInAs("taker");
        Transfer.ValidateTargetRoleParticipation();
        // The code has been spent by the transfer, so even a fresh session cannot preview it
        // again.
        Assert.Equal((source, Result.InvalidCodeOrExpired), (game.Profile.GetUID(), Preview(code)));
    }

    [Fact]
    public void Only_a_signed_in_player_of_the_right_level_and_with_nothing_to_lose_takes_part()
    {
        // The order of the checks shows here: the switch comes first, and only when it is on does
        // the missing account count.
        Assert.Equal(Result.DeviceNotSupported, Transfer.EstablishSocialAccountStatus());
        Tunables.ProfTransferEnabled = true;
        Assert.Equal(Result.NoSocialAccount, Transfer.EstablishSocialAccountStatus());
        SignInAs("somebody");
        // The level limit binds the giver alone; the same player still passes as a target.
        Tunables.ProfTransferSourceRoleMinLevel = 5;
        Assert.Equal(Result.ProfileNotReady, Transfer.ValidateSourceRoleParticipation());
        Assert.Equal(Result.Success, Transfer.ValidateTargetRoleParticipation());
        Assert.Equal(Result.CodeRejected, Ask(Transfer.RequestGenerateCode)); // the server has it switched off
        // A single purchase bars the profile from being replaced, and the session opened above is
        // no longer valid.
        game.Edit(player => player.Holds("commodityIAPsBought", 1));
        Assert.Equal(
            (Result.ProfileHasIAP, false), (Transfer.ValidateTargetRoleParticipation(), Transfer.IsSessionValid()));
    }

    void SignInAs(string account)
    {
        var services = new SceneObject("Services").Add<QORVessaSocialHelper>();
        services.Platform.AccountID = account;
        services.SignIn(null, QORVessaSocialHelper.InitCallbackStage.AfterInitComplete, forceSignInPage: false);
        Assert.True(game.Loop.StepUntil(() => services.IsUserAuthenticated) && game.Boot());
        // Set after the boot, because the login brings the server's values and would undo it.
        Tunables.ProfTransferEnabled = true;
        Assert.Equal(Result.Success, Transfer.EstablishSocialAccountStatus());
    }

    Result Preview(string code) => Ask(done => Transfer.RequestPreview(code, done, CodeSource.ServerGenerated));

    Result Ask(Action<Action<Result>> request)
    {
        // Nullable, so that "no answer yet" differs from every Result, whether the callback comes
        // at once or some steps later.
        Result? result = null;
        request(answer => result = answer);
        Assert.True(game.Loop.StepUntil(() => result != null));
        return result!.Value;
    }
}
