namespace Dravon.Engine;

/// <summary>A scene on its way in or out.</summary>
public sealed class Loading : Wait
{
    internal Loading(Func<bool> work, IEnumerator<bool>? parts = null) => (Work, Parts) = (work, parts);

    public bool Done { get; internal set; }

    /// <summary>False once it is known that there is no such scene.</summary>
    public bool Succeeded { get; internal set; } = true;

    public float Progress => Done ? 1 : 0;

    public override bool Holds => !Done;

    internal Func<bool> Work { get; }

    /// <summary>
    /// Each move reads a file that the scene refers to, so that the scene itself is a smaller piece. It gives false where
    /// the step should end.
    /// </summary>
    internal IEnumerator<bool>? Parts { get; }
}
