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

    /// <summary>Of a line that has outgrown its room, the end shows.</summary>
    public static void KeepEndInView(this UISystemText line) => line.HorizontalAlignment =
        line.RenderSize.Width > line.Parent.Alive?.FinalRect.Width ? Alignment.Right : Alignment.Left;

    extension(XUIButton field)
    {
        /// <summary>The player types, and this is the text so far.</summary>
        public void OnOSKDisplayText(string text)
        {
            field.SetText(text);
            field.GetUISystemText().Alive?.KeepEndInView();
        }

        public void ShowFromStart(string text)
        {
            field.SetText(text);
            field.SetTextHorizontalAlignment(Alignment.Left);
        }
    }
}
