using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>A captain's game that stands on the member's screen.</summary>
sealed class MemberStage : IDisposable
{
    /// <param name="members">The steps at which the first members stand; the screen lists only these.</param>
    public MemberStage(string[] members, bool pictures = false, int gems = 50_000, Action<PlayerProfile>? prepare = null,
        LoopOptions? options = null)
    {
        List<MetaID> ids = [];
        Game = PlayedGame.Start(pictures: pictures, options: options, prepare: player =>
        {
            PreparedPlayers.Captain(player);
            player.Give(Commodities.Gem, gems);
            player.Give("commodityMedalBlue", 10_000);
            player.Give("commodityMedalRed", 10_000);
            foreach (var step in members)
            {
                if (SquadCardDefinition.GetOwnedCard(step, player.Context) == null)
                    player.Grant([step]);

                var card = SquadCardDefinition.GetOwnedCard(step, player.Context)!;
                card.FID = step;
                ids.Add(card.IID);
            }

            prepare?.Invoke(player);
        });
        Game.WaitForFrontEnd();
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) = (ids, 0);
        Open(members.Length > 0 ? MenuModes.SquadMember : MenuModes.PickSquadCard);
    }

    public static SceneObject Root => MenuController.GetSceneRootNode("MenuScene_SquadMember")!;

    public static MetaCard Card =>
        ProfileManager.Instance.FindCard(MenuMode_SquadMember.SquadCardList[MenuMode_SquadMember.CurrSquadIdx])!;

    /// <summary>The figure that stands in the middle.</summary>
    public static EnemyBaseController Figure => Root.AllBelow<CharacterViewer>()
        .Select(viewer => viewer.EnemyInstance()).OfType<EnemyBaseController>()
        .MinBy(figure => figure.Transform.Position.Length())!;

    public PlayedGame Game { get; }

    public Driver Driver => Game.Driver;

    public static string Text(string element) => Root.Need<UITextBlock>(element).Text;

    public static bool Plays(string effect) => Root.Need(effect).ActiveInHierarchy;

    public static int Holds(string commodity) => ProfileManager.Instance.Commodity(commodity);

    /// <summary>Goes to the page of the player's first member, and looks whether that one stands there.</summary>
    public static bool ShowsMember(PlayedGame game)
    {
        (MenuMode_SquadMember.SquadCardList, MenuMode_SquadMember.CurrSquadIdx) =
            ([ProfileManager.Instance.SquadCards[0].IID], 0);
        MenuController.TransitionToMode(MenuModes.SquadMember);
        game.WaitForScreen(MenuModes.SquadMember);
        return Root.AllBelow<CharacterViewer>(inactive: false).Any(viewer => viewer.EnemyInstance() != null);
    }

    public void Open(MenuModes mode)
    {
        MenuController.TransitionToMode(mode);
        WaitForScreen(mode);
    }

    public void WaitForScreen(MenuModes mode)
    {
        Game.WaitUntil(() => MenuController.GetMode() == mode && MenuController.IsFreeForInput, $"{mode}", 20);
        Driver.Wait(0.3f);
    }

    /// <param name="way">1 for the next member.</param>
    public void Swipe(int way, float rest = 1)
    {
        Driver.Drag(new Vector2(0.5f + 0.2f * way, 0.4f), new Vector2(0.5f - 0.2f * way, 0.4f), 0.15f);
        Driver.Wait(rest);
    }

    /// <summary>Each of them in turn, with time for what it opens.</summary>
    public void Tap(params string[] buttons)
    {
        foreach (var button in buttons)
        {
            Driver.Tap(button);
            Driver.Wait(0.7f);
        }
    }

    public void TapStage() => Driver.Tap(0.5f, 0.6f);

    public void Dispose() => Game.Dispose();
}
