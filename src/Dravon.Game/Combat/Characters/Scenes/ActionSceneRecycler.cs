namespace Dravon;

/// <summary>A stage that sends one wave after the other.</summary>
public sealed partial class ActionSceneRecycler : ActionScene
{
    public int MinElementsActive;
}
