namespace Dravon.Server;

/// <summary>Another server already serves the profiles of this data folder.</summary>
public sealed class ProfilesInUseException(string file, Exception inner)
    : IOException($"{file} is in use by another server.", inner);
