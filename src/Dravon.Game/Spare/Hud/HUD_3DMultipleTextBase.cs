/*
 * Compares its texts with a copy of those last written to tell whether they changed, and
 * HandleStringChange then writes them to the blocks and renews that copy.
 */
namespace Dravon;

/// <summary>One text for each block below the element, in their order.</summary>
public sealed class HUD_3DMultipleTextBase : HUD_3DTextBase
{
    public string[] TextStrings = [];

    string[] previousTextStrings = [];

    protected override bool TextChanged => !TextStrings.AsSpan().SequenceEqual(previousTextStrings);

    public void SetText(int index, string text, bool forceUpdate)
    {
        // The index must lie within the array, which does not grow.
        TextStrings[index] = text;
        if (forceUpdate)
            HandleStringChange();
    }

    public override void HandleStringChange()
    {
        // A true copy, since SetText changes the array in place and a shared one would always seem
        // unchanged.
        previousTextStrings = [.. TextStrings];
        // Surplus blocks or texts are left alone.
        foreach (var (block, text) in Host.AllBelow<UITextBlockCustom>().Zip(TextStrings))
        {
            block.Text = text;
            Recolour(block);
            if (UseColors)
                block.Refresh();
        }

        StringChanged();
    }
}
