namespace Dravon;

// What screens ask about cards: the captain's level, colours, names, and which rewards are worth showing.
public static partial class MenuMode_Helpers
{
    const string HeroStem = "heroHero_1_";
    const string FirstHero = HeroStem + "1";
    const string ActiveBackpackKey = "UI_HERO_activeBackpack";
    const int LastBackpack = 2;

    public static readonly Colour ColourElementRed = Colour.FromBytes(252, 0, 62);
    public static readonly Colour ColourElementGreen = Colour.FromBytes(0, 203, 138);
    public static readonly Colour ColourElementBlue = Colour.FromBytes(98, 174, 244);
    public static readonly Colour ColourElementPurple = Colour.FromBytes(155, 110, 232);
    public static readonly Colour ColourElementYellow = Colour.FromBytes(255, 215, 90);

    /// <summary>What was gained, on navy.</summary>
    public static readonly Colour ColourGain = Colour.FromBytes(155, 223, 18);

    /// <summary>What was lost, or runs out. A pure red is too dark on navy and on dark edges.</summary>
    public static readonly Colour ColourLoss = Colour.FromBytes(255, 122, 102);

    /// <summary>Climbs from that level for as long as the XP pays.</summary>
    /// <param name="required">The cost of the next level; 0 at the top.</param>
    public static void GetXPProgress(
        string? heroID, long xp, out int level, out long progress, out int required, out Colour colour)
    {
        (level, progress, required, colour) = (0, 0, 0, Colour.Magenta);
        if (Hero(heroID) is not { } hero)
            return;

        foreach (var (next, cost) in LevelsAbove(hero))
        {
            if (xp < cost)
            {
                required = cost;
                break;
            }

            xp -= cost;
            hero = next;
        }

        (level, progress, colour) = (hero.Level, xp, LevelColour(hero));
    }

    public static void GetXPProgress(
        long totalXP, out int level, out long progress, out int required, out Colour colour) =>
        GetXPProgress(FirstHero, totalXP, out level, out progress, out required, out colour);

    public static void GetXPProgress(long totalXP, out int level, out float normalisedProgress, out Colour colour)
    {
        GetXPProgress(totalXP, out level, out var progress, out var required, out colour);
        normalisedProgress = Normalise(progress, required);
    }

    public static int GetXPProgressAsLevel(long totalXP)
    {
        GetXPProgress(totalXP, out var level, out _, out _);
        return level;
    }

    public static void GetXPProgressColour(int level, out Colour colour) =>
        colour = LevelColour(Hero(HeroStem + level));

    /// <summary>Counts the levels that the player has earned and not yet been given.</summary>
    public static void GetHeroXPProgress(out int level, out long progress, out int required, out Colour colour) =>
        GetXPProgress(
            HeroCardDefinition.GetHeroCard()?.FID, ProfileManager.Instance.CachedXP,
            out level, out progress, out required, out colour);

    public static void GetHeroXPProgress(out int level, out float normalisedProgress, out Colour colour)
    {
        GetHeroXPProgress(out level, out var progress, out var required, out colour);
        normalisedProgress = Normalise(progress, required);
    }

    public static int GetHeroLevel()
    {
        GetHeroXPProgress(out var level, out _, out _);
        return level;
    }

    /// <returns>All the XP that the player has ever earned.</returns>
    public static long GetHeroXP()
    {
        long total = ProfileManager.Instance.CachedXP;
        if (HeroCardDefinition.GetHeroCard() is not { } card || Hero(FirstHero) is not { } hero)
            return total;

        foreach (var (next, cost) in LevelsAbove(hero))
        {
            if (hero.FriendlyID == card.FID)
                break;

            total += cost;
            hero = next;
        }

        return total;
    }

    public static bool ShouldShowCard(MetaCard? card, IEnumerable<string>? forceIn = null) =>
        ShouldShowCard(card?.FID, forceIn);

    /// <summary>Whether a reward is shown to the player, or only booked.</summary>
    /// <param name="forceIn">Beginnings of ids that the usual filter shall let pass.</param>
    public static bool ShouldShowCard(string? friendlyID, IEnumerable<string>? forceIn = null)
    {
        if (string.IsNullOrEmpty(friendlyID)
            || CardDefinitionManager.Instance.CardDefinition(Pairs.Name(friendlyID))?.CardType
                is not (CardTypes.Commodity or CardTypes.Hero or CardTypes.HeroItem or CardTypes.Squad))
            return false;

        var tunables = MetaConstsManager.MetaConsts;
        if (Matches(tunables.FilterRewardCards_ForceOut))
            return false;

        return Matches(tunables.FilterRewardCards_ForceIn) || Matches(forceIn) || !Matches(tunables.FilterRewardCards);

        bool Matches(IEnumerable<string>? prefixes) =>
            prefixes?.Any(prefix => friendlyID.StartsWith(prefix, StringComparison.Ordinal)) ?? false;
    }

    /// <returns>Undefined if the id names no weapon.</returns>
    public static DamageElement GetWeaponDamageType(string? weaponID) =>
        WeaponDatabase.GetWeaponByID(weaponID)?.GetDamageElement() ?? DamageElement.Undefined;

    public static void GetDamageSpriteAndColour(DamageElement element, out string sprite, out Colour colour) =>
        (sprite, colour) = element switch
        {
            DamageElement.RED => ("Icon_Skill_Flame", ColourElementRed),
            DamageElement.GREEN => ("Icon_Skill_Heavy", ColourElementGreen),
            DamageElement.BLUE => ("Icon_Skill_Light", ColourElementBlue),
            DamageElement.PURPLE => ("Icon_Skill_AntiArmour", ColourElementPurple),
            DamageElement.YELLOW => ("Icon_Skill_Explosives", ColourElementYellow),
            _ => ("Icon_ATK", Colour.White),
        };

    public static string GetDamageTypeAsString(DamageElement element) => element.ToString();

    public static string GetRankName(int rankIndex, int highestRank = -1) =>
        TextManager.Msg(highestRank != -1 && rankIndex == highestRank ? "RANKNAME_MAX" : $"RANKNAME_{rankIndex}");

    public static string GetRarityName(CardRarity rarity) => TextManager.Msg($"RARITYNAME_{(int)rarity}");

    /// <returns>White if the tunables name no colours.</returns>
    public static Colour GetAbilityCardMasteryColor(int masteryIndex)
    {
        var channels = MetaConstsManager.MetaConsts.AbilityCardMasteryColours;
        if (channels is not { Length: >= 3 })
            return Colour.White;

        var red = 3 * Math.Clamp(masteryIndex, 0, channels.Length / 3 - 1);
        return Colour.FromBytes(channels[red], channels[red + 1], channels[red + 2]);
    }

    /// <summary>Whether the player must be told that they own too many cards. The game sets no limit.</summary>
    public static bool CheckCardLimits() => false;

    /// <summary>Where a reward from the inbox is reported. No statistic counts those.</summary>
    public static void RecordAnalyticsForCardReward(string friendlyID, string reason, string sourceID)
    {
    }

    /// <summary>Every squad card that the player owns is at their call.</summary>
    public static bool GetCardIsInSquad(MetaCard card) => true;

    public static int GetActiveBackpackIndex() =>
        Math.Clamp(PlayerPrefsHelper.ReadInt(ActiveBackpackKey), 0, LastBackpack);

    public static void SetActiveBackpackIndex(int index) =>
        PlayerPrefsHelper.WriteInt(ActiveBackpackKey, Math.Clamp(index, 0, LastBackpack));

    static HeroCardDefinition? Hero(string? friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<HeroCardDefinition>(friendlyID);

    static Colour LevelColour(HeroCardDefinition? hero) =>
        hero?.LevelColour is [var red, var green, var blue, ..] ? Colour.FromBytes(red, green, blue) : Colour.Magenta;

    static float Normalise(long progress, int required) => required == 0 ? 1 : (float)progress / required;

    /// <summary>Each with the XP that it costs. It ends where the chain is broken, or would run in a circle.</summary>
    static IEnumerable<(HeroCardDefinition Next, int Cost)> LevelsAbove(HeroCardDefinition hero)
    {
        HashSet<HeroCardDefinition> climbed = [hero];
        while (Hero(hero.LevelUpID) is { } next && climbed.Add(next))
        {
            var (experience, cost) = Array.Find(hero.LevelUpCost, price => price.Commodity == Commodities.XP);
            if (experience == null || cost < 0)
                yield break;

            yield return (next, cost);
            hero = next;
        }
    }
}
