using Visibility = Dravon.UIElement.VisibilityType;

namespace Dravon;

/// <summary>Short ways to show and hide elements.</summary>
public static class UIElementExtensions
{
    extension(UIElement element)
    {
        /// <summary>Visible, or collapsed so that it takes no room.</summary>
        public void SetShown(bool shown) => element.Visibility = shown ? Visibility.Visible : Visibility.Collapsed;

        /// <summary>Visible, or hidden so that it keeps its room.</summary>
        public void SetDrawn(bool drawn) => element.Visibility = drawn ? Visibility.Visible : Visibility.Hidden;
    }

    extension(UIPanel panel)
    {
        /// <summary>Adds a copy of the template as the last child; none if the template is missing.</summary>
        public SceneObject? AddCopy(SceneObject? template)
        {
            var copy = template.Alive?.Copy();
            panel.AddChild(copy.Alive?.Get<UIElement>());
            return copy;
        }
    }

    extension(UIGrid grid)
    {
        /// <summary>Replaces the columns by ones that share the width in these proportions.</summary>
        public void SetStarColumns(params float[] weights)
        {
            var widths = Array.ConvertAll(weights, weight => new UIGridLength(weight, UIGridUnitType.Star));
            if (!widths.SequenceEqual(grid.ColumnDefinitions.Select(column => column.Width)))
                grid.ColumnDefinitions = [.. widths.Select(width => new UIGridColumn { Width = width })];
        }
    }
}
