namespace Dravon;

/// <summary>A dialog that sets two futures of one squad member against each other.</summary>
public abstract class ModalTwoPathsDialog : ModalDialogBase
{
    protected XUIMiniSquadInfoCard UiPrestigeCard { get; } = new();

    protected XUIMiniSquadInfoCard UiPromoteCard { get; } = new();

    protected MetaCard BaseCard { get; private set; } = new();

    protected SquadCardDefinition BaseCardDef { get; private set; } = null!;

    public void SetPromoteItem(MetaCard card) => (BaseCard, BaseCardDef) = (card, ModalBaseEvoDialog.StepOf(card));

    protected abstract void Populate();

    protected override void BindElements()
    {
        BindCloseButton("Button:Cancel");
        UiPrestigeCard.Bind(Host.Need("InfoCard:Prestige"));
        UiPromoteCard.Bind(Host.Need("InfoCard:Promote"));
    }

    protected XUIPurchaseButton BindPurchase(string name, Action onClick)
    {
        var button = new XUIPurchaseButton();
        button.Bind(Host.Need<UIButton>(name), _ => onClick());
        Buttons.Add(button.GetButton());
        return button;
    }

    protected void Open()
    {
        Host.Active = true;
        Populate();
        ShowDialog(true);
    }

    protected void SetText(string element, string text) => Host.Need<UITextBlock>(element).Text = text;

    /// <summary>Sends a request that changes the member's step. A refusal is no error: only the card tells.</summary>
    protected void Order(Action<MetaID, ServerResponseDel> request, Action onGranted) =>
        MenuMode_Helpers.AskServer(done => request(BaseCard.IID, done), () =>
        {
            if (ProfileManager.Instance.FindCard(BaseCard.IID)?.FID != BaseCardDef.FriendlyID)
                onGranted();
        });

    protected override void OnShutDown()
    {
        UiPrestigeCard.CleanUp();
        UiPromoteCard.CleanUp();
    }
}
