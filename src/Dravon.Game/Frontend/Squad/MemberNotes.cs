namespace Dravon;

/// <summary>What each member of a bank can do, one below the other.</summary>
sealed class MemberNotes
{
    UIElement[] notes = [];
    UIElement picture = null!;

    public void Bind(SceneObject root)
    {
        notes =
            [.. Enumerable.Range(0, SquadManager.CardsPerBank).Select(index => root.Need<UIElement>($"Note {index}"))];
        picture = root.Need<UIElement>("Border: Crew");
    }

    /// <param name="golden">So many of the first members have golden seats.</param>
    public void Show(List<MetaCard> members, int golden)
    {
        picture.SetShown(members.Count <= notes.Length / 2); // more notes leave it no room
        foreach (var (index, note) in notes.Index())
        {
            note.SetShown(index < members.Count);
            if (index < members.Count)
                Fill(note.Host, members[index], index < golden);
        }
    }

    static void Fill(SceneObject note, MetaCard member, bool golden)
    {
        var definition = CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(member.FID);
        var skill = XUIFullScreenCard.SkillText(member.Skill);
        MenuMode_Helpers.GetDamageSpriteAndColour(SquadCardDefinition.GetATKType(member), out var sprite, out _);
        note.Need<UIImage>("Image: ATK").AtlasSprite = sprite;
        note.Need<UITextBlock>("TextBlock: Name").Text = CardDefinitionManager.TitleOf(definition?.BaseID);
        Tell("ATK", SquadCardDefinition.GetSeatedATK(member, golden));
        Tell("HP", SquadCardDefinition.GetSeatedHP(member, golden));
        note.Need<UITextBlock>("TextBlock: Skill").Text =
            skill.Length > 0 ? skill : TextManager.Msg("BOOSTERSSTATS_Member_NoSkills");

        // Golden, where the seat adds to the member's own figures.
        void Tell(string figure, int value)
        {
            var text = note.Need<UITextBlock>($"TextBlock: {figure}");
            (text.Text, text.FontColour) =
                (MenuMode_Helpers.FormatNumber(value), golden ? MenuMode_Helpers.ColourElementYellow : Colour.White);
        }
    }
}
