namespace Dravon;

/// <summary>The player's profile and cards, and the commands that change them.</summary>
public sealed partial class ProfileManager : MonoSingletonAuto<ProfileManager>
{
    /// <summary>Empty until the player has logged in.</summary>
    public MetaID GetUID() => MetaID.None;
}
