namespace Dravon.Server;

/// <summary>
/// Keeps a card for exactly those skills that are open to the player, so that a rank has a card to go to.
/// </summary>
static class SkillCharts
{
    public static void Renew(PlayerProfile profile)
    {
        foreach (var skill in profile.Data.Definitions.CardDefinitions<AttributeCardDefinition>())
        {
            if (skill is not { Tree: > 0, Level: 0 })
                continue;

            if (Array.TrueForAll(skill.CreateRequirement ?? [], needed => HasReached(needed, profile.Context)))
                profile.GrantAttribute(skill);
            else if (profile.FindByFID(skill.FriendlyID) is { } closed)
                profile.Remove(closed);
        }
    }

    /// <param name="requirement">"heroLevel_5", or the id of a level of another skill.</param>
    static bool HasReached(string requirement, RuleContext player)
    {
        if (requirement.Split('_') is not [var name, var number] || !int.TryParse(number, out var level))
            return false;

        var reached = name == "heroLevel"
            ? player.GetHeroXPLevel()
            : player.Definition<AttributeCardDefinition>(AttributeCardDefinition.GetCard(name, player))?.Level;
        return reached >= level;
    }
}
