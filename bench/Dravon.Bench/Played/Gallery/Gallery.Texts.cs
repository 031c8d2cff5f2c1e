using System.Reflection;

namespace Dravon.Bench;

sealed partial class Gallery
{
    static readonly FieldInfo Scale = typeof(UITextBlock).GetField("calculatedScale", BindingFlags.NonPublic | BindingFlags.Instance)!;
    readonly HashSet<string> told = [];

    void Texts(string what)
    {
        using var file = File.AppendText(Path.Combine(folder, "texts.tsv"));
        foreach (var block in SceneObject.All<UITextBlock>(inactive: false))
        {
            if (!block.GetIsVisibleInHierarchy() || block.LineInfo.Count == 0 || string.IsNullOrWhiteSpace(block.ConvertedText)
                || block.FontStyle.Alive?.ReadyFont(toDraw: false) is not { } font)
                continue;

            var fit = (float)Scale.GetValue(block)! / (block.FontScale * font.ScaleAdjustment);
            var (w, h) = (block.LineInfo.Max(line => line.Width), block.LineInfo.Sum(line => line.Height));
            var factor = block.Transform.ToWorld(new Vector3(0, 1, 0)).Y - block.Transform.ToWorld(default).Y;
            var line = block.LineInfo[0].Height * MathF.Abs(factor);
            var key = $"{block.Name}\t{block.ConvertedText.Replace('\n', '|')}";
            if (told.Add(key + fit.ToString("F1")))
                file.WriteLine($"{fit:F2}\t{line:F0}\t{w - block.RenderSize.Width:F0}\t{h - block.RenderSize.Height:F0}\t{block.LineInfo.Count}\t{visit}-{number:D2}\t{key}");
        }
    }
}
