namespace Dravon;

/// <summary>The player's profile and cards, and the commands that change them.</summary>
public sealed partial class ProfileManager : MonoSingletonAuto<ProfileManager>;
