using Alignment = Dravon.UIElement.HorizontalAlignmentType;

namespace Dravon;

/// <summary>What a button does that stands for a text which the player types.</summary>
static class TextFields
{
    /// <summary>Opens the keyboard for words in any case, held to the usual length of a word.</summary>
    public static void Edit(
        string text, int maxLength, OSKHelper.OSKDelegate display, OSKHelper.OSKDelegate finalise,
        OSKHelper.OSKDelegate reject, OSKHelper.OSKDelegate hide) => OSKHelper.Instance.BeginEdit(
        text, forceUpperCase: false, digitsOnly: false, maxLength,
        MetaConstsManager.MetaConsts.LanguageTextEntryMaxWordLength, display, finalise, reject, hide);

    extension(XUIButton field)
    {
        /// <summary>While it is being typed: the end of a long line stays in view.</summary>
        public void ShowTyped(string text)
        {
            field.SetText(text);
            if (field.GetUISystemText().Alive is { Parent: { } room } line)
                line.HorizontalAlignment = line.RenderSize.Width > room.FinalRect.Width ? Alignment.Right : Alignment.Left;
        }

        public void ShowFromStart(string text)
        {
            field.SetText(text);
            field.SetTextHorizontalAlignment(Alignment.Left);
        }
    }
}
