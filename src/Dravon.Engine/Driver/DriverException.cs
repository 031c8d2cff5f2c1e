namespace Dravon.Engine;

/// <summary>A player could not have done what the script asks.</summary>
public sealed class DriverException(string message) : Exception(message);
