namespace Dravon;

/// <summary>The animation controllers that code and data name by a key.</summary>
public sealed class AnimResourceHolder : MonoSingleton<AnimResourceHolder>
{
    public List<AnimKeyValuePair> AnimControllerData = [];

    Dictionary<string, AnimatorGraph>? animControllerMap;
    bool warmedUp;

    /// <summary>Its keys are in capitals.</summary>
    public IReadOnlyDictionary<string, AnimatorGraph> AnimControllerMap => animControllerMap ??= BuildMap();

    public AnimatorGraph? AnimController(string key) => AnimControllerMap.GetValueOrDefault(key);

    /// <summary>Has each controller used once, so that none is first prepared in the middle of a fight.</summary>
    public void WarmUpAnimControllers()
    {
        if (warmedUp)
            return;

        var animator = Host.Add<Animator>();
        foreach (var controller in AnimControllerMap.Values)
            animator.Controller = controller;
        animator.Enabled = false;
        warmedUp = true;
    }

    Dictionary<string, AnimatorGraph> BuildMap()
    {
        var map = new Dictionary<string, AnimatorGraph>();
        foreach (var pair in AnimControllerData)
        {
            if (pair.Value != null)
                map[pair.Key.ToUpperInvariant()] = pair.Value;
        }

        return map;
    }
}
