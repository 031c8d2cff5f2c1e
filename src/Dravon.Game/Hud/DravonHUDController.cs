/*
 * Switches what a mission's HUD shows by handing each HUDMode to a logic controller, which is
 * stepped from this singleton's own step and late step. Modes are registered under their enum
 * values before None is set, and SetMode and GetMode cast to and from those same integers. The
 * static element helpers bypass the modes: they look names up in HUDManager at each call, so they
 * hold no references that could go stale.
 */
using System.Diagnostics.CodeAnalysis;

namespace Dravon;

/// <summary>The modes of a mission's HUD: it shows from the start of the fight.</summary>
public sealed class DravonHUDController : MonoSingletonAuto<DravonHUDController>
{
    public enum HUDMode { None, Editor, Game }

    readonly LogicControllerBase logicController = new();

    protected override void OnCreate()
    {
        logicController.RegisterLogicMode((int)HUDMode.None, new HUDMode_None());
        logicController.RegisterLogicMode((int)HUDMode.Editor, new LogicMode());
        logicController.RegisterLogicMode((int)HUDMode.Game, new HUDMode_Game());
        logicController.SetLogicMode((int)HUDMode.None);
    }

    protected override void OnStep() => logicController.UpdateController();

    protected override void OnLateStep() => logicController.LateUpdateController();

    /// <returns>False if that is the mode already.</returns>
    public static bool SetMode(HUDMode mode) => ValidInstance && Instance.logicController.SetLogicMode((int)mode);

    /// <summary>
    /// Without an instance this reads None, while SetMode returns false and changes nothing.
    /// </summary>
    public static HUDMode GetMode() => ValidInstance ? (HUDMode)Instance.logicController.CurrentMode : HUDMode.None;

    public static bool GetTapometerElement([NotNullWhen(true)] out HUD_ElementBase? element) =>
        (element = HUDManager.GetHUDElement("HUD_Tapometer")) != null;

    public static bool GetFireEffectElement([NotNullWhen(true)] out HUD_ElementBase? element) =>
        (element = HUDManager.GetHUDElement("HUD_EnemyTarget_Swipe")) != null;

    public static bool GetReloadBarElement(
        [NotNullWhen(true)] out HUD_ElementBase? element, [NotNullWhen(true)] out HUD_3DProgressBarBase? bar)
    {
        // Either out value may be set even when the result is false, since both must exist for
        // true.
        element = HUDManager.GetHUDElement("HUD_ReloadTimer");
        bar = element.Alive?.Get<HUD_3DProgressBarBase>();
        return element != null && bar != null;
    }

    public static void UpdateReloadBar(bool show, float value)
    {
        if (!GetReloadBarElement(out var element, out var bar))
            return;

        HUDManager.Show(element.Name, show);
        // A hidden bar keeps its last value, as the value is only written when showing.
        if (show)
            bar.NormalisedValue = value;
    }

    sealed class HUDMode_None : LogicMode
    {
        public override void Begin(int previousMode)
        {
            // Names run from 0 to SlotCount - 1; hiding a name that is not registered does
            // nothing.
            for (var i = 0; i < HUD_UI2D.SlotCount; i++)
                HUDManager.Hide($"HUD_SpecialMoveButton{i}");
            HUDManager.Hide("HUD_BuildingHealth");
        }
    }

    sealed class HUDMode_Game : LogicMode
    {
        public override void Begin(int previousMode)
        {
            if (!DravonInputController.ValidInstance)
                return;

            HUDManager.Show(HUD_UI2D.ElementName, bShow: true);
            HUD_UI2D.Registered.Alive?.ShowEnemyKillsHUD(null);
        }
    }
}
