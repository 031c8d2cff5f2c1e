namespace QOR;

/// <summary>Marks a root that may stay switched off when its scene has loaded.</summary>
public sealed class DisabledOnLoad : Script;
