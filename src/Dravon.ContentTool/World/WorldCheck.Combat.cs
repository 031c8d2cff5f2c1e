using System.Text.RegularExpressions;

namespace Dravon.ContentTool;

public sealed partial class WorldCheck
{
    const string DeckLine = "deck:";
    const string SkinAsset = "SK:";

    static readonly string[] SkillTenses =
        ["active", "activeThis", "activeSwitch", "area", "passive", "passiveThis", "passiveAlive"];

    static readonly string[] ExtraEffects =
        ["SquadHealth", "DisableSkills", "ResetSkills", "ReviveSquad", "OwnerHealth", "AreaSquadHealth"];

    /// <summary>The hash of every stat that the game asks buffs about.</summary>
    static readonly HashSet<int> KnownStats =
    [
        .. typeof(BuffManager).GetFields().Where(stat => stat.IsStatic).SelectMany(stat => stat.GetValue(null) switch
        {
            int hash => [hash],
            Dictionary<string, int> byColour => byColour.Values,
            _ => Enumerable.Empty<int>(),
        }),
        .. new[] { Commodities.Gold, Commodities.Oil, Commodities.Elixir }.Select(Stats.StorageOf),
    ];

    [GeneratedRegex("(^|,)P:[1-9]|RD:[1-9]")]
    internal static partial Regex WaveDelay { get; }

    [GeneratedRegex(@"(?:PRESET:|aiActionsPresets=)([^ :]+)")]
    internal static partial Regex NamedBehaviours { get; }

    void CheckCombat()
    {
        var behaviours = CheckBehaviours();
        var weapons = CheckWeapons();
        var skins = CheckSkins();
        var kinds = Rows<EnemyDefinition>("EnemyDefsNew");
        foreach (var kind in kinds)
        {
            ExpectKnown([kind.AiString], behaviours.Contains, kind.FriendlyID, "behaviour");
            ExpectKnown(SkinsOf(kind), skins.Contains, kind.FriendlyID, "skin");
        }

        var sets = Rows<EnemyDeckSet>("EnemyDecks");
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
            Expect(kinds.Any(kind => SkinsOf(kind).Contains(member.SkinID)), member, "no enemy kind wears its skin");
        }

        ExpectKnown(tunables.OnboardingDefaultSkins, skins.Contains, "onboardingDefaultSkins", "skin");
    }

    HashSet<string> CheckBehaviours()
    {
        var behaviours = Rows<AIBehaviourData>("AIBehaviour");
        HashSet<string> keys = [.. behaviours.Select(behaviour => behaviour.AiKey)];
        foreach (var behaviour in behaviours)
        {
            var (key, text) = (behaviour.AiKey, behaviour.AiString);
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

            var actions = text.Split(' ', '|').Where(token => !token.HasPrefix(AIBrainManager.PresetPrefix));
            ExpectKnown(actions.Select(Pairs.Name), AIBrainManager.IsActionKey, key, "action");
        }

        return keys;
    }

    HashSet<string> CheckWeapons()
    {
        var shots = Rows<ProjectileManager.ProjectileDef>("ProjectileDefs").Select(shot => shot.FriendlyID).ToHashSet();
        var patterns = Rows<ProjectilePattern>("ProjectilePatterns");
        foreach (var (name, pattern) in patterns.Select(preset => (preset.PatternPreset, preset.Pattern)))
        {
            Expect(pattern.Split('|').All(WaveDelay.IsMatch), name, "a wave does not wait");
            ExpectKnown(pattern.Split(',', '|'), BulletPattern.IsItem, name, "pattern item");
        }

        var weapons = Rows<WeaponDatabase.WeaponDBItem>("Weapons");
        foreach (var weapon in weapons)
        {
            var id = weapon.FriendlyID ?? "a weapon without an id";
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

        return [.. weapons.Select(weapon => weapon.FriendlyID ?? "")];
    }

    HashSet<string> CheckSkins()
    {
        var archetypes = Rows<CharacterArchetypeDefinition>("CharacterArchetypes");
        var skins = Rows<CharacterSkinDefinition>("CharacterSkins");
        var colours = Rows<CharacterSkinColoursDefinition>("CharacterSkinColours");
        foreach (var skin in skins)
        {
            Expect(
                archetypes.Any(archetype => archetype.FriendlyID == skin.ArchetypeID),
                skin.FriendlyID,
                $"there is no archetype \"{skin.ArchetypeID}\"");
            Expect(
                colours.Any(set => set.FriendlyID == skin.ColourSet),
                skin.FriendlyID,
                $"there is no colour set \"{skin.ColourSet}\"");
        }

        return [.. skins.Select(skin => skin.FriendlyID)];
    }

    void CheckDeckSet(EnemyDeckSet set, EnemyDefinition[] kinds, HashSet<string> weapons, HashSet<string> behaviours)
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

            var fields = line.Split('|').ToLookup(Pairs.Name, Pairs.Value);
            var enemy = fields["enemy"].FirstOrDefault();
            Expect(kinds.Any(kind => kind.FriendlyID == enemy), where, $"there is no enemy \"{enemy}\"");
            Expect(IsPositive(fields["H"]) && IsPositive(fields["FRQ"]), where, "it needs health and weight");
            ExpectKnown([.. fields["WEP"], .. fields["EQP"]], weapons.Contains, where, "weapon");
            ExpectKnown(fields["AI"], behaviours.Contains, where, "behaviour");
        }

        static bool IsPositive(IEnumerable<string> values) =>
            float.TryParse(values.FirstOrDefault(), out var number) && number > 0;
    }

    void CheckDeckUsers(EnemyDeckSet[] sets)
    {
        var decks = sets
            .SelectMany(
                set => EnemyManager.TokenizeEnemyDeck(set.Decks, "enemy", 0).Keys,
                (set, deck) => (set.DeckSetID, deck))
            .ToLookup(entry => entry.DeckSetID, entry => entry.deck);
        foreach (var building in cards.CardDefinitions<BuildingCardDefinition>())
        {
            var set = building.DeckSet();
            ExpectKnown([set], decks.Contains, building, "deck set");
            var used = building.EnemyDeckTargets().Where(deck => deck != "NONE" && !deck.Contains("runtime"));
            ExpectKnown(used, decks[set].Contains, building, $"deck in {set}");
            ExpectKnown(
                Buffed(building.EnemyDeckBuffs()),
                buff => decks[set].Any(deck => buff == deck || buff == FriendlyIDs.Base(deck)),
                building,
                $"deck in {set}");
        }

        HashSet<string> all = ["NONE", .. decks.SelectMany(set => set)];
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
            ExpectKnown(buff.ModifyStat, stat => KnownStats.Contains(Stats.Hash(stat)), id, "stat");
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
        var skills = Rows<SquadSkillDefinition>("SquadSkills");
        foreach (var skill in skills)
        {
            ExpectBuffs([.. skill.ActiveBuffs, .. skill.PassiveBuffs, .. skill.PassiveThisBuffs], skill.FriendlyID);
            Expect(
                skill.RepeatDamageCount == 0 || skill.RepeatDamageInterval > 0,
                skill.FriendlyID,
                "repeated damage needs an interval");
            CheckSkillWords(skill);
        }

        return [.. skills.Select(skill => skill.FriendlyID)];
    }

    /// <summary>A raid passes over a word that it does not know, and the skill would just do less.</summary>
    void CheckSkillWords(SquadSkillDefinition skill)
    {
        var id = skill.FriendlyID;
        ExpectKnown([skill.Tense], SkillTenses.Contains, id, "tense");
        ExpectKnown(skill.Targets, target => target is "enemy" or "building" or "squad", id, "target");
        ExpectKnown(skill.ExtraEffects.Select(Pairs.Name), ExtraEffects.Contains, id, "extra effect");
        ExpectKnown([skill.ActivationCondition], condition => condition == "currentSquad", id, "condition");
        ExpectKnown([skill.DamageElement], name => DamageElementNames.FromName(name) != DamageElement.Undefined, id, "element");
        ExpectTexts([$"CTITLE_{id}", $"SKILLDESC_{id}"], id);
        Expect(
            skill.Uses < 2 || texts.GetValueOrDefault($"SKILLDESC_{id}", "<ATKCOUNT>").Contains("<ATKCOUNT>"),
            id,
            "its text does not say how often it works in a raid");
        ExpectTexts([skill.Category.Length > 0 ? $"SKILLCATEGORY_{skill.Category}" : null], id);
        Expect(
            skill.Tense != "area" || BuffArea.Parse(id, skill.AreaType, default) is { AreaType: "circle" or "square" },
            id,
            "its area needs a shape and a size");
    }

    static IEnumerable<string> SkinsOf(EnemyDefinition kind) =>
        kind.BuildAssetInfoLevels(kind.AssetInfoLevelsH)
            .Concat(kind.BuildAssetInfoLevels(kind.AssetInfoLevelsL))
            .Where(asset => asset.HasPrefix(SkinAsset))
            .Select(asset => asset[SkinAsset.Length..])
            .Distinct();
}
