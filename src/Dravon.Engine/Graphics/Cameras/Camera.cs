namespace Dravon.Engine;

/// <summary>What a camera wipes before it draws.</summary>
public enum Clearing
{
    /// <summary>Colour and depth.</summary>
    Colour,
    Depth,
    Nothing,
}

/// <summary>How a camera measures which see-through thing is farther.</summary>
public enum SortMode
{
    /// <summary>By depth if the camera is orthographic, else by distance.</summary>
    Default,
    Distance,

    /// <summary>Along the view axis.</summary>
    Depth,
}

/// <summary>Draws the layers of its mask into the picture or into a target, looking along its own z.</summary>
public sealed partial class Camera : Component
{
    static readonly List<Camera> InOrder = [];
    static readonly List<Camera> Due = [];
    static readonly List<Camera> SwitchedOff = []; // since the last picture
    static readonly Handlers<Camera> BeforeHandlers = new(), AfterHandlers = new();
    static bool orderChanged;

    public bool Orthographic;

    /// <summary>Half the height that an orthographic camera sees.</summary>
    public float OrthographicSize = 5;

    /// <summary>From the lower to the upper edge.</summary>
    public float FieldOfView = 60;

    public float Near = 0.3f;
    public float Far = 1000;

    /// <summary>Its part of the picture or target, in shares from the bottom left.</summary>
    public Rect Viewport = Rect.Unit;

    public int CullingMask = -1;
    public Clearing Clear;
    public Colour Background = Colour.Black;
    public SortMode SortMode;

    /// <summary>Shows things in clear daylight, whatever the lights and the weather of the scene.</summary>
    public bool Studio;

    static Camera() => GameLoop.OnReset(() =>
    {
        BeforeHandlers.Clear();
        AfterHandlers.Clear();
        Due.Clear();
        SwitchedOff.Clear();
    });

    /// <summary>Before a camera draws; also in a step whose picture nobody sees.</summary>
    public static event Action<Camera> Rendering
    {
        add => BeforeHandlers.Add(value);
        remove => BeforeHandlers.Remove(value);
    }

    /// <summary>After a camera has drawn. <see cref="Paint"/> then paints into its view.</summary>
    public static event Action<Camera> Rendered
    {
        add => AfterHandlers.Add(value);
        remove => AfterHandlers.Remove(value);
    }

    /// <summary>The enabled cameras in drawing order.</summary>
    public static IReadOnlyList<Camera> All
    {
        get
        {
            if (orderChanged)
                InOrder.Sort(static (a, b) => a.Depth != b.Depth ? a.Depth.CompareTo(b.Depth) : a.Id.CompareTo(b.Id));
            orderChanged = false;
            return InOrder;
        }
    }

    /// <summary>The first enabled one that is tagged "MainCamera".</summary>
    public static Camera? Main
    {
        get
        {
            for (var i = 0; i < All.Count; i++)
            {
                if (All[i].Host.Tag == "MainCamera")
                    return All[i];
            }

            return null;
        }
    }

    /// <summary>Lower ones draw first.</summary>
    public float Depth
    {
        get;
        set
        {
            orderChanged |= field != value;
            field = value;
        }
    }

    /// <summary>Without one it draws into the picture.</summary>
    [Runtime]
    public RenderTarget? Target { get; set; }

    /// <summary>The shadows it saw last; most of them hold for the next picture.</summary>
    internal ShadowMap? ShadowMap { get; set; }

    /// <summary>Draws now, with everything as it stands, even if the camera is switched off.</summary>
    public void Render()
    {
        var outer = Paint.Camera;
        BeforeHandlers.Raise(this);
        if (Gone)
            return;

        Screen.Current?.Draw(this);
        Paint.Camera = this;
        AfterHandlers.Raise(this);
        Paint.Camera = outer;
    }

    internal static void RenderAll()
    {
        // One that was off only for a moment, as between two modes of the game, goes on with its shadows.
        foreach (var camera in SwitchedOff)
        {
            if (!camera.ActiveAndEnabled)
                camera.DropShadowMap();
        }

        SwitchedOff.Clear();

        // Handlers may switch cameras on and off.
        Due.Clear();
        Due.AddRange(All);
        foreach (var camera in Due)
        {
            if (camera.ActiveAndEnabled)
                camera.Render();
        }
    }

    protected override void OnEnabled()
    {
        InOrder.Add(this);
        orderChanged = true;
    }

    protected override void OnDisabled()
    {
        InOrder.Remove(this);
        SwitchedOff.Add(this);
    }

    protected override void OnDestroyed() => DropShadowMap();

    void DropShadowMap()
    {
        ShadowMap?.Dispose();
        ShadowMap = null;
    }
}
