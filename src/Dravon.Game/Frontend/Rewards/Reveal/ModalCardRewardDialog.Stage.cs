namespace Dravon;

// The chest and the backs of the cards. They stand beside the dialog's root, before a camera of their own.
public sealed partial class ModalCardRewardDialog
{
    /// <summary>
    /// The rarer the card, the slower the stage's time. The slowest must still turn within <see cref="RisingSeconds"/>,
    /// or quick taps would send it back into the chest.
    /// </summary>
    static readonly (CardRarity Rarity, string Back, float Pace)[] CardBacks =
    [
        (CardRarity.Common, "PF_Card_Back Common", 1.35f), (CardRarity.Rare, "PF_Card_BackRare", 1.05f),
        (CardRarity.Epic, "PF_Card_BackEpic", 0.85f), (CardRarity.Legendary, "PF_Card_Back Legendary", 0.7f),
        (CardRarity.SuperLegendary, "PF_Card_Back Super Legendary", 0.65f),
    ];

    /// <summary>Of the menu's tune, below the fanfares.</summary>
    const float HushedVolume = 0.3f;

    TimelineController? mainTimelineController;

    /// <summary>Those that draw models on the stage's layer, and rest while it shows.</summary>
    Camera[] pausedCameras = [];

    SceneObject Surroundings => Transform.Parent!.Host;

    void OpenStage(ChestType chest)
    {
        mainTimelineController =
            Surroundings.Need("CardRevealCrate").Need<TimelineController>("PF_HUD_CardRevealCrate");
        mainTimelineController.EventCallback = MainTimelineEventCallback;
        var shown = chest == ChestType.SuperLegendary ? ChestType.Legendary : chest;
        for (var look = ChestType.Standard; look <= ChestType.Legendary; look++)
            mainTimelineController.Host.Need($"HUD_RewardsChest_{look}").Active = look == shown;

        TransitionManager.StartTransitionIn(TransitionManager.Type.Dissolve); // or signs would hang where the sea was
        pausedCameras = [.. Camera.All.Where(camera => camera.ActiveAndEnabled && camera.CullingMask < 0)];
        foreach (var camera in pausedCameras)
            camera.Enabled = false;

        Enable3DCameras(true);
        FadeMusic(1, HushedVolume);
    }

    void PlayStage(string range, CardRarity rarity)
    {
        if (mainTimelineController == null)
            return;

        foreach (var back in CardBacks)
        {
            mainTimelineController.Host.Need(back.Back).Active = back.Rarity == rarity;
            if (back.Rarity != rarity)
                continue;

            mainTimelineController.GetTimeModifierComponent().TimeScale = back.Pace;
            Audio.Post($"Music/Sting_Card_{rarity}");
        }

        mainTimelineController.Host.Active = true;
        mainTimelineController.PlayRange(range, TimelineRange.EndAction.Pause);
    }

    void CloseStage()
    {
        Audio.Post("Hud/Card_Reward_Crate", action: AudioAction.Stop);
        Audio.Post("Music/Crate", action: AudioAction.Stop);
        Enable3DCameras(false);
        foreach (var camera in pausedCameras)
            camera.Alive?.Enabled = true;

        mainTimelineController.Alive?.Host.Active = false;
        FadeMusic(HushedVolume, 1);
        Press.Renew(null); // who clicks on through the cards has not seen yet what lay under the stage
    }

    void FadeMusic(float from, float to) => Tween.Value(
        Host, from, to, 0.4f, volume => Audio.Post("Music/Menu", action: AudioAction.Volume, value: volume));

    void Enable3DCameras(bool state)
    {
        foreach (var camera in Surroundings.AllBelow<Camera>())
            camera.Host.Active = camera.Enabled = state;
    }
}
