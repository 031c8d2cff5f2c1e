namespace Dravon;

public partial class MenuMode_SquadMember
{
    /// <summary>
    /// Stands in the place of the info strip and shows the buff that the top rank has brought. The player keeps it, or
    /// pays to draw another.
    /// </summary>
    sealed class GeneralBuffPanel(SceneObject scene)
    {
        const string UndecidedKeyPrefix = "UI_SquadMember_UnseenBuff_";

        readonly XUIPurchaseButton buttonAddBuff = new(), buttonChangeBuff = new();
        readonly UIElement uiGridGeneralBuffs = scene.Need<UIElement>("Grid: GeneralBuffs");
        readonly UIElement uiGridBottomStrip = scene.Need<UIElement>("Grid: Bottom Strip");
        readonly UITextBlock uiTextBlockBuff = scene.Need<UITextBlock>("TextBlock:BuffName");
        readonly UITextBlock uiTextBlockStarLevel = scene.Need<UITextBlock>("TextBlock: BigStarGeneral");

        string offeredKey = "";

        public bool IsShowing => uiGridGeneralBuffs.Visibility == UIElement.VisibilityType.Visible;

        /// <summary>The player has left before they had kept the buff, or had even seen it.</summary>
        public static bool IsUndecided(MetaCard card) =>
            card.BuffCount > 0 && !card.UnderConstruction() && PlayerPrefsHelper.ReadBool(UndecidedKey(card));

        public static void MarkUndecided(MetaCard card) => Mark(UndecidedKey(card), undecided: true);

        public void Bind(Action onAdd, Action onChange)
        {
            buttonAddBuff.Bind(uiGridGeneralBuffs.Host.Need<UIButton>("UI Purchase Button: Accept"), _ =>
            {
                Mark(offeredKey, undecided: false);
                onAdd();
            });
            buttonChangeBuff.Bind(uiGridGeneralBuffs.Host.Need<UIButton>("UI Purchase Button: Change"), _ => onChange());
        }

        public void Hide() => Show(false);

        public void OfferNewestBuff(MetaCard card)
        {
            Show(true);
            offeredKey = UndecidedKey(card);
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

        static string UndecidedKey(MetaCard card) => UndecidedKeyPrefix + card.IID;

        /// <summary>Even a crash must not keep the player from choosing, nor ask again.</summary>
        static void Mark(string key, bool undecided)
        {
            PlayerPrefsHelper.WriteBool(key, undecided);
            Prefs.Save();
        }

        void Show(bool shown)
        {
            uiGridGeneralBuffs.SetDrawn(shown);
            uiGridBottomStrip.SetDrawn(!shown);
        }
    }
}
