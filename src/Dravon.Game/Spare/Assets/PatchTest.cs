namespace Dravon;

/// <summary>A component without behaviour, for content that is changed only to try a patch.</summary>
public sealed class PatchTest : Script;
