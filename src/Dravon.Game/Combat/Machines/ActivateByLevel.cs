namespace Dravon;

/// <summary>Shows one of several looks.</summary>
public sealed class ActivateByLevel : Script
{
    public int ActivationLevel;
    public List<SceneObject?> Levels = [];

    /// <param name="level">A negative one hides them all.</param>
    /// <returns>False, and nothing changes, for a level that it does not have.</returns>
    public bool SetActivationLevel(int level)
    {
        if (level >= Levels.Count)
            return false;

        ActivationLevel = level;
        for (var i = 0; i < Levels.Count; i++)
            Levels[i].Alive?.Active = i == level;
        return true;
    }
}
