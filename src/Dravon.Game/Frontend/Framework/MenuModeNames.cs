namespace Dravon;

/// <summary>How timelines, events and analytics spell the screens.</summary>
public static class MenuModeNames
{
    extension(MenuModes mode)
    {
        /// <summary>"mainMenu", but "VIP". A number that is no screen stays a number.</summary>
        public string ContentName
        {
            get
            {
                var name = mode.ToString();
                var keepsCapital =
                    mode is MenuModes.VIP or MenuModes.Offer or MenuModes.QuestEvent || name.Contains('_');
                return keepsCapital ? name : char.ToLowerInvariant(name[0]) + name[1..];
            }
        }
    }
}
