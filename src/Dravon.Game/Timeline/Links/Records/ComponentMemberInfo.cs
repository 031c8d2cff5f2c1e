namespace QOR.PrefabLinkInternals;

/// <summary>One member's new value: a number itself, else its place in the link's stream or references.</summary>
public readonly record struct ComponentMemberInfo(int ComponentIndex, int PropertyPathReference, int ValueData);
