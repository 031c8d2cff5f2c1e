namespace Dravon;

public sealed partial class MenuMode_Attributes
{
    /// <summary>A piece of a line on a chart: a bar that goes right or down, or with no length a dot.</summary>
    public readonly record struct Segment(int Row, int Column, int Length = 0, bool Horizontal = false)
    {
        /// <param name="path">Steps as pairs of rows and columns; a pair of zeros is a dot.</param>
        public static IEnumerable<Segment> Along(int[] path, int row, int column)
        {
            var bends = false;
            for (var i = 0; i + 1 < path.Length; i += 2)
            {
                var (down, right) = (path[i], path[i] == 0 ? path[i + 1] : 0);
                var stays = down == 0 && right == 0;
                if (bends || stays)
                    yield return new(row, column);
                if (stays)
                    continue;

                yield return new(
                    row + Math.Min(down, 0), column + Math.Min(right, 0), Math.Abs(down + right),
                    Horizontal: down == 0);
                (row, column, bends) = (row + down, column + right, true);
            }
        }
    }

    /// <summary>
    /// The cards of a tree and the lines between them. A card covers three by three cells of the grid.
    /// </summary>
    sealed class SkillChartCanvas
    {
        const int Cells = SkillChartCard.Cells, Columns = 11;

        /// <summary>So many rows of cards fill the sheet. Fewer stand further apart.</summary>
        const float RowsOnSheet = 4;

        const float CardRowHeight = 72, EmptyRowHeight = 30;

        readonly UIGrid uiGrid;
        readonly Action<SkillChartCard> onClickCard;
        readonly List<SkillChartCard> cards = [];

        /// <summary>Lines that run the same way share their pieces.</summary>
        readonly Dictionary<Segment, SkillChartLink> links = [];

        public SkillChartCanvas(UIGrid grid, List<AttributeLayoutManager.Item> items, Action<SkillChartCard> onClick)
        {
            (uiGrid, onClickCard) = (grid, onClick);
            var rows = items.Select(item => (int)item.Row).ToHashSet();
            var cardRowHeight = CardRowHeight * MathF.Max(1, RowsOnSheet / Math.Max(1, rows.Count));
            grid.RowDefinitions =
            [
                .. Enumerable.Range(0, Cells * (rows.DefaultIfEmpty().Max() + 1)).Select(row =>
                    new UIGridRow { Height = new(rows.Contains(row / Cells) ? cardRowHeight : EmptyRowHeight) }),
            ];
        }

        static UIPrefabContainer Templates => MenuControllerAssets.Instance.UiPrefabs;

        public void AddLayoutItem(AttributeLayoutManager.Item item)
        {
            var element = Templates.PrefabAttributeChartCard!.Copy().Get<UIElement>()!;
            element.Host.Name = $"Skill: {item.FriendlyID}";
            (element.Row, element.Column) = (Cells * (int)item.Row, (int)item.Column);
            (element.RowSpan, element.ColumnSpan) = (Cells, Cells);
            uiGrid.AddChild(element);

            var card = new SkillChartCard(element, onClickCard);
            card.Populate(item);
            cards.Add(card);
            AddLine(item, item.LinkBack, minimumLevel: 0);
            AddLine(item, item.LinkForward, item.LinkForwardLevel);
        }

        public void Refresh()
        {
            cards.ForEach(card => card.Refresh());
            foreach (var link in links.Values)
                link.Update();
        }

        public void Clear()
        {
            cards.ForEach(card => card.CleanUp());
            cards.Clear();
            links.Clear();
            uiGrid.DestroyChildElements();
        }

        void AddLine(AttributeLayoutManager.Item item, int[] path, uint minimumLevel)
        {
            foreach (var segment in Segment.Along(path, (int)item.Row, (int)item.Column))
            {
                if (!links.TryGetValue(segment, out var link))
                    links[segment] = link = new(Place(segment));

                link.Conditions.Add((item, minimumLevel));
            }
        }

        /// <summary>A bar runs from the middle of its first cell to the middle of its last.</summary>
        UIImage Place(Segment segment)
        {
            var template = segment.Length == 0 ? Templates.PrefabAttributeChartNode
                : segment.Horizontal ? Templates.PrefabAttributeChartBarH
                : Templates.PrefabAttributeChartBarV;
            var image = template!.Copy().Get<UIImage>()!;
            (image.Row, image.Column) = (Cells * segment.Row + 1, segment.Column + 1);
            if (segment.Horizontal)
            {
                var inset = (int)MathF.Round(uiGrid.RenderSize.Width / UIManager.DefinitionScalar / Columns / 2);
                (image.ColumnSpan, image.Margin) = (segment.Length + 1, new(inset, inset, 0, 0));
            }
            else if (segment.Length > 0)
            {
                image.RowSpan = Cells * segment.Length + 1;
                image.Margin = new(0, 0, HalfRow(image.Row), HalfRow(image.Row + image.RowSpan - 1));
            }

            uiGrid.AddChild(image);
            return image;
        }

        int HalfRow(int row) =>
            (int)MathF.Round((uiGrid.RowDefinitions.ElementAtOrDefault(row)?.Height.Value ?? 0) / 2);
    }

    /// <summary>
    /// A piece of a line. It is bright when every skill whose line it belongs to has come far enough.
    /// </summary>
    sealed class SkillChartLink(UIImage image)
    {
        readonly string brightSprite = image.AtlasSprite;

        public List<(AttributeLayoutManager.Item Skill, uint MinimumLevel)> Conditions { get; } = [];

        public void Update()
        {
            var isActive = Conditions.TrueForAll(need =>
                need.Skill.IsUnlocked && (need.Skill.GetCardDef(orBaseCard: false)?.Level ?? 0) >= need.MinimumLevel);
            image.AtlasSprite = isActive ? brightSprite : $"{brightSprite}_Dark";
        }
    }
}
