namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>
    /// Stands in the place of the info strip and shows the buff that the top rank has brought. The player keeps it, or
    /// pays to draw another.
    /// </summary>
    sealed class GeneralBuffPanel(SceneObject scene)
    {
        readonly XUIPurchaseButton buttonAddBuff = new(), buttonChangeBuff = new();
        readonly UIElement uiGridGeneralBuffs = scene.Need<UIElement>("Grid: GeneralBuffs");
        readonly UIElement uiGridBottomStrip = scene.Need<UIElement>("Grid: Bottom Strip");
        readonly UITextBlock uiTextBlockBuff = scene.Need<UITextBlock>("TextBlock:BuffName");
        readonly UITextBlock uiTextBlockStarLevel = scene.Need<UITextBlock>("TextBlock: BigStarGeneral");

        public bool IsShowing => uiGridGeneralBuffs.Visibility == UIElement.VisibilityType.Visible;

        public void Bind(Action onAdd, Action onChange)
        {
            buttonAddBuff.Bind(uiGridGeneralBuffs.Host.Need<UIButton>("UI Purchase Button: Accept"), _ => onAdd());
            buttonChangeBuff.Bind(uiGridGeneralBuffs.Host.Need<UIButton>("UI Purchase Button: Change"), _ => onChange());
        }

        public void Hide() => Show(false);

        public void OfferNewestBuff(MetaCard card)
        {
            Show(true);
            buttonAddBuff.PopulateForText(TextManager.Msg("SQUADEVO_AcceptBuff"));
            buttonChangeBuff.PopulateForCommodity(
                MetaConstsManager.MetaConsts.SquadGeneralSpinBuffCost.FirstOrDefault(CommodityAmount.Free),
                TextManager.Msg("SQUADEVO_ChangeBuff"));
            buttonAddBuff.AddButtonHandlers();
            buttonChangeBuff.AddButtonHandlers();
            uiTextBlockBuff.Text = BuffText(card, card.BuffCount - 1);
            uiTextBlockStarLevel.Text = $"{card.BuffCount}";
        }

        /// <summary>It takes the place of the one that was on show.</summary>
        public void OfferDrawnBuff(MetaCard card)
        {
            OfferNewestBuff(card);
            Audio.Post("Hud/Skill_RankUp");
            uiTextBlockBuff.PopUp(from: 0.5f);
        }

        void Show(bool shown)
        {
            uiGridGeneralBuffs.SetDrawn(shown);
            uiGridBottomStrip.SetDrawn(!shown);
        }
    }
}
