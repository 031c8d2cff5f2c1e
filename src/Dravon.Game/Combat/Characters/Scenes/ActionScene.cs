namespace Dravon;

/// <summary>A stage of the fight at a building.</summary>
public partial class ActionScene : ActionElement
{
    public bool DisableOnCompletion = true;

    public virtual void EnableScene() => Host.Active = true;
}
