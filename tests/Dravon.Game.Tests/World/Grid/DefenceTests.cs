/*
 * Checks how defenders, ammunition and elements follow from the cards of a building. Raid
 * publishes a mission made of the player's own cards and then builds the island, so cards have to
 * be owned and changed before it is called. Tests that only ask for an element use Build and need
 * no mission. The two counting helpers act on the building until it gives in, with a cap of 1000,
 * so a building or gun that never stops gives 1000 instead of hanging the test.
 */
namespace Dravon.Game.Tests;

/// <summary>Buildings in a raid on the player's own island, with the decks and buffs of the real data.</summary>
public sealed class DefenceTests : GridTest
{
    [Theory]
    [InlineData("buildingGuardWave_1")]
    [InlineData("buildingJetRoost_7")]
    [InlineData("buildingGoldVault_10")]
    public void A_building_is_beaten_with_exactly_the_last_of_its_defenders(string id)
    {
        Own(id, 14, 6);
        Raid();
        var building = Building(14, 6);
        building.ApplyBoosts();

        Assert.InRange(building.Defenders.Left, 2, 40);
        Assert.Equal(building.Defenders.Left, KillsUntilBeaten(building));
        // Beating the building must not use up its decks: each spawner can still draw a card
        // afterwards.
        Assert.All(
            building.Host.AllBelow<EnemyBaseSpawn>(),
            spawn => Assert.NotNull(MissionManager.Instance.PullEnemyCard(spawn.EnemyDeck)));
    }

    [Fact]
    public void A_mess_hall_sends_defenders_who_are_worth_just_the_health_that_they_bring()
    {
        Own("buildingTroop_3", 13, 6);
        Own("buildingGuardWave_5", 15, 6);
        Raid();
        var (hut, headquarters) = (Building(15, 6), Building(10, 6));
        hut.ApplyBoosts();
        headquarters.ApplyBoosts();

        // Two men every 13 seconds.
        for (var step = 0; step < 30 * Clock.Rate; step++)
        {
            Loop.Step();
            hut.UpdateTroopBoosts();
            headquarters.UpdateTroopBoosts();
        }

        Assert.Equal(hut.Defenders.AtFirst + 4, hut.Defenders.Left);
        // The newcomers have to be killed too, no more and no fewer, so their number and the
        // health they add must match.
        Assert.Equal(hut.Defenders.Left, KillsUntilBeaten(hut));
        // The headquarters goes through the same updates but must stay at exactly its maximum
        // health.
        Assert.Equal(headquarters.GetBuildingHealth()!.MaxHealth, headquarters.GetCurrentHealth());
    }

    [Fact]
    public void A_gun_fires_until_its_ammunition_is_spent_and_a_flak_cannon_for_ever()
    {
        var card = Own("buildingGunKettle_1", 14, 6);
        (card.AF, card.AA) = (["attributeTurRed_1"], [10]);
        Own("buildingFlakCanon_1", 15, 6);
        Raid();

        // A gun may fire while any ammunition is left, even less than one shot drains, so the
        // count is rounded up. With 10 rounds and a drain of 3 it would fire 4 times.
        Assert.Equal((int)MathF.Ceiling(10 / card.AmmoDrain()), Shots(Building(14, 6)));
        Assert.Equal(1000, Shots(Building(15, 6)));
        Assert.Equal(0, MissionManager.Instance.GetAbsBuildingAmmoPercent(card.IID));
        // Of the buildings on the island, only the gun's cell is listed for the flak cannon; the
        // headquarters is not.
        Assert.Equal([card.Location], Building(15, 6).GetAttackingCells(Cards.Buildings, Cards));

        static int Shots(BuildingController gun)
        {
            var shots = 0;
            for (; shots < 1000 && gun.TurretCanFire(); shots++)
                gun.OnTurretFire();
            return shots;
        }
    }

    [Fact]
    public void Each_flak_cannon_wears_the_colour_that_was_chosen_for_it()
    {
        Own("buildingFlakCanon_1", 14, 6);
        // The value in U chooses the colour, here 2 for blue. The other cannon has none and falls
        // back to red.
        Own("buildingFlakCanon_3", 15, 6).U = [2];
        Build();

        var swap = Building(14, 6).Host.Below<MaterialColorTintSwap>()!;
        Assert.Equal((DamageElement.RED, swap.Red), Look(Building(14, 6)));
        Assert.Equal((DamageElement.BLUE, swap.Blue), Look(Building(15, 6)));

        static (DamageElement, Colour) Look(BuildingController flak) => (
            flak.GetBuildingColour(),
            flak.Host.Need("Body").AllBelow<MeshRenderer>(inactive: false)
                .Select(part => part.SharedMaterial!.GetColour("_TintColor")).Distinct().Single());
    }

    [Fact]
    public void A_flak_cannon_has_the_element_that_its_boost_asks_for()
    {
        // The definitions have to be replaced before the island is built. The purple in the
        // condition then wins over the red that a cannon without a choice has otherwise.
        BuffManager.Instance.Definitions =
            new([new() { FriendlyID = "buffFlakRed", Condition = ["ourElement=$PURPLE"] }]);
        Own("buildingFlakCanon_1", 14, 6);
        Build();

        Assert.Equal(DamageElement.PURPLE, Building(14, 6).GetBuildingColour());
    }

    [Theory]
    [InlineData("attributeCrewSniper", DamageElement.PURPLE)]
    [InlineData("attributePVEBoss_3", DamageElement.RED)]
    [InlineData("attributeTurBlue_1", DamageElement.YELLOW)]
    public void A_headquarters_has_the_element_of_its_crew_or_its_boss(string defender, DamageElement element)
    {
        Own("buildingHQ_5", 14, 6).AF = [defender];
        Build();

        Assert.Equal(element, Building(14, 6).GetBuildingColour());
    }

    /// <summary>
    /// Wakes the building and counts the deaths it takes. It is checked before each death, so the
    /// result is exact, and 0 if it was dead already. The building is beaten afterwards, so this
    /// has to be the last use of its defenders.
    /// </summary>
    static int KillsUntilBeaten(BuildingController building)
    {
        building.WakeUp();
        var kills = 0;
        for (; kills < 1000 && !building.IsBuildingDead(); kills++)
            building.OnEnemyDeath(null);
        return kills;
    }

    void Raid()
    {
        // The mission must be in place before the build, and its decks are made from the cards
        // owned at this moment.
        MissionManager.ActiveMissionInstance = new MissionInstance
        {
            IslandCards = Cards,
            MissionDecks = Cards.BuildDecks(),
            IsLocalBaseTestMission = true,
        };
        Build(forRaid: true);
    }
}
