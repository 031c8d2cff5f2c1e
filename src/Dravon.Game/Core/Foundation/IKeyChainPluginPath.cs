namespace Dravon;

/// <summary>An asset that marks the folder of a platform's key chain for the tools that build a package.</summary>
public sealed class IKeyChainPluginPath : DataAsset;
