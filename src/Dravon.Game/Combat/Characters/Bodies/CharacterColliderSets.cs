namespace Dravon;

/// <summary>Names the hit shapes that fit a rig.</summary>
public sealed class CharacterColliderSets : Script
{
    public CharacterColliderSetup? CollidersHigh;
}
