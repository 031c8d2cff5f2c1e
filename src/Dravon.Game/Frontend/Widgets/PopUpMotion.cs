namespace Dravon;

/// <summary>How a small thing that is new on the screen draws the eye.</summary>
static class PopUpMotion
{
    const float Seconds = 0.3f;

    extension(UIElement element)
    {
        /// <summary>It grows to its full size, and a little beyond.</summary>
        /// <param name="from">The share of its size at which it begins.</param>
        public void PopUp(float from)
        {
            Tween.CancelAll(element.Host);
            Tween.Value(element.Host, from, 1, Seconds, size => element.Scale = new(size)).Ease(Ease.OutBack);
            element.Scale = new(from);
        }
    }
}
