namespace Dravon;

/// <summary>
/// Goods afloat on the map. A tap opens them; the marker goes when they have flown to their counters.
/// </summary>
public abstract class UIPlotFind : UIPlotBase
{
    const float CollectionAmountTimeScaler = 120, CollectionAmountMaxDistance = 200, LineHeight = 44;

    static readonly Colour CollectionAmountColourGold = Colour.FromBytes(254, 180, 19);

    readonly List<(UIElement Sign, UITextBlock Amount)> amounts = [];
    SceneObject effectRoot = null!, chestRoot = null!;
    Camera camera = null!;
    float rise;

    protected MetaCard Card { get; private set; } = null!;

    protected ArchGridCell Cell { get; private set; } = null!;

    /// <summary>Where it is seen, as the interface counts from the top left; empty once it has been opened.</summary>
    public Rect Area
    {
        get
        {
            var box = chestRoot.Need("Model").Below<Renderer>()!.Bounds;
            if (!chestRoot.Active || camera.WorldToViewport(box.Center) is not { Z: > 0 } seen)
                return default;

            var screen = UIManager.AspectCorrecUIReferenceSize.ToVector();
            var side = camera.WorldToViewport(box.Center + camera.Transform.Right * box.Extents.X).X - seen.X;
            var reach = new Vector2(side * screen.X);
            return new(new Vector2(seen.X, 1 - seen.Y) * screen - reach, 2 * reach);
        }
    }

    public void Bind(MetaCard card, ArchGridCell cell)
    {
        (Card, Cell, camera) = (card, cell, MenuController.GetMap3DCamera()!);
        (effectRoot, chestRoot) = (Host.Need("Particle Root"), Host.Need("ChestRoot"));
    }

    public sealed override void OnRelease(UIButton? button)
    {
        if (!chestRoot.Active)
            return;

        base.OnRelease(button);
        var sparkle = SceneManager.ObjectPools?.Instantiate(
            Templates.PrefabPlotChestOpenEffect!, Transform.Position, Quaternion.Identity);
        sparkle.Alive?.SetLayer((int)Layers.User_UI3D, below: true);
        chestRoot.Active = false;
        Sell();
    }

    public void PlayEffectCollect(int amount, string commodity)
    {
        if (amount < 1)
            return;

        var sign = AddSign<UIElement>(Templates.PrefabPlotEffectText!.Copy());
        var text = sign.Host.Need<UITextBlock>("TextBlock:CollectionAmount");
        text.Text = MenuMode_Helpers.FormatNumber(amount);
        amounts.Add((sign, text));
        FollowPlot();
        MenuMode_Helpers.PlayEffectCollect(
            amount, commodity, effectRoot, simple: true, effect: null, Layers.User_QORUI);
    }

    public override void KillPlayingEffects()
    {
        if (!chestRoot.Active)
            Destroy(Host);
    }

    public override void Destroy()
    {
        amounts.ForEach(amount => RemoveSign(amount.Sign));
        amounts.Clear();
    }

    protected abstract void Sell();

    protected override void OnStep()
    {
        if (chestRoot.Active)
            return;

        rise += Clock.Delta * CollectionAmountTimeScaler;
        FollowPlot();
        if (rise >= CollectionAmountMaxDistance && effectRoot.Transform.ChildCount == 0)
            Destroy(Host);
    }

    void FollowPlot()
    {
        var seen = camera.WorldToViewport(Transform.Position);
        var size = UIManager.AspectCorrecUIReferenceSize.ToVector() / UIManager.DefinitionScalar;
        var place = new Vector2(seen.X - 0.5f, 0.5f - seen.Y) * size;
        var alpha = Maths.Clamp01(2 - 2 * rise / CollectionAmountMaxDistance);
        for (var line = 0; line < amounts.Count; line++)
        {
            amounts[line].Sign.Offset = place + new Vector2(0, line * LineHeight - rise);
            amounts[line].Amount.FontColour = CollectionAmountColourGold.WithAlpha(alpha);
        }

        // The goods fly in the interface, in front of the strips.
        effectRoot.Transform.Position = MenuController.MainUICamera!.ViewportToWorld(seen with { Z = 200 });
        effectRoot.Transform.Rotation = Quaternion.Identity;
    }
}

/// <summary>A chest that came to light when its cell was uncovered.</summary>
public sealed class UIPlotChest : UIPlotFind
{
    protected override void Sell() => ArchipelagoManager.Instance.RequestSellChest(Card, Cell, this);
}

/// <summary>A crate that has come down by parachute.</summary>
public sealed class UIPlotArchDrop : UIPlotFind
{
    const float PressedScale = 0.9f;

    public override void OnClick(UIButton? button) => Transform.LocalScale = new(PressedScale);

    public override void OnLeave(UIButton? button) => Transform.LocalScale = Vector3.One;

    protected override void Sell()
    {
        OnLeave(null);
        ArchipelagoManager.Instance.RequestSellArchDrop(Card, Cell, this);
    }
}
