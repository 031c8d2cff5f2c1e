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

    const float PressedScale = 0.9f, SmallestScale = 0.01f;

    /// <summary>
    /// Signs whose plot lies further than this share of the screen above or below it are not drawn. From far below they
    /// would lie over dialogs.
    /// </summary>
    const float OffScreen = 0.3f;

    public int PlotIndex = NoIndex;

    string? plotTheme;
    float buttonBaseScale = 1;
    SignFade sign;

    /// <summary>Where the sign's middle is seen, in authored units, and at what scale when it has not shrunk.</summary>
    (Vector2 Place, float Scale) shown;

    public string MissionUID { get; protected set; } = "";

    public string PlotTheme => ThemeManager.Instance.ValidateTheme(plotTheme);

    protected UIRoot? UiRoot { get; private set; }

    protected float ButtonPerspectiveScale { get; private set; } = 1;

    /// <summary>Its sign has something to say and a place in the picture. Only such signs share its room.</summary>
    public bool IsInPicture { get; private set; }

    /// <summary>Nothing lay over its sign in the last step.</summary>
    public bool HadRoom { get; private set; }

    /// <summary>When the sign's words look for room.</summary>
    protected virtual SignRank Rank => SignRank.Words;

    /// <summary>Something that matters more lies over the sign.</summary>
    protected bool GivesWay { get; set; }

    /// <summary>How far the sign has moved right for the chat's button, at full size.</summary>
    protected float Aside { get; private set; }

    /// <summary>Whether the sign has anything to say.</summary>
    protected virtual bool ShowsSign => true;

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
        var canShow = ShowsSign && seen is { Y: > -OffScreen and < 1 + OffScreen, Z: > 0 };
        IsInPicture = canShow && seen.X is >= 0 and <= 1;
        HadRoom = !GivesWay;
        sign.Follow(room, GivesWay || !IsInPicture);
        var isDrawn = canShow && sign.Share > 0;
        UiRoot.SetDrawn(isDrawn);
        if (!isDrawn && !IsInPicture)
            return;

        var size = uiSize.ToVector() / UIManager.DefinitionScalar;
        var scale = buttonBaseScale * ButtonPerspectiveScale * Transform.LocalScale.X; // it rises with its island
        var (place, words) = (new Vector2(seen.X, 1 - seen.Y) * size, WordsIn(room));
        place.X = Math.Clamp(place.X, -words.X * scale, size.X - words.XMax * scale);
        room.IsMoving |= shown.Scale != scale; // not that of the element, which leaves out the last tiny change
        shown = (place, scale);
        var aside = room.AsideFor(InPicture(words));
        (shown.Place.X, Aside) = (place.X + aside, aside / MathF.Max(scale, SmallestScale));
        if (!isDrawn)
            return;

        scale *= sign.Share;
        (UiRoot.Offset, UiRoot.Scale) = (shown.Place - size / 2, new(scale));

        // A root's index shrinks with its scale, which would bring those far away to the front.
        UiRoot.ZIndex = (int)((seen.Y * -200 - 100) / MathF.Max(scale, SmallestScale));
        ArrangeSign();
    }

    /// <summary>The parts of the sign that have this rank look for room, and those that find none go.</summary>
    public virtual void ShareRoom(SignRoom room, SignRank rank)
    {
        if (rank == Rank)
            GivesWay = !room.TryTake(this, InPicture(WordsIn(room)));
    }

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

    /// <summary>The area of the sign's words around its middle, at full size. The window's sides do not cut it.</summary>
    protected virtual Rect WordsIn(SignRoom room) => AroundMiddle(UiRoot!);

    /// <param name="part">An area around the sign's middle, at full size.</param>
    protected Rect InPicture(Rect part) => new(shown.Place + part.Min * shown.Scale, part.Size * shown.Scale);

    /// <summary>The area of a part of the sign that stands so far below its middle.</summary>
    protected static Rect AroundMiddle(UIElement part, float down = 0)
    {
        var size = part.RenderSize.ToVector() / UIManager.DefinitionScalar;
        return new(new Vector2(0, down) - size / 2, size);
    }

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
