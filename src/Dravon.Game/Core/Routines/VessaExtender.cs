namespace Dravon;

/// <summary>The host of routines that must outlive whoever started them.</summary>
public sealed class VessaExtender : Script
{
    static VessaExtender? instance;

    public static VessaExtender Instance
    {
        get
        {
            if (instance != null)
                return instance;

            var host = new SceneObject("VessaExtender");
            host.KeepForever();
            return instance = host.Add<VessaExtender>();
        }
    }

    /// <summary>Calls the action once a step with a share that eases from 0 to exactly 1.</summary>
    public static Steps Step(float seconds, Action<float> step)
    {
        var progress = 0f;
        while (progress < 1)
        {
            progress = seconds > 0 ? MathF.Min(progress + Clock.Delta / seconds, 1) : 1;
            step(progress * progress * (3 - 2 * progress));
            yield return Wait.Frame;
        }
    }
}
