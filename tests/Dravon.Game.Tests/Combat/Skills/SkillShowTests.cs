using static Dravon.Game.Tests.SkillRaid;

namespace Dravon.Game.Tests;

/// <summary>Fires every skill by its button, and leaves pictures of each.</summary>
public sealed class SkillShowTests
{
    [Theory]
    [InlineData(1, 2, 3, 4)]
    [InlineData(5, 16, 24, 21)]
    [InlineData(26, 27, 30, 20)]
    [InlineData(31, 28, 32, 19)]
    public void Each_skill_fires_from_under_its_owners_card_and_shows_itself(params int[] members)
    {
        using var raid = new SkillRaid(members, pictures: true, isle: "isle07");
        var game = raid.Game;
        raid.OpenCards();
        game.Run($"screenshot skills-cards-{members[0]}.png\npress 0.5 0.2\nwait 0.2");
        for (var slot = 0; slot < members.Length; slot++)
        {
            if (raid.Building.IsBuildingDead())
                raid.JoinFight();
            raid.Fortify();
            HealthOf(3).SetHealth( // or there would be nobody to help
                Skills.GetEquippedSkill(slot)!.Has(BuffManager.ReviveSquadHash) ? 0 : HealthOf(3).MaxHealth / 2);

            var skill = raid.Fire(slot);
            Assert.Equal(1, skill.UsedCount);
            game.Run(string.Concat(Enumerable.Range(1, 4).Select(n => $"wait 0.4\nscreenshot {skill.FriendlyID}-{n}.png\n")));
            game.WaitUntil(() =>
            {
                HealthOf(0).Reset();
                return !skill.IsRunning && skill.Timeline.Alive?.Active != true;
            }, "the skill's end");
            Assert.Empty(skill.IndividualEffects);
        }

        Assert.Empty(game.Problems);
    }
}
