using TutorialType = Dravon.UITutorialArrowHelpers.TutorialType;

namespace Dravon;

/// <summary>The hint or the lesson that the hand points for. When that is over, the hand goes.</summary>
/// <param name="Lesson">The id of its step; empty if nothing but a screen knows when it is over.</param>
public readonly record struct HandReason(TutorialType Hint, string? Lesson)
{
    public bool Holds => Hint != TutorialType.None
        ? UITutorialArrowHelpers.CurrentType == Hint
        : string.IsNullOrEmpty(Lesson) || !TutorialEventManager.Instance.IsComplete(Lesson);

    public static implicit operator HandReason(TutorialType hint) => new(hint, null);

    public static implicit operator HandReason(string? lesson) => new(TutorialType.None, lesson);
}
