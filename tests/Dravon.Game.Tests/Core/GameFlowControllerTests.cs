using static Dravon.GameFlowController.InactivityTimeOutResult;

namespace Dravon.Tests;

public class GameFlowControllerTests : CoreTest
{
    [Fact]
    public void The_first_scene_brings_up_the_services_and_the_flags_work_only_with_it()
    {
        GameFlowController.ForceRestart = true;
        Assert.False(GameFlowController.ForceRestart || IslandManager.ValidInstance);

        Scene.Load("FirstScene");
        Loop.Step();
        GameFlowController.ForceRestart = true;
        GameFlowController.ShowDefaultCamera(false);

        Assert.True(GameFlowController.ForceRestart && IslandManager.ValidInstance);
        Assert.True(SceneObject.Named("Default Camera") == null);
    }

    [Fact]
    public void Idleness_counts_only_beyond_the_limit_and_not_while_the_menu_is_busy()
    {
        PlaceIdleController();
        Loop.Step(seconds: 60);
        Assert.Equal(NoRestart, GameFlowController.TestInactivityTimeOut(60));

        Loop.Step();
        Assert.Equal(NotifyRestart, GameFlowController.TestInactivityTimeOut(60));
        Assert.Equal(NoRestart, GameFlowController.TestInactivityTimeOut(0));

        var menu = Child(new SceneObject("Front end"), "Menu");
        menu.Active = false; // so that it opens no screen
        menu.Add<MenuController>();
        MenuController.Instance.StartCoroutine(Frames(1));
        Assert.Equal(NoRestart, GameFlowController.TestInactivityTimeOut(60));
    }

    [Fact]
    public void Coming_back_after_the_limit_restarts_silently_until_the_next_boot()
    {
        MetaConstsManager.Load("""{ "inactivityTimeOutSeconds": 60 }""");
        PlaceIdleController();
        Loop.Pause(true);
        Loop.Step(seconds: 61);
        Loop.Pause(false);
        GameFlowController.ResetInactivityTimeOut();
        Assert.Equal(SilentRestart, GameFlowController.TestInactivityTimeOut(60));

        GameFlowController.InitInactivityTimeOut();
        Assert.Equal(NoRestart, GameFlowController.TestInactivityTimeOut(60));
    }

    [Fact]
    public void Settings_are_stored_under_the_profiles_id_and_only_1_is_true()
    {
        PlayerPrefsHelper.WriteInt("Seen", 2);

        Assert.Equal(2, Prefs.GetInt($"{ProfileManager.Instance.GetUID()}_Seen"));
        Assert.False(PlayerPrefsHelper.ReadBool("Seen", fallback: true));
        Assert.Null(PlayerPrefsHelper.ReadString("Absent", null));
    }

    // Switched off, so that it starts no boot.
    static void PlaceIdleController()
    {
        new SceneObject("Flow").Add<GameFlowController>().Enabled = false;
        GameFlowController.InitInactivityTimeOut();
    }
}
