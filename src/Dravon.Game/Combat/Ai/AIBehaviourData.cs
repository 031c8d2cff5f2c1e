namespace Dravon;

/// <summary>An AI string that others can name with "PRESET:".</summary>
public sealed class AIBehaviourData
{
    /// <summary>In lower case, or it cannot be found.</summary>
    public string AiKey = "";

    public string AiString = "";
}
