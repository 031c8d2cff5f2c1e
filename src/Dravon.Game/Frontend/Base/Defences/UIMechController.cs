/*
 * Triggers a roar or a taunt at random intervals, and switches the mech's renderers with the
 * visibility of the interface element above it. OnCreated decides whether the script is enabled,
 * OnStarted gathers the parts once, and OnStep works on them.
 */
namespace Dravon;

/// <summary>Lets a mech that is only on show roar and taunt by turns, and hides it with the element that holds it.</summary>
public sealed class UIMechController : Script
{
    const string MenuGraph = "MECH_BOSS_UI";

    static readonly int Roar = Animator.Hash("Roar"), Taunt = Animator.Hash("Taunt");

    Animator? animator;
    UIElement? ownerUIElement;
    Renderer[] myRenderers = [];
    float animDelay;
    bool playRoar = true;

    protected override void OnCreated() => Enabled = MenuController.CachedInstance != null;

    protected override void OnStarted()
    {
        animator = Host.Below<Animator>();
        ownerUIElement = Host.Above<UIElement>();
        // Gathered once, so a renderer added below the host later would not be hidden with the
        // element.
        myRenderers = Host.AllBelow<Renderer>();
        // The first move comes after 2 to 5, later ones after 5 to 15.
        animDelay = Rng.Range(2f, 5f);
        // If the graph is not found, the animator keeps the controller it has.
        if (GameAssetManager.Instance.AnimController(MenuGraph).Alive is { } graph)
            animator.Alive?.Controller = graph;
    }

    protected override void OnStep()
    {
        if (animator == null)
            return;

        animDelay -= Clock.Delta;
        if (animDelay <= 0)
        {
            animator.SetTrigger(playRoar ? Roar : Taunt);
            (playRoar, animDelay) = (!playRoar, Rng.Range(5f, 15f));
        }

        if (ownerUIElement == null)
            return;

        var shown = ownerUIElement.GetIsVisibleInHierarchy();
        foreach (var renderer in myRenderers)
            renderer.Enabled = shown;
    }
}
