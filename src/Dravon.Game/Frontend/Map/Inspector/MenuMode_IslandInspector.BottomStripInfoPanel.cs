namespace Dravon;

public sealed partial class MenuMode_IslandInspector
{
    /// <summary>
    /// What each pier's route yields; or, while the squad is not allowed, what the island asks of it.
    /// </summary>
    sealed class BottomStripInfoPanel
    {
        readonly UIElement pierInfo, requirements, bargesFull;
        readonly UIGrid uiGridLayout;
        readonly PierInfoItem[] items;
        readonly RequirementList requirementSlots;

        /// <param name="onClickPier">Gets the pier's place in the screen's list.</param>
        public BottomStripInfoPanel(SceneObject root, XUIButtonSet buttons, Action<int> onClickPier)
        {
            (pierInfo, requirements) =
                (root.Need<UIElement>("Grid: Pier Info"), root.Need<UIElement>("Grid: Requirements"));
            (bargesFull, uiGridLayout) = (root.Need<UIElement>("Grid: Info"), root.Need<UIGrid>("Grid: Row 0"));
            requirementSlots = new(requirements.Host, "Grid: Req_");
            items = new PierInfoItem[IslandCards.PierCount];
            foreach (var raw in Enumerable.Range(0, items.Length))
            {
                var button = buttons.Bind(
                    root, $"Button: Pier {raw}", _ => onClickPier(items[raw].PierInternalIndex),
                    XUIButton.StateType.AnimateSize);
                items[raw] = new(button, raw);
            }
        }

        public UIButton? PierButton(int raw) => items[raw].PierInternalIndex >= 0 ? items[raw].Button : null;

        public void Populate(IslandCards? islandCards, UIIndexer[] piers, bool hasFullPVPBarges)
        {
            bargesFull.SetShown(hasFullPVPBarges);
            foreach (var (raw, item) in items.Index())
            {
                var index = Array.FindIndex(piers, pier => Builder.PierRawIndex(pier.PierID) == raw);
                item.Show(index, islandCards, hasFullPVPBarges);
            }

            SelectPier(-1);
        }

        /// <summary>Until they are populated again.</summary>
        public void HidePiers() => pierInfo.SetDrawn(false);

        public void UpdateForBarrackChange(
            MissionRequirementSet requirementSet, List<MissionRequirementSet.SquadMember> barrackCards)
        {
            var met = requirementSet.GetAreMet_Barrack(barrackCards);
            requirementSlots.Show(requirementSet.GetCurrentState_Barrack(barrackCards));
            pierInfo.SetDrawn(met);
            requirements.SetDrawn(!met);
        }

        public void SelectPier(int pierIndex)
        {
            foreach (var item in items)
                item.SetSelected(item.PierInternalIndex == pierIndex);

            uiGridLayout.SetStarColumns(
                Array.ConvertAll(
                    items, item => item.PierInternalIndex < 0 ? 0 : item.PierInternalIndex == pierIndex ? 1.5f : 1));
        }
    }

    sealed class PierInfoItem(XUIButton button, int pierVisibleIndex)
    {
        const int AllRows = 6;

        static readonly Colour ColourPanelActive = Colour.FromBytes(219, 215, 204);
        static readonly Colour ColourPierSelected = Colour.FromBytes(72, 199, 78);
        static readonly Colour ColourPierActive = Colour.FromBytes(60, 124, 200);

        /// <summary>Gold, elixir, oil and trophies; null for what is not shown.</summary>
        int?[] amounts = [];

        /// <summary>-1 if the island has no such pier.</summary>
        public int PierInternalIndex { get; private set; } = -1;

        public UIButton Button => button.GetUIButton()!;

        public void Show(int pierInternalIndex, IslandCards? island, bool hasFullPVPBarges)
        {
            PierInternalIndex = island == null ? -1 : pierInternalIndex;
            Button.SetDrawn(PierInternalIndex >= 0);
            if (island == null || PierInternalIndex < 0)
                return;

            var loot = island.PathRewards(pierVisibleIndex);
            amounts =
            [
                .. LootTexts.Select(row => hasFullPVPBarges || IsTest
                    ? (int?)null
                    : MissionManager.LootOfVictory(
                        row.Commodity, loot.Find(reward => reward.Commodity == row.Commodity).Amount)),
                IsPvP ? island.PathTrophiesWin(pierVisibleIndex) : null,
            ];
            Button.Host.Need<UIBorder>("Border: Pier").RowSpan =
                Array.TrueForAll(amounts, amount => amount == null) ? AllRows : 1;
        }

        public void SetSelected(bool selected)
        {
            if (PierInternalIndex < 0)
                return;

            var face = Button.Host;
            button.SetBorderColour(selected ? Colour.White : ColourPanelActive);
            face.Need<UIBorder>("Border: Pier").Colour = selected ? ColourPierSelected : ColourPierActive;
            face.Need<UITextBlock>("TextBlock: Pier").Text =
                selected ? TextManager.Msg("BUILD_Button_PierSingle", pierVisibleIndex + 1) : $"{pierVisibleIndex + 1}";
            foreach (var (row, amount) in amounts.Index())
            {
                var text = face.Need<UITextBlock>($"TextBlock: R{row + 1}");
                text.SetShown(amount >= 0);
                face.Need<UIImage>($"Image: R{row + 1}").SetShown(amount >= 0);
                text.Text = selected
                    ? MenuMode_Helpers.FormatNumber(amount ?? 0)
                    : MenuMode_Helpers.FormatNumberToMinimal(amount ?? 0);
            }
        }
    }
}
