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

            if (!skill.MissingForCreation(profile.Context).Any())
                profile.GrantAttribute(skill);
            else if (profile.FindByFID(skill.FriendlyID) is { } closed)
                profile.Remove(closed);
        }
    }
}
