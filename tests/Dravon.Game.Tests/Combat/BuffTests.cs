/*
 * Checks how equipped buffs reach stats, damage strings, skills and areas, by comparing the
 * results with worked numbers. The tests go through the shared BuffManager.Instance, whose
 * definitions must be set before a buff is equipped by its id, and Equip does both in that order.
 * Stats are then asked for by hash, while damage strings are extended first and resolved later,
 * when a DamageAttacker meets a DamageReceiver. Level events equip and clear buffs from outside,
 * so some tests broadcast them and look at the same manager again.
 */
using static Dravon.Cards.EquippedBuff;

namespace Dravon.Game.Tests;

public sealed class BuffTests : CoreTest
{
    static BuffManager Buffs => BuffManager.Instance;

    /// <summary>Defines and equips one buff for each effect, all on one stat and under one condition.</summary>
    static void Equip(string stat, string condition, params string[] effects)
    {
        // Replaces the whole catalogue, so ids from an earlier call can no longer be looked up.
        // The effect text doubles as the id, which lets the next step equip by the same strings
        // and in the same order.
        Buffs.Definitions = new BuffCatalog(Array.ConvertAll(effects, effect => new BuffDefinition
        {
            FriendlyID = effect,
            ModifyStat = [stat],
            Condition = [condition],
            Effect = [effect],
        }));
        Array.ForEach(effects, Buffs.EquipGeneralBuff);
    }

    /// <summary>
    /// The leading space in modifiers such as " tank_ON" separates them from what goes before, and
    /// an empty string gives a receiver with an element alone.
    /// </summary>
    static DamageReceiver Receiver(DamageElement element, string modifiers = "")
    {
        LocalData.Load("Boot1");
        var receiver = new DamageReceiver();
        receiver.ParseReceiver(element, modifiers);
        return receiver;
    }

    /// <summary>
    /// Each effect works on the result of the one before: 200 plus 10% is 220, less 30 is 190, but
    /// 200 less 30 is 170, plus 10% is 187. 5 less 8 stops at 0, so adding 4 gives 4 and not 1.
    /// "#3" sets the value outright, and "#much" has no number and leaves it alone.
    /// </summary>
    [Theory]
    [InlineData(200, "10% -30", 190)]
    [InlineData(200, "-30 10%", 187)]
    [InlineData(5, "-8 4", 4)] // never below 0 in between
    [InlineData(200, "%-10 #3", 3)]
    [InlineData(200, "#much", 200)]
    public void Buffs_act_in_their_order(float value, string effects, float buffed)
    {
        Equip("SquadHP", "", effects.Split(' '));

        Assert.Equal(buffed, Buffs.ModifyStat(value, BuffManager.SquadHPHash));
        // The buffs were equipped without the HeroAttribute source, so asking for that source
        // alone filters them out and the value comes back unchanged.
        Assert.Equal(value, Buffs.ModifyStat(value, BuffManager.SquadHPHash, sources: SourceType.HeroAttribute));
        Assert.Equal(value, Buffs.ModifyStat(value, BuffManager.ClipSizeHash));
    }

    /// <summary>
    /// The two flags are the answers for a RED receiver with turret_ON and for no receiver. Parts
    /// that ask about the receiver fail on null, while mission, random and HP parts can still hold.
    /// The random bounds are chosen so that the roll can't matter: it is below 101 and not above
    /// 100, whatever comes up.
    /// </summary>
    [Theory]
    [InlineData("ourElement=$RED", true, false)]
    [InlineData("squadElement=$GREEN", false, false)]
    [InlineData("squadElement=$RED&&turret_ON", true, false)]
    [InlineData("squadElement=$RED&&wall_ON", false, false)]
    [InlineData("wall_ON||Rand<%101", true, true)]
    [InlineData("Rand>%100||SquadAlive=$7", false, false)]
    [InlineData("squadRarity=$Common", true, false)]
    [InlineData("Mission=$PVP", true, true)]
    [InlineData("Mission=$PVE", false, false)]
    [InlineData("HP>%50", true, true)]
    public void A_stats_condition_asks_the_receiver_and_the_mission(string condition, bool holds, bool holdsForNobody)
    {
        var receiver = Receiver(DamageElement.RED, " turret_ON");
        receiver.OwnerFID = "squad0001_1_1";
        MissionManager.ActiveMissionInstance = new MissionInstance { IsPVPMission = true };

        Assert.Equal(holds, Buffs.CheckStatCondition(condition, receiver));
        Assert.Equal(holdsForNobody, Buffs.CheckStatCondition(condition, null));
    }

    /// <summary>
    /// Own +10 and the opponent's +10 make 120, as the second, identical opponent buff doesn't
    /// count again. forceOwn leaves the opponent out, giving 110. The building's own booster comes
    /// last: 120 plus 50% is 180, where boosting first would give 170.
    /// </summary>
    [Fact]
    public void A_defenders_stats_take_the_opponents_buffs_and_then_its_boosters()
    {
        Equip("BuildingHP", "", "10");
        Buffs.EquipOpponentBuff("10", null, SourceType.HeroAttribute);
        Buffs.EquipOpponentBuff("10", null, SourceType.HeroAttribute);
        var half = new BuffDefinition { ModifyStat = ["BuildingHP"], Effect = ["50%"] };
        List<EquippedBuff> boosts = [new("half", half, null, null, SourceType.BoosterBuilding)];
        var building = SceneObject.NewTemplate("Hut", null).Add<BuildingController>();
        building.Buffs.AddRange(boosts);

        Assert.Equal(120, Buffs.ModifyStat(100, BuffManager.BuildingHPHash));
        Assert.Equal(110, Buffs.ModifyStat(100, BuffManager.BuildingHPHash, forceOwn: true));
        Assert.Equal(180, Buffs.ModifyStat(100, BuffManager.BuildingHPHash, building: building));

        // Starting to load a level drops both the own and the opponent's buffs, so nothing carries
        // over and the stat is back at its plain 100.
        EventManager.BroadcastEvent("OnLevelLoadBegin", null);
        Assert.Equal(100, Buffs.ModifyStat(100, BuffManager.BuildingHPHash));
    }

    /// <summary>
    /// RED does 100 to PURPLE and 150 to GREEN, and the buff makes these 150 and 225. A condition
    /// that the weapon alone can settle is decided at once: the fragment is appended, or dropped
    /// for good. One that needs the receiver or the shot leaves the text as it is and raises only
    /// the hits that meet it.
    /// </summary>
    [Theory]
    [InlineData("", " ALL%+50", 150, 225)]
    [InlineData("Weapon=automatic", " ALL%+50", 150, 225)]
    [InlineData("EnemyWeap=assaultrifle", "", 100, 150)]
    [InlineData("receiverElement=$GREEN", "", 100, 225)]
    [InlineData("Weapon=automatic&&tank_ON&&Shotnum=%1", "", 150, 150)]
    public void A_fragment_joins_the_damage_string_now_or_waits_for_the_hit(
        string condition, string appended, float againstPurpleTank, float againstGreen)
    {
        var (purpleTank, green) = (Receiver(DamageElement.PURPLE, " tank_ON"), Receiver(DamageElement.GREEN));
        Equip("SquadAttack", condition, "ALL%+50");
        var weapon = new SceneObject("Rifle").Add<Weapon>();
        weapon.BindWeaponDB(new(new() { WeaponType = "AssaultRifle" }));
        var attacker = weapon.AttackDamageHandler = new DamageAttacker();

        var text = Buffs.ModifyDamageString("RED=100", BuffManager.SquadAttackHash, weapon, null);
        // The order matters: the text is parsed first, then the conditions that were held back,
        // and these are updated for the shot before a receiver is asked. The same attacker then
        // serves both receivers.
        attacker.ParseAttacker(text);
        attacker.ParseConditionStrings();
        attacker.UpdateConditions(0, Vector3.Zero, 0, -1, -1);

        Assert.Equal($"RED=100{appended}", text);
        Assert.Equal(
            (againstPurpleTank, againstGreen), (attacker.ApplyToReceiver(purpleTank), attacker.ApplyToReceiver(green)));
    }

    [Fact]
    public void Asking_for_a_stat_or_an_untouched_string_allocates_nothing()
    {
        var receiver = Receiver(DamageElement.RED);
        Equip("SquadHP", "squadElement=$RED||wall_ON", "10%", "5");
        var attacker = new DamageAttacker();
        attacker.ParseAttacker(DamageElement.GREEN, 5, "tank%+5");

        // Counts the bytes of this thread only. SquadHP has a buff whose condition needs
        // evaluating, whereas SquadAttack has none, so its string should come back untouched.
        long Allocated()
        {
            var before = GC.GetAllocatedBytesForCurrentThread();
            Buffs.ModifyStat(1, BuffManager.SquadHPHash, receiver);
            Buffs.ModifyDamageString("RED=1", BuffManager.SquadAttackHash, attacker);
            attacker.ApplyToReceiver(receiver);
            return GC.GetAllocatedBytesForCurrentThread() - before;
        }

        // The first round pays for one-time work such as filling caches; only the second is held
        // to zero.
        Allocated();
        Assert.Equal(0, Allocated());
    }

    /// <summary>
    /// Values are dealt in order, passive buffs first. The empty passive entry takes none, so a
    /// gets 1, b gets 2 and c gets 3. An empty active entry does take one: with " c" it uses up the
    /// 3, and c falls back on the 9 of its own definition. forceAlive removes the SquadAlive
    /// condition but not SquadActive, and the two passive tenses build no active buffs.
    /// </summary>
    [Theory]
    [InlineData("active", "c", false, "a1 SquadAlive=$7, b2 SquadAlive=$7, c3 SkillActive=$s")]
    [InlineData("area", " c", true, "a1 , b2 , c9 AreaActive=$s")] // the empty entry has used the last value
    [InlineData("activeThis", "c", true, "a1 , b2 , c3 SkillActive=$s&&SquadActive=$7")]
    [InlineData("passiveThis", "c", true, "a1 SquadActive=$7, b2 SquadActive=$7")]
    [InlineData("passive", "c", false, "a1 , b2 ")]
    public void A_skill_deals_its_values_to_its_buffs(string tense, string active, bool forceAlive, string expected)
    {
        Buffs.Definitions = new BuffCatalog([.. "abc".Select(id => new BuffDefinition
        {
            FriendlyID = $"{id}", Values = [9], ModifyStat = ["SquadHP"], Effect = [$"{id}[0]"],
        })]);
        var skill = new SquadSkillDefinition
        {
            FriendlyID = "s",
            Tense = tense,
            BuffValues = [1, 2, 3],
            PassiveBuffs = ["a", "", "b"],
            ActiveBuffs = active.Split(' '),
        };

        var built = Buffs.BuildSkillBuffs(skill, new MetaID("7"), forceAlive);

        Assert.Equal(expected, string.Join(", ", built.Select(buff => $"{buff.EffectSub[0]} {buff.ConditionSub[0]}")));
    }

    /// <summary>
    /// Sizes run from the centre to the edge, and the edge itself is outside: (3, 4) lies exactly 5
    /// away and is not in circle:5. Turned by a quarter, square:4:2 reaches 2 along x and 4 along
    /// z. One number serves both sides of a square, an unknown shape holds nothing, and a shape
    /// without a size gives no area at all.
    /// </summary>
    [Theory]
    [InlineData("circle:5", 4.9f, 0, true)]
    [InlineData("circle:5", 3, 4, false)]
    [InlineData("square:4:2", 1.9f, 3.9f, true)] // the effect is turned by a quarter
    [InlineData("square:4:2", 3.9f, 1.9f, false)]
    [InlineData("square:3", -2.9f, 2.9f, true)]
    [InlineData("star:5", 0, 0, false)]
    [InlineData("circle", 0, 0, null)]
    public void An_area_holds_what_is_within_its_edge(string shape, float x, float z, bool? inside)
    {
        var area = BuffArea.Parse("skill", shape, new Vector3(10, 0, 0));
        area?.Effect = new SceneObject("Area") { Transform = { EulerAngles = new Vector3(0, 90, 0) } };

        Assert.Equal(inside, area?.Contains(new Vector3(10 + x, 0, z)));
    }

    [Fact]
    public void A_level_equips_the_squad_that_was_chosen_and_the_front_end_takes_it_off()
    {
        LocalData.Load();
        // The card is looked up by its skill, not by a fixed id, so the test goes on working when
        // cards are renamed, as long as one has skillFocus as its sole initial skill.
        var member = CardDefinitionManager.Instance.CardDefinitions<SquadCardDefinition>()
            .First(definition => definition.InitialSkill is ["skillFocus"]);
        MissionManager.Instance.SelectedSquadCards.Add(
            new MetaCard { FID = $"{member.FriendlyID}_1_1", IID = new MetaID("7"), Buffs = [0] });

        // The list is fetched before the level is ready and is live: the same object fills up on
        // the event and is empty again after RefreshFrontendBuffs.
        var equipped = Buffs.GetBuffList("SquadAttack", forceOwn: false);
        EventManager.BroadcastEvent("OnLevelReady", null);

        // The member's own buff, picked by index 0 from ValidBuffs, comes before buffSquadAttack,
        // and only the latter is noted as a used ability.
        Assert.Equal([member.ValidBuffs![0], "buffSquadAttack"], equipped.Select(buff => buff.FriendlyID));
        Assert.Equal(["buffSquadAttack"], MissionManager.Instance.AbilitiesUsed);
        Buffs.RefreshFrontendBuffs();
        Assert.Empty(equipped);
    }
}
