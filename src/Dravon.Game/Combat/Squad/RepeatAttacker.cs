namespace Dravon;

/// <summary>A skill's damage that hits its target again and again.</summary>
public sealed partial class RepeatAttacker : Script;
