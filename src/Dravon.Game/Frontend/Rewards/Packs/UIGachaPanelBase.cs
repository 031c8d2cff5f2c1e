using RewardType = Dravon.ModalCardRewardDialog.RewardType;

namespace Dravon;

/// <summary>One block in a list of card packs: a header, and the body of a free pack or of one on sale.</summary>
/// <remarks>Its screen updates it in every step, cleans it up at the end, and destroys its elements.</remarks>
public abstract partial class UIGachaPanelBase
{
    /// <summary>So far the bottom strip's open tab rises over a list.</summary>
    const float TabRise = 32;

    readonly UIElement element;

    /// <param name="panel">A copy of the template, which becomes the last child of the list.</param>
    protected UIGachaPanelBase(UIPanel uiParent, SceneObject panel)
    {
        Head = new(panel.Need<UIButton>("Button: Header"));
        Free = new(panel.Need<UIElement>("Body: Free"));
        Purchase = new(panel.Need<UIElement>("Body: Purchase"));
        element = panel.Get<UIElement>()!;
        uiParent.AddChild(element);
    }

    /// <summary>The player has opened it, and its drawer is still on the way.</summary>
    protected virtual bool IsOpening => false;

    protected Header Head { get; }

    protected BodyFree Free { get; }

    protected BodyPurchase Purchase { get; }

    protected static SceneObject? Template => MenuControllerAssets.Instance.UiPrefabs.PrefabGachaPanel;

    public virtual bool GetIsUserExpanded() => false;

    /// <summary>What the player opens below the view scrolls up.</summary>
    public void UpdateIn(UIScrollViewer list)
    {
        Update();
        if (IsOpening)
            BringIntoView(list);
    }

    /// <summary>Also from behind the strip's tab.</summary>
    public void BringIntoView(UIScrollViewer list)
    {
        var below = ScreenRoom.AreaOf(element).YMax - ScreenRoom.AreaOf(list).YMax
            + UIUtility.AdjustForDefinition(TabRise);
        if (below > 0)
            list.SetTargetPosition(list.GetCurrentPosition() - new Vector3(0, below, 0), immediate: false);
    }

    public void CleanUp()
    {
        Head.CleanUp();
        Purchase.CleanUp();
    }

    protected virtual void Update()
    {
        Head.Update();
        Purchase.Update();
    }

    /// <summary>Asks the server for a pack, and reveals what it held.</summary>
    /// <param name="eventName">The key of the pack's name.</param>
    protected static void Pull(
        Action<ServerResponseDel> request, string eventName, RewardType rewardType, bool showInterstitial = false)
    {
        var profile = ProfileManager.Instance;
        profile.SnapshotCards();

        // A refusal comes without an error and without cards: the last pack must not be revealed again.
        profile.VeryRawRewards = null;
        MenuMode_Helpers.AskServer(request, () => ModalCardRewardDialog.InvokeAsync_Gacha(
            eventName, rewardType, profile.VeryRawRewards, showInterstitial, () => Audio.Post("Hud/CardPack_Appear")));
    }

    /// <summary>The one button of a free pack.</summary>
    protected sealed class BodyFree(UIElement uiBody)
    {
        readonly XUIPurchaseButton buttonPurchase = new();

        public UIButton? GetUIButton() => buttonPurchase.GetButton().GetUIButton();

        public void Show(Action onClickPurchase)
        {
            buttonPurchase.Bind(uiBody.Host.Need<UIButton>("UI Purchase Button"), _ => onClickPurchase());
            buttonPurchase.AddButtonHandlers();
            uiBody.SetShown(true);
        }

        public void EnableButton(bool enable, string text)
        {
            buttonPurchase.PopulateForText(text);
            buttonPurchase.EnableButton(enable, autoColourText: false);
        }
    }
}
