namespace Dravon.Util;

/// <summary>What a text in content or data can be the name of.</summary>
public enum NameKind
{
    /// <summary>A template, material, animation controller or any other file, by its path.</summary>
    Asset,
    Sprite,
    TextKey,
    Sound,
    Card,

    /// <summary>By its bare name.</summary>
    Scene,

    /// <summary>By the name of its root in a menu scene, without "UIRoot:".</summary>
    Dialog,

    /// <summary>A button, a text or any other part of a screen, by its name in a scene or a template.</summary>
    Element,

    /// <summary>A skill's effect, by its name among the game's resources.</summary>
    SpecialAttack,
}

/// <summary>
/// Marks a text, or a list of texts, that names something else, so that the content check can follow it. Paths that
/// begin with "Assets/" are followed without it.
/// </summary>
[AttributeUsage(AttributeTargets.Field | AttributeTargets.Property)]
public sealed class RefersToAttribute(NameKind kind) : Attribute
{
    public NameKind Kind => kind;
}
