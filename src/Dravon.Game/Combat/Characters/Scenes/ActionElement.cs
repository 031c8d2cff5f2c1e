namespace Dravon;

/// <summary>A part of the fight at a building that can be completed.</summary>
public partial class ActionElement : Script
{
    public bool Complete { get; private set; }

    public virtual void OnComplete() => Complete = true;
}
