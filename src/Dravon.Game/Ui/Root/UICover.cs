namespace Dravon;

/// <summary>Enlarges an element that is drawn for the screen's column, so that it covers a wider window too.</summary>
public sealed class UICover : Script
{
    UIElement element = null!;

    protected override void OnCreated() => element = Get<UIElement>()!;

    /// <summary>Not by its root, which takes up a new width later in the step: parted clouds would flash at the sides.</summary>
    protected override void OnStep() => element.Scale = new(
        UIManager.AspectCorrecUIReferenceSize.Width / UIUtility.AdjustForDefinition(ProjectGlobals.UiReferenceWidth));
}
