using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

public sealed partial class WorldCheck
{
    const string DeckLine = "deck:";

    static readonly string[] KnownStats =
    [
        "BuildingATK", "SkillAttack", "SquadAttack", "MinefieldAttack", "SquadReceiver", "BuildingHP",
        "BoosterEfficiency", "SecondaryAttack", "EnemyAttack", "EnemyHealth", "EnemyArmour", "PVEMissionTime",
        "BuildTime", "BuildCost", "ScoutCost", "SquadHP", "ResearchCost", "ResearchTime", "AmmoCost", "TroopDonateCost",
        "PromotionCost", "PromotionTime", "Bombardment", "SquadROF", "EnemyROF", "EnemyFireChance", "ClipSize",
        "AbilityClipSize", "InfiniteAmmo", "BoostTroop", "BoostTroopRate", "XPBoost", "BoostTroopCount",
        "EnemyFireDelay", "VehicleHP", "VehicleATK", "MechHP", "GoldStorage", "OilStorage", "PinkStorage",
    ];

    [GeneratedRegex("(^|,)P:[1-9]|RD:[1-9]")]
    private static partial Regex WaveDelay { get; }

    [GeneratedRegex(@"(?:PRESET:|aiActionsPresets=)([^ :]+)")]
    private static partial Regex NamedBehaviours { get; }

    void CheckCombat()
    {
        var behaviours = CheckBehaviours();
        var weapons = CheckWeapons();
        var skins = CheckSkins();
        var kinds = Rows<EnemyKind>("EnemyDefsNew");
        foreach (var kind in kinds)
        {
            ExpectKnown([kind.AiString], behaviours.Contains, kind.FriendlyID, "behaviour");
            ExpectKnown(kind.Skins, skins.Contains, kind.FriendlyID, "skin");
        }

        var sets = Rows<DeckSet>("EnemyDecks");
        foreach (var set in sets)
            CheckDeckSet(set, kinds, weapons, behaviours);

        CheckDeckUsers(sets);
        CheckBuffs();
        var skills = CheckSkills();
        foreach (var member in cards.CardDefinitions<SquadCardDefinition>().Where(step => step.BaseID == null))
        {
            Expect(member.InitialWeapon is [_, ..], member, "it has no weapon");
            ExpectKnown(member.InitialWeapon, weapons.Contains, member, "weapon");
            ExpectKnown(member.InitialSkill, skills.Contains, member, "skill");
            Expect(kinds.Any(kind => kind.Skins.Contains(member.SkinID)), member, "no enemy kind wears its skin");
        }

        ExpectKnown(tunables.OnboardingDefaultSkins, skins.Contains, "onboardingDefaultSkins", "skin");
    }

    HashSet<string> CheckBehaviours()
    {
        var behaviours = Rows<Behaviour>("AIBehaviour");
        HashSet<string> keys = [.. behaviours.Select(behaviour => behaviour.AiKey)];
        foreach (var (key, text) in behaviours)
        {
            Expect(!key.Any(char.IsUpper), key, "a behaviour's key must be in lower case");
            Expect(
                !text.Contains("squadinactive") || !text.Contains("squadteleport"),
                key,
                "it both sleeps and teleports");
            ExpectKnown(
                NamedBehaviours.Matches(text).SelectMany(named => named.Groups[1].Value.Split(',')),
                keys.Contains,
                key,
                "behaviour");
        }

        return keys;
    }

    HashSet<string> CheckWeapons()
    {
        var shots = IDsOf("ProjectileDefs");
        var patterns = Rows<FirePattern>("ProjectilePatterns");
        foreach (var (preset, pattern) in patterns)
            Expect(pattern.Split('|').All(WaveDelay.IsMatch), preset, "one of its waves does not wait");

        var weapons = Rows<Weapon>("Weapons");
        foreach (var weapon in weapons)
        {
            var id = weapon.FriendlyID;
            var hasRhythm = weapon.BulletsPerSecond > 0 || !string.IsNullOrEmpty(weapon.ProjectilePattern);
            Expect(
                weapon is { BlastCount: >= 1, ClipCapacity: > 0 } && hasRhythm,
                id,
                "it needs a blast, a clip, and a rate or a pattern");
            Expect(
                DamageElementNames.FromName(weapon.ElementType) != DamageElement.Undefined,
                id,
                "its element is none of the five");
            ExpectKnown([weapon.ProjectileID], shots.Contains, id, "projectile");
            ExpectKnown(
                [weapon.ProjectilePattern],
                name => patterns.Any(known => known.PatternPreset == name),
                id,
                "pattern");
        }

        return [.. weapons.Select(weapon => weapon.FriendlyID)];
    }

    HashSet<string> CheckSkins()
    {
        var archetypes = IDsOf("CharacterArchetypes");
        var skins = Rows<Skin>("CharacterSkins");
        foreach (var (id, archetype) in skins)
            Expect(archetypes.Contains(archetype), id, $"there is no archetype \"{archetype}\"");
        return [.. skins.Select(skin => skin.FriendlyID)];
    }

    void CheckDeckSet(DeckSet set, EnemyKind[] kinds, HashSet<string> weapons, HashSet<string> behaviours)
    {
        Expect(
            set.Decks is [var first, ..] && first.HasPrefix(DeckLine),
            set.DeckSetID,
            "it must begin with a deck line");
        foreach (var line in set.Decks)
        {
            var where = $"{set.DeckSetID} \"{line}\"";
            if (line.HasPrefix(DeckLine))
            {
                Expect(line.Count(':') == 1, where, "a deck line holds one colon");
                continue;
            }

            var fields = line.Split('|').ToLookup(Pairs.Name, field => field[(field.IndexOf(':') + 1)..]);
            Expect(kinds.Any(kind => fields["enemy"].Contains(kind.FriendlyID)), where, "it names no enemy kind");
            Expect(IsPositive(fields["H"]) && IsPositive(fields["FRQ"]), where, "it needs health and weight");
            ExpectKnown([.. fields["WEP"], .. fields["EQP"]], weapons.Contains, where, "weapon");
            ExpectKnown(fields["AI"], behaviours.Contains, where, "behaviour");
        }

        static bool IsPositive(IEnumerable<string> values) =>
            float.TryParse(values.FirstOrDefault(), out var number) && number > 0;
    }

    void CheckDeckUsers(DeckSet[] sets)
    {
        var decks = sets.SelectMany(set => set.Names, (set, deck) => (set.DeckSetID, deck))
            .ToLookup(entry => entry.DeckSetID, entry => entry.deck);
        foreach (var building in cards.CardDefinitions<BuildingCardDefinition>())
        {
            var set = building.DeckSet();
            ExpectKnown([set], decks.Contains, building, "deck set");
            var used = building.EnemyDeckTargets().Where(deck => deck != "NONE" && !deck.Contains("runtime"));
            ExpectKnown(
                [.. used, .. Buffed(building.EnemyDeckBuffs())],
                decks[set].Contains,
                building,
                $"deck in {set}");
        }

        HashSet<string> all = [.. decks.SelectMany(set => set)];
        foreach (var attribute in cards.CardDefinitions<AttributeCardDefinition>())
            ExpectKnown(
                [.. attribute.EnemyDeckTargets(), .. Buffed(attribute.EnemyDeckBuffs)],
                all.Contains,
                attribute,
                "deck");

        static IEnumerable<string> Buffed(string[]? deckBuffs) =>
            (deckBuffs ?? []).Select(buff => buff.Split('|')[0].Replace(DeckLine, ""));
    }

    void CheckBuffs()
    {
        foreach (var buff in buffs.All)
        {
            var (id, entries) = (buff.FriendlyID, buff.ModifyStat?.Length);
            Expect(
                buff.Condition?.Length == entries && buff.Effect?.Length == entries,
                id,
                "its three lists differ in length");
            ExpectKnown(buff.ModifyStat, KnownStats.Contains, id, "stat");
            ExpectCards(buff.ProxyAttributes, id);

            var filled = new EquippedBuff(id, buff, null, "", EquippedBuff.SourceType.Test);
            Expect(
                !filled.EffectSub.Concat(filled.ConditionSub).Any(text => text.Contains('[')),
                id,
                "it has too few values");
        }
    }

    HashSet<string> CheckSkills()
    {
        var skills = Rows<Skill>("SquadSkills");
        foreach (var skill in skills)
        {
            ExpectBuffs([.. skill.ActiveBuffs ?? [], .. skill.PassiveBuffs ?? []], skill.FriendlyID);
            Expect(
                skill.RepeatDamageCount == 0 || skill.RepeatDamageInterval > 0,
                skill.FriendlyID,
                "repeated damage needs an interval");
        }

        return [.. skills.Select(skill => skill.FriendlyID)];
    }

    HashSet<string> IDsOf(string file) => [.. Rows<Named>(file).Select(row => row.FriendlyID)];

    sealed record Named(string FriendlyID);

    sealed record Behaviour(string AiKey, string AiString);

    sealed record FirePattern(string PatternPreset, string Pattern);

    sealed record Skin(string FriendlyID, string ArchetypeID);

    sealed record Weapon(
        string FriendlyID, string? ElementType, string? ProjectileID, string? ProjectilePattern, int BlastCount,
        int ClipCapacity, float BulletsPerSecond);

    sealed record Skill(
        string FriendlyID, string[]? ActiveBuffs, string[]? PassiveBuffs, int RepeatDamageCount,
        float RepeatDamageInterval);

    sealed record EnemyKind(string FriendlyID, string? AiString, string[]? AssetInfoLevelsH)
    {
        public IEnumerable<string> Skins =>
            (AssetInfoLevelsH ?? [])
                .Select(level => level.Split(':'))
                .Where(parts => parts is [_, "SK", _])
                .Select(parts => parts[2]);
    }

    sealed record DeckSet(string DeckSetID, string[] Decks)
    {
        public IEnumerable<string> Names =>
            Decks.Where(line => line.HasPrefix(DeckLine)).Select(line => line[DeckLine.Length..]);
    }
}
