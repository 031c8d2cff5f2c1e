/*
 * Loads the dialog's scene group and its gem model, then shows how many raids are won and how many
 * are needed. InvokeAsync starts the steps, which show a wait dialog while the model loads and
 * fill in the texts just before opening. The model is released on shutdown.
 */
namespace Dravon;

/// <summary>Explains the free gems quest while it is not done. Any tap closes it.</summary>
public sealed class ModalFreeGemsDialog : ModalDialogBase
{
    readonly ShopModels models = new(Layers.User_Shop3D);

    public static ModalFreeGemsDialog? FetchDialog() => Fetch<ModalFreeGemsDialog>("UIRoot:FreeGemsDialog");

    public static void ForceDismissDialog() => FetchDialog().Alive?.ShowDialog(false);

    public static void InvokeAsync() => MenuController.Instance.StartCoroutine(InvokeAsyncI());

    protected override void OnAndroidBackButton() => ShowDialog(false);

    protected override void OnShutDown()
    {
        models.Release();
    }

    static Steps InvokeAsyncI()
    {
        yield return Wait.For(MenuController.Instance.EnsureGroupLoaded("MissionDialogs"));
        // Models that are loaded or loading mean that an earlier call is still at work or the
        // dialog is open, so a second tap ends here.
        if (FetchDialog().Alive is not { models.IsLoadedOrLoading: false } dialog)
            yield break;

        UIHelper.ShowServerWaitDialog(1 / 15f);
        yield return Wait.For(dialog.models.Load(dialog.Host, ("Model0", "PF_HUD_FrontendGemSack")));
        UIHelper.DismissServerWaitDialog();
        dialog.InvokeDialog();
    }

    void InvokeDialog()
    {
        var (won, required) = (UIFreeGemsInfo.BattlesWon, MetaConstsManager.MetaConsts.FreeGemsMissionWinsRequired);
        // The test keeps a requirement of 0 from being divided by. One win out of three fills a
        // third.
        Host.Need<UIImage>("Image: Progress").FillAmount = required < 1 ? 0 : (float)won / required;
        Host.Need<UITextBlock>("TextBlock: Progress").Text = UIFreeGemsInfo.Progress;
        Host.Need<UITextBlock>("TextBlock: Header").Text = TextManager.Msg(
            "FREEGEMS_Dialog_Header", ("<VALUE>", MenuMode_Helpers.FormatNumber(UIFreeGemsInfo.GetRewardGems())));
        Host.Need<UITextBlock>("TextBlock: Info").Text =
            TextManager.Msg("FREEGEMS_Dialog_Info", ("<VALUE>", MenuMode_Helpers.FormatNumber(required)));

        ShowDialog(true);
    }
}
