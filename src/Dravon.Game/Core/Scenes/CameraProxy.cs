namespace QOR;

/// <summary>A placement and a field of view for a camera to follow.</summary>
public sealed class CameraProxy : Script
{
    static readonly List<CameraProxy> Active = [];

    /// <summary>Shows the placement to whoever authors the scene; the game does not read it.</summary>
    public Camera? EditorCamera;

    static CameraProxy() => GameLoop.OnReset(Active.Clear);

    /// <summary>The enabled proxies, in the order in which they were enabled.</summary>
    public static IReadOnlyList<CameraProxy> GlobalActiveList => Active;

    public static int GlobalProxyListSize => Active.Count;

    public float FieldOfView { get; set; } = 60;

    protected override void OnEnabled() => Active.AddUnique(this);

    protected override void OnDisabled() => Active.Remove(this);
}
