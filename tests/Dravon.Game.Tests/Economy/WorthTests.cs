using System.Globalization;
using Dravon.Server;

namespace Dravon.Game.Tests;

public sealed class WorthTests
{
    [Fact]
    public void All_that_can_be_paid_for_does_what_it_says()
    {
        using var worth = new Worth();
        var rows = worth.Rows().ToList();

        Assert.True(rows.Count > 500);
        Assert.DoesNotContain(rows, row => !row.Holds);
    }

    [Fact]
    public void A_raid_is_fought_with_the_figures_that_the_dialogs_show()
    {
        using var game = PlayedGame.Start(player =>
        {
            PreparedPlayers.Admiral(player);
            foreach (var boat in player.Cards.Where(card => card.FID.HasPrefix("barrackSquad")))
                boat.Buffs = [2]; // golden seats
        });
        game.Run("""
            tap "Button: Squad"
            tap "Button: Stats"
            wait 0.5
            """);
        var totals = SceneObject.Named("UIRoot:BoostersStatsDialog")!.Need("Grid: Stats");
        var (health, attack) = (Total("HP"), Total("ATK Red") + Total("ATK Green") + Total("ATK Blue") + Total("ATK Yellow"));
        game.Run("back");

        MissionManager.Instance.BarracksIID = game.Player.Cards(CardTypes.Barrack)
            .First(boat => boat.FID.HasPrefix("barrackSquad")).IID;
        game.StartMission("isle15");
        game.WaitForFight();
        var squad = SquadController.Instance.GetSquad();
        Assert.Equal(health, squad.Sum(member => member.HealthComponent!.MaxHealth), tolerance: squad.Count);
        Assert.Equal(attack, squad.Sum(Damage), tolerance: squad.Count);

        BuildingController building;
        var guns = 0;
        do
        {
            building = game.WinFight();
            var definition = building.GetBuildingCardDefinition()!;
            Assert.Equal(definition.GetHitPoints(), building.GetBuildingHealth()!.MaxHealth);

            // A headquarters has the guns that are loaded.
            var card = MissionManager.GetIslandCards()!.Card(building.BuildingCardMetaID)!;
            IEnumerable<int> promised = definition.IsHeadquarters
                ? Array.ConvertAll(card.AssignedFIDs ?? [], id => CardDefinitionManager.Instance
                    .CardDefinition<AttributeCardDefinition>(id)!.GetDamagePerSecond(card))
                : [definition.GetDamagePerSecond()];
            var fought = building.Host.AllBelow<EnemyBaseController>()
                .Where(gunner => gunner.AiBrain!.EnemyCard!.Name.HasPrefix("turret"))
                .Select(gunner => (int)Math.Round(Damage(gunner))).Order().ToList();
            if (fought.Count == 0)
                continue;

            Assert.Equal(promised.Order(), fought);
            guns += fought.Count;
        } while (building.BuildingSubType != BuildingCardDefinition.BuildingSubTypeHomeBase);

        Assert.True(guns > 3);

        // The plain figure, and in green what is added to it.
        int Total(string figure) => totals.Need<UITextBlock>($"TextBlock: {figure}").Text.Split(" <#9BDF12>+")
            .Sum(part => int.Parse(part, NumberStyles.AllowThousands, CultureInfo.InvariantCulture));

        // In a second, against a target that takes it in full.
        static double Damage(EnemyBaseController fighter)
        {
            var gun = fighter.GetWeaponProjectile()!;
            var target = DefenceFigures.Target(gun.WeaponDBInstance!.GetDamageElement());
            return gun.AttackDamageHandler!.ApplyToReceiver(target) * gun.GetBulletsPerSecond();
        }
    }
}
