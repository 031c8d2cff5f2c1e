/*
 * Plays the login of a device whose profile is unsecured while the signed-in social account
 * already has another one, and checks which of the two is remembered. The test class is its own
 * dialog handler: the boot calls it with a dialog, and it notes the id and clicks the next button
 * from a prepared queue. The first profile has to be secured by sign-in and boot before the second
 * island is taken, and the answers must be queued before the last boot asks for them.
 */
namespace Dravon.Game.Tests;

public sealed class AccountLoginTests : IDisposable, ProfileManager.ILoginDialogHandler
{
    readonly ConnectedGame game = new();
    readonly List<string> asked = [];
    /// <summary>
    /// Button indexes in the order of the dialogs. One dialog more than planned makes Dequeue
    /// throw.
    /// </summary>
    readonly Queue<int> answers = [];

    public void Dispose() => game.Dispose();

    [Theory]
    [InlineData(new[] { 0, 0 }, "Ask AskAgain", true)]
    [InlineData(new[] { 0, 1, 0 }, "Ask AskAgain Advise", false)]
    [InlineData(new[] { 1, 0 }, "Ask Advise", false)]
    public void An_unsecured_profile_is_replaced_by_the_accounts_only_after_two_yeses(
        int[] clicks, string dialogs, bool replaced)
    {
        SignIn();
        Assert.True(game.Boot());
        Assert.True(game.Profile.IsProfileSecuredAgainstCurrentSocialAccount());
        var secured = game.Profile.GetUID();
        game.TakeAnotherIsland();
        var unsecured = game.Profile.GetUID();
        Array.ForEach(clicks, answers.Enqueue);
        game.Profile.SetDialogHandler(this);

        Assert.True(game.Boot());

        game.Transport.LoadUID(out var remembered, out _);
        // For the clicks 0, 1, 0 the second question is declined, so a third dialog follows and
        // the unsecured profile stays.
        Assert.Equal(dialogs, string.Join(' ', asked).Replace("ProfileError5", ""));
        Assert.Equal(replaced ? secured : unsecured, remembered);
        Assert.Equal(replaced, game.Profile.IsProfileSecured());
    }

    void ProfileManager.ILoginDialogHandler.PresentMessageBox1(
        string dialogId, string title, string body, string button1,
        ProfileManager.LoginHandler.DialogButtonClicked clicked)
    {
        Assert.DoesNotContain("SRVERR", title + body + button1);
        asked.Add(dialogId);
        clicked(dialogId, answers.Dequeue());
    }

    /// <summary>
    /// Joins both captions and goes the way of the one-button box, so that the text check and the
    /// queue serve both.
    /// </summary>
    void ProfileManager.ILoginDialogHandler.PresentMessageBox2(
        string dialogId, string title, string body, string button1, string button2,
        ProfileManager.LoginHandler.DialogButtonClicked clicked) =>
        ((ProfileManager.ILoginDialogHandler)this).PresentMessageBox1(
            dialogId, title, body, button1 + button2, clicked);

    void SignIn()
    {
        // The answer comes by callback while the loop runs, so the flag is polled.
        var signedIn = false;
        new SceneObject("Social").Add<QORVessaSocialHelper>().SignIn(
            (isAuthenticated, _, _) => signedIn = isAuthenticated,
            QORVessaSocialHelper.InitCallbackStage.AfterUserAuthenticate,
            forceSignInPage: false);
        Assert.True(game.Loop.StepUntil(() => signedIn));
        game.Loop.Step(60);
    }
}
