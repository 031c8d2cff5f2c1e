namespace Dravon;

/// <summary>
/// What all UI roots share: the scale, the reference size, the clock, and the routing of each step's touches.
/// </summary>
[StepOrder(-800)]
public sealed partial class UIManager : MonoSingletonAuto<UIManager>
{
    /// <summary>The window's shorter side must be more than this many reference widths for the fine sprites.</summary>
    const float HighDefinitionRatio = 1.5f;

    static UIDefinition definition = UIDefinition.Invalid;
    static bool timeSystemIsScaled = true;

    static UIManager() => GameLoop.OnReset(() =>
    {
        definition = UIDefinition.Invalid;
        DefinitionScalar = 1;
        AspectCorrecUIReferenceSize = Size.Zero;
        LeastHeight = ProjectGlobals.UiReferenceHeight;
        timeSystemIsScaled = true;
        MeshInfo.Clear();
        Returned.Clear();
        Skins.Clear();
    });

    /// <summary>Follows from the window's size at the start, and stays.</summary>
    public static UIDefinition Definition
    {
        get
        {
            if (definition == UIDefinition.Invalid)
                CalculateDefinition();

            return definition;
        }
    }

    /// <summary>What every authored length is multiplied by: 1, or 2 in HD.</summary>
    public static float DefinitionScalar { get; private set; } = 1;

    /// <summary>The units of height that a screen may count on in a window of any shape.</summary>
    public static float LeastHeight { get; set; } = ProjectGlobals.UiReferenceHeight;

    /// <summary>The size of a root that fills the window, in scaled units.</summary>
    public static Size AspectCorrecUIReferenceSize { get; private set; }

    /// <summary>
    /// While a <see cref="ControlHold"/> switches this off, controls are captured and dragged, but neither clicked nor
    /// released.
    /// </summary>
    public bool ProcessControlEvents => !ControlHold.Any;

    public static void CalculateDefinition()
    {
        var fine = Math.Min(Window.Width, Window.Height) > HighDefinitionRatio * ProjectGlobals.UiReferenceWidth;
        definition = fine ? UIDefinition.HD : UIDefinition.SD;
        DefinitionScalar = fine ? 2 : 1;
    }

    /// <summary>Widens or heightens the reference size until it has the window's shape.</summary>
    public static void CalculateAspectCorrecUIReferenceSize()
    {
        var aspect = (float)Window.Width / Window.Height;
        AspectCorrecUIReferenceSize = UIUtility.AdjustForDefinition(new Size(
            MathF.Max(ProjectGlobals.UiReferenceWidth, LeastHeight * aspect),
            MathF.Max(LeastHeight, ProjectGlobals.UiReferenceWidth / aspect)));
    }

    public static float GetDeltaTime() => timeSystemIsScaled ? Clock.Delta : Clock.UnscaledDelta;

    public static float GetSmoothDeltaTime() => timeSystemIsScaled ? Clock.SmoothDelta : Clock.UnscaledDelta;

    /// <param name="scaled">Whether the interface slows down and pauses with the game.</param>
    public static void SetTimeSystem(bool scaled) => timeSystemIsScaled = scaled;

    /// <summary>Whether some control holds the touch.</summary>
    public static bool HasInputControl() => UIRoot.HasInputControl();

    protected override void OnCreated()
    {
        CalculateDefinition();
        CalculateAspectCorrecUIReferenceSize();
        Window.Resized += FollowWindow;
        InputManager.Create();
        UILocator.ServeDriver();
        TutorialLocator.ServeDriver();
    }

    void FollowWindow()
    {
        CalculateAspectCorrecUIReferenceSize();
        foreach (var root in UIRoot.ActiveUIRoots)
            root.RequiresUpdate = true;
    }

    protected override void OnStep()
    {
        UIRoot.ProcessInputs();
        AgeMeshComponents();
    }
}
