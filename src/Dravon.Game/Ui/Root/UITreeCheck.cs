/*
 * Walks the elements below a given object and yields one message per mistake, judging each element
 * first by its children and then by what holds it. As an iterator it checks lazily, as the caller
 * enumerates.
 */
namespace Dravon;

/// <summary>Finds the mistakes in an authored screen that would leave elements unseen without a word.</summary>
public static class UITreeCheck
{
    public static IEnumerable<string> FindMistakes(SceneObject top)
    {
        foreach (var element in top.AllBelow<UIElement>())
        {
            // Only direct children count, and only active ones that carry an element themselves.
            var shown = element.Transform.Children()
                .Count(child => child.Host.Active && child.Get<UIElement>() != null);
            if (element is UIDecorator or UIControl && shown > 1)
                yield return $"{element} holds one child, not {shown}: put a UIGrid around them";

            var above = element.Transform.Parent.Alive?.Host;
            var holder = UIUtility.FindParentElement(above);
            if (above == null || holder == null)
                continue;

            // When the holder's object is not the direct parent, at least one plain object lies
            // between them.
            if (element is UIRoot { Passthrough: false } && above.Above<UIRoot>() != null)
                yield return $"{element} stands inside another root and must be passthrough";
            else if (holder.Host != above && holder is UIPanel or UIControl or UIRoot
                && above.Active && element.Host.Active)
                yield return $"{element} is not laid out: the plain object \"{above.Name}\" hides it from its parent";
        }
    }
}
