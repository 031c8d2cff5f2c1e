namespace Dravon.Game.Tests;

/// <summary>Leaves a picture of each of the frame's dialogs in artifacts/pictures.</summary>
public sealed class DialogPictureTests
{
    [Theory]
    [InlineData(540, 960)]
    [InlineData(1080, 1920)]
    [InlineData(1920, 1080)]
    public void The_dialogs_are_drawn_without_a_complaint(int width, int height)
    {
        var options = PlayedGame.Sized(width, height);
        using var game = new PlayedGame(pictures: true, options: options);
        game.WaitForFrontEnd();
        game.Loop.Step(60);

        game.Driver.Back();
        game.Driver.WaitFor("Button: Quit");
        Picture("quit");

        var box = ModalGenericDialog.FetchDialog()!;
        box.InvokeDialog(
            "Not enough gold", "You need 1,200 more gold. Buy the rest for 14 gems?", "Buy", "Not now", null);
        box.InvokeDialog("Raid is over", "The time for this attack has run out.", "OK");
        Picture("message-two");
        Picture("message-one");

        var clicked = UIManager.AspectCorrecUIReferenceSize.Width * 0.4f;
        var menu = ModalPopupMenuDialog.FetchDialog()!;
        menu.InvokeDialog(
            new(clicked, 10_000), "Captain Mirabel", [("Visit", null), ("Promote", null), ("Send a message", null)],
            "Joined 3d ago");
        game.Loop.Step(2);
        var place = menu.Host.Need<UIElement>("Grid: Root").FinalRect;
        Assert.InRange(clicked, place.X, place.XMax);
        Picture("popup");

        ModalToolTipDialog.ShowTip(
            new Vector2(0.3f, 0.1f), "Gold pays for buildings and upgrades.\nYour vaults hold 60,000.");
        Picture("tooltip");

        ModalNewLockedAreaDialog.Show(
            "ButtonIcon_Squad", "Squad", "Unlocks at captain level 3",
            "Train your crew, promote them and choose who sails.", null);
        Picture("locked");

        UIHelper.ShowServerWaitDialog(0);
        Picture("wait");
        Assert.Empty(game.Problems);

        void Picture(string name)
        {
            game.Loop.Step(40);
            game.Driver.Screenshot($"dialog-{name}-{width}.png");
            game.Driver.Back();

            game.Loop.Step(40);
        }
    }
}
