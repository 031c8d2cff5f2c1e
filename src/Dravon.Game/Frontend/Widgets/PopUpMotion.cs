namespace Dravon;

/// <summary>How a small thing that is new on the screen draws the eye.</summary>
static class PopUpMotion
{
    extension(UIElement element)
    {
        /// <summary>It comes to its full size, and a little beyond.</summary>
        /// <param name="from">The share of its size at which it begins.</param>
        public void PopUp(float from, float seconds = 0.3f, float delay = 0)
        {
            Tween.CancelAll(element.Host);
            Tween.Value(element.Host, from, 1, seconds, size => element.Scale = new(size)).Ease(Ease.OutBack).Delay(delay);
            element.Scale = new(from);
        }

        /// <summary>A new rank is stamped into its place.</summary>
        /// <param name="delay">Until whatever covers it has gone.</param>
        public void StampRank(float delay = 0)
        {
            Audio.Post("Hud/Skill_RankUp");
            element.PopUp(from: 2.2f, seconds: 0.6f, delay);
        }
    }
}
