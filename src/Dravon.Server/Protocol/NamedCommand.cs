namespace Dravon.Server;

/// <summary>What the server does for one command. The class has the command's name, and is found by it.</summary>
/// <remarks>One instance serves all players, so it keeps nothing between two runs.</remarks>
public abstract class NamedCommand;
