namespace Dravon;

/// <summary>Some states of a guard's base layer that mean the same to an action.</summary>
public sealed class StateSet(params string[] names)
{
    readonly int[] paths = Array.ConvertAll(names, name => Animator.Hash($"Base Layer.{name}"));

    public bool Has(int statePath) => paths.Contains(statePath);
}
