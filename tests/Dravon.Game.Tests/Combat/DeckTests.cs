namespace Dravon.Game.Tests;

public sealed class DeckTests : CoreTest
{
    const string Kettle = "buildingGunKettle_3";

    static EnemyDeck Deck(bool shuffled, params string[] cards) => new("deck", cards, shuffled, false);

    static string Draw(ItemDeck deck, int count) =>
        string.Concat(Enumerable.Range(0, count).Select(_ => (deck.PullCard() as EnemyCard)?.Name ?? "-"));

    static MetaCard Building(string fid, string id, params string[] attributes) => new()
    {
        FID = fid,
        IID = new MetaID(id),
        X = [5],
        Y = [5],
        AssignedFIDs = attributes,
        AssignedAmmos = Array.ConvertAll(attributes, _ => BuildingAmmo.Full),
    };

    [Fact]
    public void A_card_is_read_from_its_line_and_raised_by_the_buffs_of_its_deck()
    {
        AIBrainManager.Instance.SetBehaviourPresets(new AIBehaviourData { AiKey = "rifleman", AiString = "fire" });
        string[] lines =
        [
            "enemy:lost", "deck:grunt", "deck:A:B",
            "enemy:soldierA|H:120|AGG:40|DPS:8|DPS2:12|FRQ:0.25|WEP:rifleA|WEP:pistolB|"
                + "AI:Rifleman|AIMOD:cover>min=2|CSC:3|WEP:late",
        ];

        var card = new EnemyCard(Assert.Single(Assert.Single(EnemyManager.TokenizeEnemyDeck(lines, "enemy", 2)).Value));

        Assert.Equal(
            ("soldierA", 120, 40, 25, 0), (card.Name, card.HPMax, card.Aggression, card.Frequency, card.Scale));
        Assert.Equal(["rifleA", "pistolB"], card.WeaponIDs);
        Assert.Equal(["fire cover:min=2 "], card.ExpandedAIStrings);
        Assert.Equal([false, false, true], [card.RegisterSpawn(), card.RegisterSpawn(), card.RegisterSpawn()]);
        Assert.False(card.TryApplyBuffCard(new EnemyBuffCard("deck:elite|H:50")));
        Assert.True(card.TryApplyBuffCard(new EnemyBuffCard("deck:grunt|H:50|DPS:10")));
        Assert.Equal((180, 8.8f, 13.2f, 2), (card.HPMax, card.DPSMin, card.DPSMax, card.Level));
    }

    [Theory]
    [InlineData("tankBLU", DamageElement.BLUE)]
    [InlineData("mech_RED_BLU", DamageElement.BLUE)]
    [InlineData("grunt", DamageElement.RED)]
    [InlineData("grunt_BLU|WEP:gun", DamageElement.PURPLE)]
    public void An_enemy_has_the_colour_of_its_weapon_or_else_of_its_name(string card, DamageElement colour)
    {
        WeaponDatabase.Load([new() { FriendlyID = "gun", ElementType = "PURPLE" }]);

        Assert.Equal(colour, new EnemyCard($"enemy:{card}").GetColourFromPrimaryWeapon());
    }

    [Fact]
    public void A_deck_is_drawn_in_turn_until_its_cards_are_used_up()
    {
        var deck = Deck(shuffled: false, "enemy:a", "enemy:b", "enemy:c");
        Assert.Equal("abcab", Draw(deck, 5));

        Assert.True(deck.ConsumeCard(deck.AllCards()[0]));
        Assert.Equal(("bcb", false), (Draw(deck, 3), deck.Consumed()));

        deck.ConsumeCard(deck.PullCard());
        deck.ConsumeCard(deck.PullCard());
        Assert.Equal(("-", true), (Draw(deck, 1), deck.Consumed()));
        Assert.False(Deck(shuffled: false).Consumed());
    }

    [Theory]
    [InlineData("0.75", "0.25", 750, 0)]
    [InlineData("0.002", "0.003", 200, 500)] // chances that leave a half over
    [InlineData("0", "0", 0, 1000)]
    public void A_shuffled_deck_is_drawn_by_weight(string first, string second, int firsts, int blanks)
    {
        var deck = Deck(shuffled: true, $"enemy:a|FRQ:{first}", $"enemy:b|FRQ:{second}");

        deck.RandomReset();
        var drawn = Draw(deck, 1000);
        deck.RandomReset();

        Assert.InRange(drawn.Count('a'), firsts - 60, firsts + 60);
        Assert.InRange(drawn.Count('-'), blanks * 0.88, blanks * 1.12);
        Assert.Equal(drawn, Draw(deck, 1000));
    }

    [Theory]
    [InlineData("enemy:soldierA|H:100", 150, 2, 4)]
    [InlineData("enemy:other|H:100", 300, 4, 4)]
    [InlineData("enemy:other|H:100", 0, 1, 1)]
    [InlineData("enemy:other|H:100", -1, 0, 0)]
    [InlineData("enemy:free|H:100", 150, 2, 0)]
    [InlineData("enemy:ghost", 150, 0, 0)]
    [InlineData(null, 150, 0, 0)]
    public void Health_is_worth_so_many_kills_and_medals(string? card, int health, int kills, int medals)
    {
        MetaConstsManager.Load("""{"hitPointsToMedals":["all:100","soldierA:50","free:0"]}""");
        var deck = Deck(shuffled: false, card == null ? [] : [card]);

        Assert.Equal(
            (kills, medals, 0),
            (deck.CardCountFromHealth(health), deck.MedalCountFromHealth(health), deck.AverageDPS()));
    }

    [Fact]
    public void A_boss_takes_a_buff_once_and_others_each_time()
    {
        var deck = Deck(shuffled: false, "enemy:MECH_Boss|H:100|DFDK:d", "enemy:crew|H:100|DFDK:d");
        var buff = new EnemyBuffCard("deck:d|H:100", level: 4);

        deck.TryApplyBuffCard(buff);
        deck.TryApplyBuffCard(buff);

        Assert.Equal([(200f, 4), (400f, 4)], deck.EnemyCards.Select(card => (card.HPMax, card.Level)));
    }

    [Theory]
    [InlineData("gun_RED", 150)]
    [InlineData("gun_BLU", 120)]
    [InlineData("crew_RED", 100)]
    public void A_buff_for_a_kind_of_decks_is_for_those_without_one_of_their_own(string name, float health)
    {
        var deck = Deck(shuffled: false, $"enemy:a|H:100|DFDK:{name}");
        var buffs = new[] { "deck:gun|H:20", "deck:gun_RED|H:50" }.Select(text => new EnemyBuffCard(text))
            .ToDictionary(buff => buff.Name);

        if (EnemyBuffCard.For(name, buffs) is { } buff)
            deck.TryApplyBuffCard(buff);

        Assert.Equal(health, deck.EnemyCards.Single().HPMax);
    }

    [Theory]
    [InlineData(0, 0, false, "SK:a")]
    [InlineData(5, 0, true, "SK:chief")]
    [InlineData(1, 1, false, "PF:fine")]
    [InlineData(1, 1, true, "PF:small")]
    public void The_model_follows_level_detail_and_memory(int level, int detail, bool loMem, string asset)
    {
        var enemy = new EnemyDefinition
        {
            AssetPathTokens = ["Top:chief"],
            AssetInfoLevelsL = ["0:SK:x", "9:SK:<Top>", "0:SK:a"],
            AssetInfoLevelsH = ["0:PF:fine"],
            AssetInfoLevelsH_loMem = ["0:PF:small"],
        };

        Assert.Equal(asset, enemy.AssetInfoForLevel(level, detail, loMem));
    }

    [Fact]
    public void Missing_decks_have_their_stand_ins()
    {
        var decks = new MissionDecks();
        Assert.Equal((null, null), (decks.PullEnemyCard("elite"), decks.PullDestructionCard("soft")));

        decks.AddEnemyDeck("grunt", Deck(shuffled: false, "enemy:a|DPS:4"));
        decks.AddDestructionDeck("car", new DestructionDeck(["H:450|VAL:25|DMG:60"]));
        Assert.Equal(
            ("a", 4, false),
            (decks.PullEnemyCard("elite")!.Name, decks.AverageDPS("elite"), decks.HasEnemyDeck("elite")));
        Assert.Equal(25, decks.PullDestructionCard("glass")!.Cash);

        decks.AddDestructionDeck("soft", new DestructionDeck(["H:10"]));
        Assert.Equal(
            (450, 10), (decks.PullDestructionCard("veh_car")!.Health, decks.PullDestructionCard("glass")!.Health));
    }

    [Fact]
    public void Each_building_gets_decks_of_its_own_raised_by_its_level_and_its_ammunition()
    {
        LocalData.Load();
        var decks = new MissionDecks();
        MetaCard[] guns = [Building(Kettle, "1", "attributeTurRed_3"), Building(Kettle, "2"), Building("buildingGunKettle_1", "3")];

        EnemyDeckManager.Instance.BuildEnemyDecks(decks, guns, useLoMemAssets: false);
        decks.ConsumeCard("2__gun_GRN", decks.PullEnemyCard("2__gun_GRN")!);

        var plain = decks.AverageDPS("2__gun_RED");
        Assert.True(plain > 1.05 * decks.AverageDPS("3__gun_RED"));
        Assert.Equal(plain * 1.24, decks.AverageDPS("1__gun_RED"), 0.01);
        Assert.Equal((1, 0), (decks.GetEnemyDeckSize("1__gun_GRN"), decks.GetEnemyDeckSize("2__gun_GRN")));
        Assert.Equal(3, Assert.Single(decks.AllEnemyAssetSets(1)).Value); // only kettles are in use
    }

    [Fact]
    public void Attributes_take_over_spawners_and_leave_them_off_when_empty()
    {
        LocalData.Load();
        var hut = Building("buildingHQ_7", "1", "attributeTurRed_1", "attributeTurBlue_1", "attributeHQMechCrab_1");
        hut.AssignedAmmos![0] = 0;

        var map = EnemyDeckManager.Instance.BuildInstanceDeckMap(hut);

        Assert.Equal(
            ["crew_YEL", "gun_BLU", "", "mechCrab_RED", "mechweaponCrab_RED"],
            "pl_grunt pl_tur0 pl_tur1 pl_mech pl_mw2".Split(' ').Select(spawner => map[spawner]));

        // Without its mech the chief stands there himself, or nobody could win.
        hut.AssignedAmmos[2] = 0;
        map = EnemyDeckManager.Instance.BuildInstanceDeckMap(hut);
        Assert.Equal(("chief_YEL", ""), (map["pl_chief"], map["pl_mech"]));
    }
}
