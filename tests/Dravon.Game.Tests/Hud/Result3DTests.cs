/*
 * Brings a level to its end, swaps the usual result for another screen and checks that screen's
 * timing and counters. Both tests go through ShowInstead, which waits for the usual result and so
 * needs a mission that has ended or is about to. The waits after it add up from the moment the new
 * screen is shown.
 */
using Dravon.Server;

namespace Dravon.Game.Tests;

/// <summary>The two results that a level can show in place of the usual one.</summary>
public sealed class Result3DTests
{
    static T ShowInstead<T>(PlayedGame game, string name) where T : HUD_ElementBase
    {
        game.WaitUntil(() => HUDManager.IsShowing("HUD_MissionComplete_V2"), "the result");
        HUDManager.Hide("HUD_MissionComplete_V2");
        // The name has to fit both the prefab's file and the HUD element, since Show and
        // GetHUDElement look it up again. The element is created hidden, and the Show that follows
        // brings it up.
        HUDManager.Instance!.CreateHUDElementFromPrefab(Packaged.Load<SceneObject>($"Hud/{name}.prefab")!, bShow: false);
        HUDManager.Show(name, bShow: true);
        return HUDManager.GetHUDElement<T>(name)!;
    }

    [Fact]
    public void Rows_count_up_what_was_paid_and_a_click_ends_the_count()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone, pictures: true);
        game.StartMission("isle01");
        while (!game.WinFight().GetBuildingCardDefinition()!.IsHeadquarters)
            game.Run("wait 1");
        var screen = ShowInstead<HUD_3DMissionComplete>(game, "Result3D");
        var paid = ProfileManager.Instance.RawRewards!.Raw!["commodityGold"];
        var gold = screen.Host.Need<UITextBlock>("TextBlock:ItemAmount");

        game.Run("wait 0.3");
        Assert.NotEqual(0, screen.UiRoot.Offset.Y);
        game.Run("wait 1.75");
        // About two seconds after the screen was shown (0.3 + 1.75) the count is near its middle;
        // the range leaves room for a few frames more or less.
        Assert.InRange(int.Parse(gold.Text), paid * 0.4, paid * 0.6);
        Assert.False(screen.UiButtonAdvance.GetIsVisibleInHierarchy());

        game.Run("press 0.5 0.95\nrelease\nwait 0.1");
        Assert.Equal($"{paid}", gold.Text);
        Assert.Equal(("100%", "RangeStars6"), (screen.UiTextBlockDamageAmount.Text, screen.StarsTimelineController!.ActiveRange?.Identifier));
        game.Run("wait 4\nscreenshot hud-result-3d.png\ntap \"Button:Advance\"\nwait 0.1");
        Assert.True(screen.SequenceComplete);

        // Against a captain the day's stars follow.
        var mission = MissionManager.PreviousMissionInstance!;
        (mission.PlayerPvPStars, mission.PlayerPvpStarsDT) = (1, ProfileManager.Instance.GetServerTime());
        mission.IsPVPMission = true;
        // Forces the same screen through a second run, now with one star dated at the server's
        // present time: of the two filled images only the first may show.
        HUDManager.Show("Result3D", bShow: true, bForceShow: true);
        game.Run("wait 12");
        Assert.Equal([true, false], screen.ImageDStarsFilled.Select(star => star.GetIsVisibleInHierarchy()));
        Assert.DoesNotContain(screen.ImageDStars, star => star.GetIsVisibleInHierarchy());
    }

    [Fact]
    public void A_failure_offers_its_button_after_two_seconds()
    {
        using var game = PlayedGame.Start(PreparedPlayers.LessonsDone);
        game.StartMission("isle01");
        // The reason is handed in directly, so no fight has to be lost first.
        LevelController.EndLevel(LevelController.LevelExitReason.MissionFail_squadDead);
        var screen = ShowInstead<HUD_3DMissionFailed>(game, "Failed3D");

        game.Run("wait 1.9");
        Assert.False(screen.UiButtonAdvance.GetIsVisibleInHierarchy());
        game.Run("tap \"Button:Leave\"\nwait 0.1");
        Assert.True(screen.SequenceComplete);
    }
}
