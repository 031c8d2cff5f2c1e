/*
 * Ties the buttons of the options' link pages to web addresses and hides those that have nothing
 * to open. BindLink, called from a page's Bind, stores an element with a test, and OnBegin applies
 * the tests at each visit. Addresses are passed as functions, so the test and the click read the
 * tunables of that moment. The help page also shows the version and the player's ID, and fills the
 * same facts into the support link.
 */
using System.Net;

namespace Dravon;

public sealed partial class MenuMode_Options
{
    /// <summary>A page of buttons that open the tunables' addresses. One without an address is hidden.</summary>
    public abstract class PageOfLinks : PageBase
    {
        /// <summary>
        /// Filled during Bind, so HasLinks is false before the page is bound.
        /// </summary>
        readonly List<(UIElement Element, Func<bool> IsOffered)> links = [];

        public bool HasLinks => links.Exists(link => link.IsOffered());

        public override void OnBegin() => links.ForEach(link => link.Element.SetShown(link.IsOffered()));

        /// <param name="address">With "{language}" for the code of the player's, if each language has a page.</param>
        /// <param name="maskBit">For a button in a row of its own, which this bit of the tunables' mask offers.</param>
        protected void BindLink(string name, Func<string> address, int? maskBit = null)
        {
            var button = BindButton($"Button: {name}", () => MenuMode_Helpers.ViewWebPage(
                address().Replace("{language}", LanguageManager.GetLanguageCode(LanguageManager.GameLanguage))));
            // With a mask bit the whole row is hidden, without one just the button. A mask of 5
            // has bits 0 and 2 set, which offers FAQ and ReportIssue and hides Forum and Updates.
            // An empty address hides the link whatever the mask says.
            links.Add((
                maskBit == null ? button.GetUIButton()! : UiRoot.Host.Need<UIElement>($"Grid: {name}"),
                () => address().Length > 0
                    && (maskBit == null || (Tunables.OptionsHAS_VisibilityMask >> maskBit & 1) != 0)));
        }
    }

    /// <summary>Where to read and ask about the game, and what to quote then.</summary>
    public sealed class PageHelp : PageOfLinks
    {
        public static string GetVersionText()
        {
            var server = ServerDataManager.Instance.MetaServer switch
            {
                MetaServers.GAEInternalDevelopment => "IntDev",
                MetaServers.GAEExternalDemo => "ExtDem",
                MetaServers.GAEExternalQA => "ExtQA",
                MetaServers.GAEExternalProduction => "P",
                MetaServers.GAEExternalStaging => "ExtStg",
                _ => "?",
            };
            // The two capability levels stand side by side without a separator. The support link
            // carries this same text, so a change here changes what the help desk receives.
            return $"{QORAnalyticsManager.BundleVersion}-{GlobalVersion.Version}-{server} : " +
                $"{DeviceSettings.DeviceCapsMemLevel}{DeviceSettings.DeviceCapsPerfLevel}";
        }

        public static string GetExternalProviderText() => $"A: {(int)QORAdManager.Instance.AdNetwork}";

        /// <summary>
        /// Null becomes an empty value. A space is encoded as a plus sign, as in form data.
        /// </summary>
        public static string EscapeURL(string? text) => WebUtility.UrlEncode(text ?? "");

        /// <summary>Fills in a help desk's form, and seals the link with a check value.</summary>
        public static string GetSupportLink(string template)
        {
            (string Gap, string? Value)[] facts =
            [
                ("<DEVICETYPE>", QORAnalyticsManager.DeviceType), ("<LANGUAGE>", TextManager.GetLanguage()),
                ("<OSVERSION>", Machine.System), ("<PLAYERID>", Profile.AdminID),
                ("<UTCTIME>", Clock.UtcNow.ToString("yyyy-MM-dd HH:mm:ss")), ("<VERSION>", GetVersionText()),
                ("<EXTERNAL>", GetExternalProviderText()), ("<COUNTRY>", LanguageManager.SystemCountryCode),
                ("<PLATFORM>", QORAnalyticsManager.GetOsType),
            ];
            // Values are escaped one by one before they go in, so that an ampersand within one
            // does not split the query. A gap that the template lacks is passed over.
            var link = facts.Aggregate(template, (text, fact) => text.Replace(fact.Gap, EscapeURL(fact.Value)));
            // The sum runs over the finished link with the HASH gap still in it, so it must come
            // after the other gaps are filled. Each letter is added to 31 times the sum so far,
            // wrapping at 32 bits: "ab" gives 97 * 31 + 98 = 3105.
            return link.Replace("<HASH>", $"{link.Aggregate(0u, (hash, letter) => unchecked(hash * 31 + letter))}");
        }

        public override void Bind(UIElement root)
        {
            base.Bind(root);
            BindLink("FAQ", () => Tunables.OptionsURL_FAQ, maskBit: 0);
            BindLink("Forum", () => Tunables.OptionsURL_Forums, maskBit: 1);
            // An empty template stays empty in GetSupportLink, so this button is hidden like the
            // others when no address is set.
            BindLink("ReportIssue", () => GetSupportLink(Tunables.OptionsURL_ZenDeskReport), maskBit: 2);
            BindLink("Updates", () => Tunables.OptionsURL_Updates, maskBit: 3);
            BindButton("Button: Legal", () => MenuController.TransitionToMode(MenuModes.OptionsLegal));
            BindLink("PrivacyPolicy", () => Tunables.OptionsURL_PrivacyPolicy);
            BindLink("TermsOfService", () => Tunables.OptionsURL_TermsOfService);
        }

        public override void OnBegin()
        {
            // The base shows or hides the links; without this call the tests would not be applied
            // on this page.
            base.OnBegin();
            var inviteCode = Profile.GetProfile().IsAdministrator ? $" (IID:{Profile.InviteID})" : "";
            UiRoot.Host.Need<UITextBlock>("TextBlock: PlayerUID").Text = Profile.AdminID + inviteCode;
            UiRoot.Host.Need<UITextBlock>("TextBlock: Version").Text = GetVersionText();
            UiRoot.Host.Need<UITextBlock>("TextBlock: External").Text = GetExternalProviderText();
        }
    }

    /// <summary>Where the game's players meet.</summary>
    public sealed class PageSocial : PageOfLinks
    {
        public override void Bind(UIElement root)
        {
            base.Bind(root);
            // The same address as Forum on the help page, but without a mask bit, so it is hidden
            // just when the address is empty.
            BindLink("Community", () => Tunables.OptionsURL_Forums);
            BindLink("Facebook", () => Tunables.OptionsURL_Facebook);
            BindLink("Instagram", () => Tunables.OptionsURL_Instagram);
            BindLink("Mobcrush", () => Tunables.OptionsURL_Mobcrush);
            BindLink("Twitch", () => Tunables.OptionsURL_Twitch);
            BindLink("Twitter", () => Tunables.OptionsURL_Twitter);
            BindLink("YouTube", () => Tunables.OptionsURL_YouTube);
        }
    }
}
