namespace Dravon;

/// <summary>Leaves the front end, for a mission or a restart. There is no way back from here.</summary>
public sealed class MenuMode_Exit : MenuMode
{
    /// <summary>On a restart the server may be gone, and with it the replies that routines wait for.</summary>
    const float MostSecondsBeforeRestart = 3;

    static readonly string[] MenuSounds =
    [
        "Music/Menu", "Music/Menu_FadeIn", "Music/Mission_GetReady", "Music/Mission_Complete", "Music/Mission_Fail",
        "Amb/Island", "Amb/Rain",
    ];

    Routine? exit;

    public override void Begin(MenuController menu, int previousMode)
    {
        menu.DisableGenericTransition();
        ModalBottomStripDialog.Disable();
        exit ??= menu.StartCoroutine(ExitLevel(menu));
    }

    public override bool IsChangeAllowed(MenuController menu, int nextMode) => false;

    public override bool Change(MenuController menu, int nextMode) => nextMode == ModeID;

    static void CloseDialogs()
    {
        ModalDialogBase.CloseAllForExit();
        UISimpleDialogBase.OnExitUI();
    }

    Steps ExitLevel(MenuController menu)
    {
        menu.ModeController.SwitchHold.Take();
        yield return Wait.Frame; // only now is this routine counted, and known by its handle

        foreach (var sound in MenuSounds)
            Audio.Post(sound, action: AudioAction.Stop);

        if (!GameFlowController.ForceRestart)
            Audio.Post("Music/AttackOpponent");

        PVPManager.Instance.EnablePVPHeartbeat(false);
        yield return Wait.For(WaitForOtherRoutines(menu));
        UIHelper.DismissServerWaitDialog();

        // Unless a screen has done so when it was left.
        TransitionManager.StartTransitionOutAndHold(TransitionManager.Type.Dissolve);
        while (!TransitionManager.TransitionComplete())
            yield return Wait.Frame;

        CloseDialogs(); // a late reply may have opened one
        menu.ModeController.SwitchHold.GiveBack();
        SceneManager.FlushPartitions();
        menu.Shutdown();
        UIAssetManager.Instance.Alive?.SkinFactoryCache().Release();
        var dumpUI = DeviceSettings.UseNonResidentUI || menu.IsRestarting;
        yield return Wait.For(MenuController.UnloadScenes(destroy: dumpUI));

        menu.ReleaseResources();
        SceneManager.ObjectPools?.ReleaseAllPools();
        CardMaterialManager.Instance.UnloadAllAssets();
        GameAssetManager.Instance.ReleaseAllMapEditorAssets();
        while (ServerErrorHandler.ConnectivityErrorOpen)
            yield return Wait.Frame;

        EventManager.BroadcastEvent("OnFrontEndExit", menu);
        MenuController.Activate(false);
        GameFlowController.ShowDefaultCamera(true);
        yield return Wait.Frame;
    }

    /// <summary>Some wait for a dialog, which the player can no longer close; some open one as they go on.</summary>
    Steps WaitForOtherRoutines(MenuController menu)
    {
        CloseDialogs();
        var waited = 0f;
        while (menu.ResourceBusyCount() > 1)
        {
            yield return Wait.Frame;
            CloseDialogs();
            if (menu.IsRestarting && (waited += Clock.UnscaledDelta) > MostSecondsBeforeRestart)
                menu.GetCoroutineManager().StopAllBut(exit!);
        }
    }
}
