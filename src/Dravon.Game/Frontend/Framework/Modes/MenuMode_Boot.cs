using static Dravon.MenuController;

namespace Dravon;

/// <summary>Loads what the first screen needs while the level is still behind the loading screen.</summary>
public sealed class MenuMode_Boot : MenuMode
{
    internal const string SceneryGroup = "FrontEndScenes";

    const string MainGroup = "Main";

    bool levelLoadFinalised;

    public override void Begin(MenuController menu, int previousMode)
    {
        Quality.LodBias = 1;
        menu.StartCoroutine(Load(menu));
    }

    Steps Load(MenuController menu)
    {
        yield return Wait.EndOfFrame;
        EventManager.AddListener("OnLevelLoadFinalised", OnLevelLoadFinalised);
        try
        {
            EventManager.BroadcastEvent("OnLevelLoadBegin");
            yield return Wait.EndOfFrame;

            CardMaterialManager.Instance.Reset();
            var cartel = new ServerWait();
            yield return menu.StartCoroutine(CartelHelpers.RequestCartelData_Async(cartel.Done));
            CartelDataManager.Instance.CacheCartelDataAsPlayers();

            yield return Wait.For(LoadScenery());
            yield return Wait.For(menu.LoadScenesAndModes(MainGroup));

            // Here it costs the player nothing; at the first back key it would be a stutter, and need the server.
            if (!cartel.Failed)
                yield return Wait.For(menu.LoadScenesAndModes(ModalQuitDialog.SceneGroupID));

            yield return cartel;
            if (!cartel.Failed)
                yield return Wait.For(SetUpOverlays(menu));

            // Also after a failure: the level loader waits for it.
            EventManager.BroadcastEvent("OnSceneReady", menu);
            while (!levelLoadFinalised)
                yield return Wait.EndOfFrame;

            if (cartel.Failed)
            {
                GameFlowController.ShowDefaultCamera(false);
                ServerErrorHandler.ProcessServerError();
            }
            else if (GetMode() != MenuModes.Exit)
            {
                PVPManager.Instance.EnablePVPHeartbeat(true);
            }
        }
        finally
        {
            EventManager.RemoveListener("OnLevelLoadFinalised", OnLevelLoadFinalised);
        }
    }

    static Steps LoadScenery()
    {
        var scenery = LevelData.Instance.Alive?.GetSceneGroup(SceneryGroup);
        if (scenery == null || scenery.Loaded)
        {
            yield return Wait.EndOfFrame;
            yield break;
        }

        scenery.LoadAsync();
        while (!scenery.Loaded)
            yield return Wait.EndOfFrame;

        yield return Core.WaitForEndOfFrames(5);
    }

    static Steps SetUpOverlays(MenuController menu)
    {
        yield return Core.WaitForEndOfFrames(2);
        menu.AwakeScenePrefabLinks();
        BindCommonUIElements();
        HideCommonUIElements();
        MenuControllerScenes.Instance.AttachedSceneGroup(MainGroup).Alive?.ActivateRootNodes(true, true);
        SetMode(MenuModes.NoMode);
        MainUICamera.Alive?.Host.Active = true;
        UIBluescreenCamera.Alive?.Host.Active = true;
        UIBluescreenCamera.Alive?.Enabled = true;
        ModalQuitDialog.FetchDialog().Alive?.WarmUp();

        yield return Core.WaitForEndOfFrames(2);
        HUDManager.Instance.Alive?.CreateHUDGroup("FrontEnd");
    }

    void OnLevelLoadFinalised(object? source, EventArgs? args) => levelLoadFinalised = true;
}
