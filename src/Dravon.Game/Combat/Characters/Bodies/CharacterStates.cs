namespace Dravon;

/// <summary>The basic ways in which a character moves.</summary>
public static class CharacterStates
{
    public const int Idle = 0, Walk = 1, Jump = 2, Count = 3;

    public static string ToString(int state) => state switch
    {
        Idle => "IDLE",
        Walk => "WALK",
        Jump => "JUMP",
        _ => "UNKNOWN",
    };
}
