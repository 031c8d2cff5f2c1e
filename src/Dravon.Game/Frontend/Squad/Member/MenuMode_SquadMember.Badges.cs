namespace Dravon;

// The signs of rarity and rank: beside the header, and in the promotion's effect.
public partial class MenuMode_SquadMember
{
    /// <summary>A plate in the colours of a member's rarity, with its name and letter.</summary>
    sealed class RarityBadge(SceneObject goBase)
    {
        public void Show(CardRarity rarity)
        {
            if (ColoursOf(rarity) is not var (main, highlight))
            {
                Hide();
                return;
            }

            goBase.Need<UIBorder>("Border: Main").Colour = main;
            goBase.Need<UIBorder>("Border: Fill Background").Colour = main;
            goBase.Need<UIBorder>("Border: Fill Gradient").Colour = highlight;
            goBase.Need<UIBorder>("Border: Rarity").AtlasSprite = $"MSCard_{rarity}_Main";
            goBase.Need<UITextBlock>("TextBlock: Rarity").Text = TextManager.Msg($"SQUAD_RarityBadge_{rarity}_Name");
            goBase.Need<UITextBlock>("TextBlock: Rarity Letter").Text =
                TextManager.Msg($"SQUAD_RarityBadge_{rarity}_Letter");
            goBase.Active = true;
        }

        public void Hide() => goBase.Active = false;

        static (Colour Main, Colour Highlight)? ColoursOf(CardRarity rarity) => rarity switch
        {
            CardRarity.Common => (Colour.FromBytes(44, 44, 44), Colour.FromBytes(138, 138, 138)),
            CardRarity.Rare => (Colour.FromBytes(153, 153, 153), Colour.White),
            CardRarity.Epic => (Colour.FromBytes(157, 133, 72), Colour.FromBytes(252, 244, 192)),
            CardRarity.Legendary => (Colour.FromBytes(0, 65, 99), Colour.FromBytes(158, 207, 227)),
            CardRarity.SuperLegendary => (Colour.FromBytes(53, 9, 83), Colour.FromBytes(216, 60, 255)),
            _ => null,
        };
    }

    /// <summary>A member's rank as a number; the top rank as a star, with the number of its buffs.</summary>
    sealed class XUIRankStrip
    {
        const string Star = "<?SquadCard_StarRank:0.5>";

        readonly UIGrid uiRoot, uiGridRankContent;
        readonly UIImage uiImageStar;
        readonly UITextBlock uiTextBlock;
        string toolTipText = "";

        public XUIRankStrip(SceneObject parent)
        {
            uiRoot = parent.Need<UIGrid>("Grid: IconRank_6");
            uiGridRankContent = uiRoot.Host.Need<UIGrid>("Grid: Rank Content");
            uiImageStar = uiRoot.Host.Need<UIImage>("Image: Star");
            uiTextBlock = uiRoot.Host.Need<UITextBlock>("TextBlock");
            var uiButtonToolTip = uiRoot.Host.Need<UIButton>("Button: ToolTip");
            uiButtonToolTip.ResetAllEvents();
            uiButtonToolTip.OnReleaseEvent += OnClickToopTip;
        }

        public UIElement GetGeneralRankButton() => uiRoot;

        public void Populate(int rank, int maxRank, MetaCard card)
        {
            var (top, buffs) = (rank >= maxRank, card.BuffCount);
            var numbered = !top || buffs > 0;
            uiTextBlock.Text = MenuMode_Helpers.FormatNumber(top ? buffs : rank);
            uiTextBlock.SetDrawn(numbered);
            uiImageStar.SetDrawn(top);
            uiGridRankContent.ColumnDefinitions = [Column(top), Column(numbered)];

            toolTipText = top
                ? TextManager.Msg("TOOLTIP_RankStrip_Max", ("<VALUE>", numbered ? $"{Star} {uiTextBlock.Text}" : Star))
                : TextManager.Msg("TOOLTIP_RankStrip_Default", ("<VALUE>", uiTextBlock.Text));
            if (top && numbered)
                toolTipText +=
                    "\n" + string.Concat(Enumerable.Range(0, buffs).Select(buff => $"\n{BuffText(card, buff)}"));

            static UIGridColumn Column(bool used) => new() { Width = new(used ? 1 : 0, UIGridUnitType.Star) };
        }

        void OnClickToopTip(UIControl button)
        {
            ModalToolTipDialog.ShowTip(
                button, toolTipText, ModalToolTipDialog.HorizontalLayout.Right, ModalToolTipDialog.VerticalLayout.At);
            Lesson.GeneralBuff.End();
        }
    }

    /// <summary>The rank before or after a promotion.</summary>
    sealed class PromotionCompleteRankBadgeItem(SceneObject effect, string rankText, string age)
    {
        readonly UITextBlock rankText = effect.Need<UITextBlock>(rankText);
        readonly UIImage starImage = effect.Need<UIImage>($"Image: Rank General{age}");
        readonly UITextBlock rankAndStarText = effect.Need<UITextBlock>($"Text: RankstarGeneral{age}");
        readonly UIElement rankAndStarOwner = effect.Need<UIElement>($"2StarGeneral{age}");

        public void PopulateForActive(int rank, int starLevel, int maxRank)
        {
            var top = rank >= maxRank;
            (rankText.Text, rankAndStarText.Text) = ($"{rank}", $"{starLevel}");
            rankText.SetDrawn(!top);
            starImage.SetDrawn(top && starLevel == 0);
            rankAndStarOwner.SetDrawn(top && starLevel > 0);
        }

        public void PopulateForPrevious(int rank, int starLevel, int maxRank)
        {
            // The first star comes with the top rank itself.
            if (rank == maxRank && starLevel > 1)
                PopulateForActive(rank, starLevel - 1, maxRank);
            else
                PopulateForActive(rank - 1, 0, maxRank);
        }
    }
}
