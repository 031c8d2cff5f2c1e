namespace Dravon;

/// <summary>What a button does that stands for a text which the player types.</summary>
static class TextFields
{
    /// <summary>Opens the keyboard for words in any case, held to the usual length of a word.</summary>
    public static void Edit(
        UISystemText? field, string text, int maxLength, OSKHelper.OSKDelegate display, OSKHelper.OSKDelegate finalise,
        OSKHelper.OSKDelegate reject, OSKHelper.OSKDelegate hide) => OSKHelper.Instance.BeginEdit(
        field, text, forceUpperCase: false, digitsOnly: false, maxLength,
        MetaConstsManager.MetaConsts.LanguageTextEntryMaxWordLength, display, finalise, reject, hide);
}
