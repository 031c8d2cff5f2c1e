namespace Dravon;

/// <summary>One thing that a character can do. An AI string sets its fields by their names.</summary>
public abstract partial class AIAction;
