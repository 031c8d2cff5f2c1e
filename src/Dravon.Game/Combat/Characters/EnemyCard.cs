using System.Text.RegularExpressions;

namespace Dravon;

/// <summary>One enemy of a deck: its kind, its strength, its weapons and how it acts.</summary>
public class EnemyCard : ItemCard
{
    static readonly Regex RxName = new(@"enemy:([^\|]+)"), RxWeapons = new(@"((\|WEP:([^\|]+)){1,100})");
    static readonly Regex RxHP = Field("H"), RxArmour = Field("ARM"), RxAggression = Field("AGG");
    static readonly Regex RxDPS = Field("DPS"), RxDPS2 = Field("DPS2"), RxDamage = Field("DMG");
    static readonly Regex RxEquipment = Field("EQP"), RxScale = Field("SC"), RxLevel = Field("LVL");
    static readonly Regex RxAI = Field("AI"), RxAIModifier = Field("AIMOD");
    static readonly Regex RxFrequency = Field("FRQ"), RxDefDeck = Field("DFDK");
    static readonly Regex RxConsume = Field("CNS"), RxConsumeCount = Field("CSC");

    static readonly DamageElement[] ColoursInNames =
        [DamageElement.BLUE, DamageElement.YELLOW, DamageElement.RED, DamageElement.GREEN, DamageElement.PURPLE];

    /// <summary>The id of its <see cref="EnemyDefinition"/>.</summary>
    public string Name = "";

    /// <summary>In percent.</summary>
    public float Aggression;

    /// <summary>Of the model; 0 for unscaled.</summary>
    public float Scale = 1;

    public int CharacterMask;
    public float DPSMin, DPSMax;
    public float HPMin, HPMax;
    public float Armour;
    public string Equipment = "";

    /// <summary>Added to the damage strings of its body and of its weapons.</summary>
    public string DamageReceiveString = "", DamageWeaponString = "";

    /// <summary>The name of a behaviour, and further actions with '>' in place of ':'.</summary>
    public string AiType = "", AiModifier = "";

    /// <summary>The deck that the data lists it in; buffs find it by that.</summary>
    public string DefDeck = "";

    /// <summary>The troop card that it stands for, if the island's owner has hired it.</summary>
    public string AttributeFID = "";

    /// <summary>After so many spawns it leaves its deck; 0 for never.</summary>
    public int ConsumeCount;

    /// <summary>The models for machines with little memory will do.</summary>
    public bool CanUseAltAssets;

    public List<string> WeaponIDs = [];

    /// <summary>A character takes one of these by chance.</summary>
    public List<string> ExpandedAIStrings = [];

    public string DefinitionString = "";

    int spawnCount;

    public EnemyCard()
    {
    }

    public EnemyCard(string enemyDef)
    {
        DefinitionString = enemyDef;
        BuildAttributes(enemyDef);
    }

    /// <summary>A copy that has never been spawned.</summary>
    public EnemyCard(EnemyCard src)
    {
        Frequency = src.Frequency;
        Name = src.Name;
        Level = src.Level;
        Aggression = src.Aggression;
        Scale = src.Scale;
        CharacterMask = src.CharacterMask;
        DPSMin = src.DPSMin;
        DPSMax = src.DPSMax;
        HPMin = src.HPMin;
        HPMax = src.HPMax;
        Armour = src.Armour;
        Equipment = src.Equipment;
        DamageReceiveString = src.DamageReceiveString;
        DamageWeaponString = src.DamageWeaponString;
        AiType = src.AiType;
        AiModifier = src.AiModifier;
        DefDeck = src.DefDeck;
        AttributeFID = src.AttributeFID;
        ConsumeCount = src.ConsumeCount;
        DefinitionString = src.DefinitionString;
        WeaponIDs = [.. src.WeaponIDs];
        ExpandedAIStrings = [.. src.ExpandedAIStrings];
    }

    /// <summary>An enemy of another kind with the values that the source was written with.</summary>
    public EnemyCard(EnemyCard src, string archetypeDef)
    {
        BuildAttributes(src.DefinitionString);
        Name = archetypeDef;
    }

    /// <summary>Chooses among the looks of its kind.</summary>
    public int Level { get; protected set; }

    public bool IsVehicle => DefDeck.Contains("vehicle");

    public bool IsMechWeapon => DefDeck.HasPrefix("mechweapon");

    public static float ApplyBuff(float src, float buff) => src + src * buff / 100;

    public static int ApplyLevelBuff(int src, int buff) => buff == EnemyBuffCard.KeepLevel ? src : buff;

    /// <summary>The first of two fields with one key holds; a missing or malformed one is 0 or empty.</summary>
    public void BuildAttributes(string enemyDef)
    {
        CharacterMask = 0;
        Name = ExtractString(enemyDef, RxName);
        Aggression = ExtractInt(enemyDef, RxAggression);
        Scale = ExtractFloat(enemyDef, RxScale);
        Frequency = ExtractFloat(enemyDef, RxFrequency) * 100;
        HPMin = HPMax = ExtractFloat(enemyDef, RxHP);
        Armour = ExtractFloat(enemyDef, RxArmour);
        DPSMin = ExtractFloat(enemyDef, RxDPS);
        DPSMax = ExtractFloat(enemyDef, RxDPS2) is > 0 and var upper ? upper : DPSMin;
        Equipment = ExtractString(enemyDef, RxEquipment);
        DamageWeaponString = ExtractString(enemyDef, RxDamage);
        DefDeck = ExtractString(enemyDef, RxDefDeck);
        Level = ExtractInt(enemyDef, RxLevel);
        ConsumeCount = ExtractInt(enemyDef, RxConsumeCount);
        if (ConsumeCount == 0 && ExtractInt(enemyDef, RxConsume) == 1)
            ConsumeCount = 1;

        var weapons = ExtractStringsRaw(enemyDef, RxWeapons).Split('|', StringSplitOptions.RemoveEmptyEntries);
        WeaponIDs = [.. weapons.Select(Pairs.Value)];

        AiType = ExtractString(enemyDef, RxAI);
        AiModifier = ExtractString(enemyDef, RxAIModifier);
        ExpandAIStrings();
    }

    public string GetPrimaryWeaponID() => WeaponIDs.FirstOrDefault("");

    /// <summary>With their sub-weapons, and without those that nothing defines.</summary>
    public List<string> GetAllWeaponIDs() =>
        [.. WeaponIDs.SelectMany(id => WeaponDatabase.GetWeaponByID(id)?.AllWeapons() ?? [])];

    public string GetEquipmentID() => Equipment;

    /// <summary>An unarmed enemy has the colour that its name tells, else red.</summary>
    public DamageElement GetColourFromPrimaryWeapon() =>
        WeaponDatabase.GetWeaponByID(GetPrimaryWeaponID())?.GetDamageElement()
        ?? ColoursInNames.FirstOrDefault(colour => Name.Contains(colour.ColourCode), DamageElement.RED);

    public string GetAnimSetFromPrimaryWeapon() => WeaponDatabase.GetWeaponByID(GetPrimaryWeaponID())?.AnimType ?? "";

    /// <returns>Whether the card must now leave its deck.</returns>
    public bool RegisterSpawn() => ++spawnCount >= ConsumeCount && ConsumeCount != 0;

    /// <returns>False if the buff is for another deck.</returns>
    public bool TryApplyBuffCard(EnemyBuffCard buff)
    {
        if (!buff.IsFor(DefDeck))
            return false;

        Frequency = ApplyBuff(Frequency, buff.Frequency);
        (HPMin, HPMax) = (ApplyBuff(HPMin, buff.HPMin), ApplyBuff(HPMax, buff.HPMax));
        (DPSMin, DPSMax) = (ApplyBuff(DPSMin, buff.DPSMin), ApplyBuff(DPSMax, buff.DPSMax));
        Armour = ApplyBuff(Armour, buff.Armour);
        Level = ApplyLevelBuff(Level, buff.Level);
        return true;
    }

    /// <summary>
    /// Its damage is written for the plain pattern of its weapon. What a building of a higher level fires in its place has
    /// more of the same shots.
    /// </summary>
    public void TakeLaterPattern(int buildingLevel)
    {
        if (WeaponDatabase.GetWeaponByID(GetPrimaryWeaponID())?.ProjectilePattern is not { Length: > 0 } pattern)
            return;

        var brains = AIBrainManager.Instance;
        var gain = brains.GetProjectilePatternShotsPerSecond(pattern, buildingLevel)
            / brains.GetProjectilePatternShotsPerSecond(pattern, 0);
        (DPSMin, DPSMax) = (DPSMin * gain, DPSMax * gain);
    }

    /// <summary>Parsed now, so that a spawn in the middle of a fight need not.</summary>
    void ExpandAIStrings()
    {
        var aiString = string.IsNullOrWhiteSpace(AiType) ? "" : AIBrainManager.PresetPrefix + AiType.ToLowerInvariant();
        if (!string.IsNullOrWhiteSpace(AiModifier))
            aiString += $" {AiModifier.Replace('>', ':')}";

        ExpandedAIStrings = [aiString];
        AIBrainManager.Instance.DecodeAIStrings(ExpandedAIStrings);
        ExpandedAIStrings.ForEach(AIBrainManager.Instance.CacheActionParameters);
    }
}
