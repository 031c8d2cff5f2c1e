/*
 * Puts separate elements in place of a text block, so that pictures or elements made by a callback
 * can stand within the text. The grid form holds a copy of the whole text with images beside it;
 * the stack form holds runs of text and callback elements, line by line. Both become children of
 * the block's parent and are filled from lineInfo and ConvertedText, which must be current by
 * then. Containers that already have children are not filled again, so new content needs
 * DestroyDecomposition first. The grid's copy is a text block too and runs the same code, but only
 * links itself to the images there.
 */
namespace Dravon;

public partial class UITextBlock
{
    /// <summary>
    /// Also a marker: HasAuthoredPicture tells generated images by a parent whose name ends in
    /// this.
    /// </summary>
    const string Decomposed = " (Decomposed)";

    UIStackPanel? decomposedStackPanel;
    UIGrid? decomposedGrid;
    bool inDecompose;

    /// <summary>The block shows a piece of another's text, which is in the order of drawing already.</summary>
    bool alreadyShaped;

    /// <summary>Makes the element for a token's inner text and its line's height, in Callback decomposition.</summary>
    [Runtime]
    public Func<string, float, UIElement?>? TokenHandler { private get; set; }

    /// <summary>
    /// The copy bears the block's name and so computes the same grid name, by which it knows that
    /// it already lies in a grid.
    /// </summary>
    string GridName => $"Grid:{Name}{Decomposed}";

    /// <summary>Whichever of the two stands in for the block.</summary>
    UIPanel? Decomposition => decomposedGrid != null ? decomposedGrid : decomposedStackPanel;

    void CreateDecomposedGrid()
    {
        // The last test stops the recursion: a copy inside its grid must not make a grid of its
        // own.
        if (decomposedGrid != null || Parent.Alive is not UIPanel parent || parent.Name == GridName)
            return;

        var grid = decomposedGrid = NewPart<UIGrid>(GridName);
        CopyPlace(grid);
        var index = parent.Children.IndexOf(this);
        // The grid goes right behind the block among its siblings, or to the end if the block is
        // last or not found.
        if (index < 0 || index == parent.Children.Length - 1)
            parent.AddChild(grid);
        else
            parent.InsertChild(index + 1, grid);

        // From now on the block itself takes no room.
        InvalidateMeasure();
        RedrawBeforeNextPicture();
    }

    void PopulateDecomposedGrid()
    {
        CreateDecomposedGrid();
        if (decomposedGrid == null)
        {
            // Reached by the copy, which has its pictures beside it, and by a block without a
            // parent panel, for which LinkPictures does nothing.
            LinkPictures();
            return;
        }

        if (decomposedGrid.Transform.ChildCount > 0)
            return;

        // The name must stay the same, or the copy would not recognise its grid and would
        // decompose again.
        var copy = NewTextPart(Name);
        copy.Width = Width;
        copy.Height = Height;
        copy.Margin = Margin;
        copy.Angle = Angle;
        copy.Offset = Offset;
        copy.Pivot = Pivot;
        copy.Scale = Scale;
        copy.Skew = Skew;
        copy.SingleLine = SingleLine;
        copy.ScaleToFit = ScaleToFit;
        copy.VerticalPackSpacing = VerticalPackSpacing;
        copy.DecomposeMethod = DecomposeMethod;
        copy.BatchingGroup = BatchingGroup;
        // The converted text goes with the alreadyShaped flag that NewTextPart sets.
        copy.Text = ConvertedText;
        decomposedGrid.AddChild(copy);

        foreach (var token in lineInfo.SelectMany(line => line.TokenInfo))
        {
            if (token.Atlas != null && !HasAuthoredPicture(token))
                decomposedGrid.AddChild(NewPicture(token));
        }
    }

    /// <summary>
    /// In the copy: gives each token the next image of its name in the grid, for the mesh build to move.
    /// </summary>
    void LinkPictures()
    {
        if (Parent == null || Parent.Name != GridName)
            return;

        // A list, because each picture is taken out once used: of two tokens with the same name,
        // the first gets the first image and the second the next.
        var pictures = Parent.Host.AllBelow<UIImage>().ToList();
        foreach (var token in lineInfo.SelectMany(line => line.TokenInfo))
        {
            if (pictures.Find(image => image.Name == PictureName(token)).Alive is not { } picture)
                continue;

            pictures.Remove(picture);
            token.Element = picture;
            // Sized again with the copy's own fitScale, which may differ from the one the picture
            // was made with.
            SizePicture(picture, token);
        }
    }

    /// <summary>Those made for another text's tokens do not count.</summary>
    bool HasAuthoredPicture(TextTokenInfo token) => Array.Exists(
        Parent!.Host.AllBelow<UIImage>(),
        image => image.Name == PictureName(token)
            && !image.Transform.Parent!.Name.EndsWith(Decomposed, StringComparison.Ordinal));

    UIImage NewPicture(TextTokenInfo token)
    {
        var picture = NewPart<UIImage>(PictureName(token));
        picture.Atlas = token.Atlas;
        picture.AtlasSprite = Pairs.Name(token.Token);
        // Replaces the block's alignment from NewPart, so that the picture is moved from the top
        // left corner.
        picture.HorizontalAlignment = HorizontalAlignmentType.Left;
        picture.VerticalAlignment = VerticalAlignmentType.Top;
        // The picture must not enlarge the grid, whose size should follow the text.
        picture.ContributeToMeasure = false;
        // White keeps the sprite's own colours, while the alpha lets it fade with the text.
        picture.VertexColour = Colour.White.WithAlpha(FontColour.A);
        SizePicture(picture, token);
        return picture;
    }

    void SizePicture(UIImage picture, TextTokenInfo token)
    {
        // Divides by the definition's scalar to get element units: a token 64 wide at a fitScale
        // of 0.5 and a scalar of 2 gives 16.
        picture.Width = fitScale * token.Width / UIManager.DefinitionScalar;
        picture.Height = fitScale * token.Height / UIManager.DefinitionScalar;
    }

    static string PictureName(TextTokenInfo token) => "Image:" + token.Token;

    void CreateDecomposedStackPanel(int lines)
    {
        if (decomposedStackPanel != null || Parent == null)
            return;

        // Several lines make a vertical stack with one horizontal stack for each. A single line
        // needs no inner stack, as the outer one is horizontal and serves as the line.
        decomposedStackPanel = NewStack(Decomposed, vertical: lines > 1);
        CopyPlace(decomposedStackPanel);
        Parent.AddChild(decomposedStackPanel);
        for (var i = 0; lines > 1 && i < lines; i++)
            decomposedStackPanel.AddChild(NewStack(" (Line)", vertical: false));
    }

    void PopulateDecomposedStackPanel()
    {
        CreateDecomposedStackPanel(lineInfo.Count);
        if (decomposedStackPanel == null)
            return;

        // Lines and inner stacks are matched by index. A line without a stack is skipped, and so
        // is a stack that has children.
        for (var i = 0; i < lineInfo.Count; i++)
        {
            var panel = lineInfo.Count == 1
                ? decomposedStackPanel
                : decomposedStackPanel.Children.ElementAtOrDefault(i) as UIStackPanel;
            if (panel != null && panel.Transform.ChildCount == 0)
                PopulateLine(panel, lineInfo[i]);
        }
    }

    void PopulateLine(UIStackPanel panel, TextLineInfo line)
    {
        // EndIndex is inclusive, so this is an empty line. It gets no children and would collapse
        // without a height.
        if (line.EndIndex < line.StartIndex)
            panel.Height = line.Height / UIManager.DefinitionScalar;

        // The start of the text not yet put out. In a line from 0 to 10 with a token from 4 to 6,
        // the runs are 0..4 and 7..11, with the element between them. Without a handler the whole
        // line is one run.
        var runStart = line.StartIndex;
        foreach (var token in TokenHandler == null ? [] : line.TokenInfo)
        {
            AddRun(token.TokenIndex);
            runStart = token.LastIndex + 1;
            // The token's text is passed over already, so a handler that gives no element makes
            // the token vanish.
            if (TokenHandler!(token.Token, line.Height).Alive is not { } element)
                continue;

            // A handler's element does not come from NewPart, so it and all below it still need
            // the block's layer.
            element.Host.SetLayer(Host.Layer, below: true);
            panel.AddChild(element);
        }

        AddRun(line.EndIndex + 1);

        void AddRun(int end)
        {
            // Nothing lies between two adjacent tokens, or before a token that opens the line.
            if (end <= runStart)
                return;

            var run = NewTextPart("TextBlock");
            run.Text = ConvertedText[runStart..end];
            panel.AddChild(run);
        }
    }

    void DestroyDecomposition()
    {
        DestroyDecomposedStackPanel();
        DestroyDecomposedGrid();
    }

    void DestroyDecomposedStackPanel()
    {
        DestroyPart(decomposedStackPanel);
        decomposedStackPanel = null;
    }

    void DestroyDecomposedGrid()
    {
        DestroyPart(decomposedGrid);
        decomposedGrid = null;
    }

    void DestroyPart(UIPanel? part)
    {
        if (part == null)
            return;

        // The parent destroys its child itself, so that its list of children stays right.
        if (part.Parent != null)
            part.Parent.DestroyChild(part);
        else
            Destroy(part.Host);
        // The block has to take its own room again.
        Invalidate(InvalidateFlags.Measure | InvalidateFlags.Arrange);
    }

    /// <summary>What stands in for the block comes and goes with it.</summary>
    void ShowDecomposition() =>
        Decomposition.Alive?.Visibility = Host.Active && Enabled ? Visibility : VisibilityType.Collapsed;

    /// <summary>A fader that began before the parts were made knows only the block.</summary>
    void RecolourDecomposition()
    {
        if (Decomposition.Alive is { } parts)
            Recolour(parts);

        void Recolour(UIElement part)
        {
            // Only the grid's pictures follow the text's alpha; those in a stack come from the
            // handler and keep their colour.
            if (part is UITextBlock block)
                CopyColours(block);
            else if (part is UIImage picture && decomposedGrid != null)
                picture.VertexColour = picture.VertexColour.WithAlpha(FontColour.A);

            if (part is not UIPanel panel)
                return;

            for (var i = 0; i < panel.Children.Length; i++)
                Recolour(panel.Children[i]!);
        }
    }

    T NewPart<T>(string name) where T : UIElement
    {
        var part = new SceneObject(name) { Layer = Host.Layer }.Add<T>();
        part.HorizontalAlignment = HorizontalAlignment;
        part.VerticalAlignment = VerticalAlignment;
        return part;
    }

    UIStackPanel NewStack(string suffix, bool vertical)
    {
        var stack = NewPart<UIStackPanel>($"StackPanel:{Name}{suffix}");
        stack.Orientation = vertical ? UIStackPanel.OrientationType.Vertical : UIStackPanel.OrientationType.Horizontal;
        return stack;
    }

    UITextBlock NewTextPart(string name)
    {
        var block = NewPart<UITextBlock>(name);
        // Callers assign pieces of ConvertedText afterwards, so the flag is set first.
        block.alreadyShaped = true;
        block.MinWidth = MinWidth;
        block.MaxWidth = MaxWidth;
        block.MinHeight = MinHeight;
        block.MaxHeight = MaxHeight;
        block.TextHorizontalAlignment = TextHorizontalAlignment;
        block.TextVerticalAlignment = TextVerticalAlignment;
        block.TextOrientation = TextOrientation;
        block.FontStyle = FontStyle;
        block.FontScale = FontScale;
        block.FontSpacing = FontSpacing;
        CopyColours(block);
        return block;
    }

    void CopyColours(UITextBlock to)
    {
        to.FontColour = FontColour;
        to.FontSecondaryColour = FontSecondaryColour;
        to.FontTertiaryColour = FontTertiaryColour;
        to.MaterialOutline = MaterialOutline;
    }

    void CopyPlace(UIElement to)
    {
        // Only what tells the parent where to put the element. Size, margin and transform are left
        // out because the grid form gives them to its text copy, and they would count twice if the
        // grid had them too.
        to.ZIndex = ZIndex;
        to.Row = Row;
        to.RowSpan = RowSpan;
        to.Column = Column;
        to.ColumnSpan = ColumnSpan;
        to.Dock = Dock;
        to.HorizontalOffset = HorizontalOffset;
        to.VerticalOffset = VerticalOffset;
        to.OffsetXY = OffsetXY;
    }
}
