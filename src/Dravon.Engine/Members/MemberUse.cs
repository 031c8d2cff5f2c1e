namespace Dravon.Engine;

/// <summary>What a name is looked up for.</summary>
public enum MemberUse
{
    /// <summary>To build an object: authored members only, written to their storage so that no setter runs.</summary>
    Authored,

    /// <summary>To change a living object: a property first, then a field.</summary>
    Live,

    /// <summary>A field of any visibility, but no private one of a base class.</summary>
    Field,
}
