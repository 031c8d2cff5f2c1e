namespace Dravon;

/// <summary>Something to tap on the sea map: an island, a price, a chest.</summary>
/// <remarks>
/// It stands on its cell. Its sign is an element of the map's interface, so that all signs share one layout and one
/// camera; the map screen moves it along and hands on the touches.
/// </remarks>
public class UIPlotBase : Script
{
    /// <summary>The index of all that is not an island with a number.</summary>
    public const int NoIndex = 99999;

    public const int LastSignRank = 3;

    const float PressedScale = 0.9f, SmallestScale = 0.01f;

    /// <summary>A sign that gets under another shrinks away, and grows again when it comes out.</summary>
    protected const float ShrinkSeconds = 0.15f;

    /// <summary>
    /// Signs whose plot lies further than this share of the screen above or below it are not drawn. From far below they
    /// would lie over dialogs.
    /// </summary>
    const float OffScreen = 0.3f;

    public int PlotIndex = NoIndex;

    string? plotTheme;
    float buttonBaseScale = 1, shownShare = 1;

    public string MissionUID { get; protected set; } = "";

    public string PlotTheme => ThemeManager.Instance.ValidateTheme(plotTheme);

    protected UIRoot? UiRoot { get; private set; }

    protected float ButtonPerspectiveScale { get; private set; } = 1;

    /// <summary>The lowest come first where signs share the screen.</summary>
    public virtual int SignRank => 0;

    /// <summary>Whether its sign has a place in the picture. Only those share its room.</summary>
    public bool IsInPicture { get; private set; }

    /// <summary>Something that matters more lies over the sign.</summary>
    protected bool GivesWay { get; set; }

    /// <summary>Where the sign's words stand when it has not shrunk away, from the middle of the screen.</summary>
    protected Rect FullBox { get; private set; }

    /// <summary>How far the sign has moved down from its place, so as not to lie under another.</summary>
    protected float Lowered { get; set; }

    /// <summary>How far the sign has moved right for the chat's button, at full size.</summary>
    protected float Aside { get; private set; }

    /// <summary>Whether the sign has anything to say.</summary>
    protected virtual bool ShowsSign => true;

    /// <summary>How far the sign reaches to the left of its middle, at full size.</summary>
    protected virtual float SignLeft => WordsLeft;

    /// <summary>How far the sign reaches to the right of its middle, at full size.</summary>
    protected virtual float SignRight => SignLeft;

    /// <summary>From the plot down to the upper edge of the sign's words, at full size.</summary>
    protected virtual float SignTop => -UiRoot!.RenderSize.Height / UIManager.DefinitionScalar / 2;

    /// <summary>How far the sign's words reach to the left of its middle, at full size.</summary>
    protected virtual float WordsLeft => UiRoot!.RenderSize.Width / UIManager.DefinitionScalar / 2;

    /// <summary>How high the sign's words are, at full size.</summary>
    protected virtual float WordsHeight => UiRoot!.RenderSize.Height / UIManager.DefinitionScalar;

    protected static UIPrefabContainer Templates => MenuController.Instance.UiPrefabs!;

    public UIRoot? GetUIRoot() => UiRoot;

    public void SetPlotTheme(string? theme) => plotTheme = theme;

    /// <summary>Runs each time the map opens.</summary>
    public virtual void Bind(ArchGrid grid)
    {
    }

    public virtual void PlotChanged()
    {
    }

    /// <summary>Takes the sign away.</summary>
    public virtual void Destroy()
    {
        RemoveSign(UiRoot);
        (UiRoot, IsInPicture) = (null, false);
    }

    public virtual void SetMissionUID(string missionUID, int previousStage) => MissionUID = missionUID;

    public virtual void ClearMissionUID()
    {
    }

    public void SetButtonPerspectiveScale(float scale) => ButtonPerspectiveScale = scale;

    /// <summary>
    /// Puts the sign over the plot. As long as the plot's own middle is in view, the sign stands wholly between the sides of
    /// the window and beside the chat's button. The nearer ones lie on top.
    /// </summary>
    public virtual void UpdateRotationScale(Camera camera, Size uiSize, SignRoom room)
    {
        if (UiRoot == null)
            return;

        var seen = camera.WorldToViewport(Transform.Position);
        var canShow = seen is { Y: > -OffScreen and < 1 + OffScreen, Z: > 0 };
        IsInPicture = canShow && seen.X is >= 0 and <= 1;
        Shrink(ref shownShare, GivesWay || !IsInPicture);
        var shown = ShowsSign && canShow && shownShare > 0;
        UiRoot.SetDrawn(shown);
        if (!shown && !IsInPicture)
            return;

        var offset = FromMiddle(seen, uiSize);
        var scale = buttonBaseScale * ButtonPerspectiveScale * Transform.LocalScale.X; // it rises with its island
        var size = UiRoot.RenderSize.ToVector() * scale;
        var side = uiSize.Width / UIManager.DefinitionScalar / 2;
        offset.X = Math.Clamp(offset.X, SignLeft * scale - side, side - SignRight * scale);
        var corner = offset * UIManager.DefinitionScalar
            + new Vector2(-size.X / 2, SignTop * scale * UIManager.DefinitionScalar);
        var edge = (offset.X - WordsLeft * scale) * UIManager.DefinitionScalar;
        var aside = room.AsideFor(
            new(corner with { X = edge }, size with { Y = WordsHeight * scale * UIManager.DefinitionScalar }));
        offset.X += aside / UIManager.DefinitionScalar;
        Aside = aside / UIManager.DefinitionScalar / MathF.Max(scale, SmallestScale);
        FullBox = new(corner with { X = corner.X + aside }, size);
        if (!shown)
            return;

        // A root's index shrinks with its scale, which would bring those far away to the front.
        var shownScale = scale * shownShare;
        UiRoot.ZIndex = (int)((seen.Y * -200 - 100) / MathF.Max(shownScale, SmallestScale));
        UiRoot.Offset = offset with { Y = offset.Y + Lowered };
        UiRoot.Scale = new(shownScale);
        ArrangeSign();
    }

    /// <summary>Makes way for counters and for signs of a lower rank, and keeps those of a higher one away.</summary>
    public virtual void ShareRoom(SignRoom room) => GivesWay = room.IsUnderCounters(FullBox);

    /// <param name="button">The part of the sign that was touched; null for the plot itself.</param>
    public virtual void OnClick(UIButton? button) => buttonBaseScale = PressedScale;

    public virtual void OnLeave(UIButton? button) => buttonBaseScale = 1;

    public virtual void OnRelease(UIButton? button)
    {
        ThemeManager.Instance.SelectTheme(PlotTheme);
        buttonBaseScale = 1;
    }

    public virtual void KillPlayingEffects()
    {
    }

    /// <summary>Words of the sign make way for those of an island that lies nearer, and keep others away.</summary>
    /// <param name="share">How much of them is left.</param>
    /// <param name="yields">They go in any case.</param>
    /// <inheritdoc cref="SignRoom.IsUnderNearerName"/>
    protected void TakeOrYield(SignRoom room, UIElement words, ref float share, bool yields = false, float before = 0)
    {
        yields = yields || room.IsUnderNearerName(this, words, UiRoot!.Scale.X, before);
        Shrink(ref share, yields);
        words.Scale = new(share);
        if (!yields)
            room.TakeName(this, words);
    }

    protected static void Shrink(ref float share, bool givesWay) =>
        share = Maths.MoveTowards(share, givesWay ? 0 : 1, Clock.UnscaledDelta / ShrinkSeconds);

    protected static Vector2 FromMiddle(Vector3 viewportPoint, Size uiSize) =>
        new Vector2(viewportPoint.X - 0.5f, 0.5f - viewportPoint.Y) * uiSize.ToVector() / UIManager.DefinitionScalar;

    protected static void RemoveSign(UIElement? sign) => sign.Alive?.Parent.Alive?.DestroyChild(sign);

    /// <summary>For an island without a sign that could carry the tip.</summary>
    protected void ShowTip(string text) =>
        ModalToolTipDialog.ShowTip(MenuController.GetMap3DCamera()!, Transform.Position, text);

    protected T AddSign<T>(SceneObject sign) where T : UIElement
    {
        var element = sign.Get<T>()!;
        sign.SetLayer((int)Layers.User_QORUI, below: true);
        Transform.Root.Host.Need<UIGrid>("Grid: Signs").AddChild(element);
        element.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, Vector3.One);
        return element;
    }

    /// <summary>Makes a sign the plot's own. It shows once it has been placed.</summary>
    /// <param name="name">The driver finds it as "Plot:" and this.</param>
    protected SceneObject BindSign(SceneObject sign, string name)
    {
        UiRoot = AddSign<UIRoot>(sign);
        UiRoot.SetDrawn(false);
        NameSign(name);
        return sign;
    }

    protected void NameSign(string name) => UiRoot!.Host.Name = $"Plot:{name}";

    /// <summary>Moves the parts of a sign that shows.</summary>
    protected virtual void ArrangeSign()
    {
    }

    protected override void OnDisabled() => UiRoot.Alive?.SetDrawn(false);

    protected override void OnDestroyed() => Destroy();
}
