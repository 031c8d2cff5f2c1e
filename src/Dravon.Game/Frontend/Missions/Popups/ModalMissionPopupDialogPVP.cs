/*
 * Puts the raid's own text into the common popup and, in UpdateClocks, redraws the time left in
 * the server's day and a row of five stars. Both the day and the count of half stars come from
 * UIIslandPvPStars, so popup and island agree.
 */
namespace Dravon;

/// <summary>The popup before a raid on another player, with the stars that today's raids have brought.</summary>
public sealed class ModalMissionPopupDialogPVP : ModalMissionPopupDialog
{
    const int Stars = 5;

    static readonly Colour ColourInactiveStar = Colour.FromBytes(0, 0, 0, 168);

    protected override void Populate(int viewStage)
    {
        base.Populate(viewStage);
        UiTextBlockDescription.Text =
            TextManager.Msg("MISSIONPOPUP_PVP_Desc", ("<VALUE>", Tunables.DailyStarsNeeded / 2));
    }

    protected override void UpdateClocks()
    {
        var now = Profile.GetServerTime();
        var (today, halves) = (UIIslandPvPStars.GetQuantisedDay(), UIIslandPvPStars.GetStarCountX2());
        Host.Need<UITextBlock>("TextBlock: Time").Text = TextManager.Msg(
            halves >= Tunables.DailyStarsNeeded ? "MISSIONPOPUP_PVP_TimeUntilNext" : "MISSIONPOPUP_PVP_TimeRemaining",
            ("<VALUE>", MenuMode_Helpers.FormatTimeShort(today.AddDays(1) - now)));

        for (var star = 0; star < Stars; star++)
        {
            // What is left for this star, in halves. With 5 halves the stars get 5, 3, 1, -1 and
            // -3: two full, one half, two dark.
            var (image, earned) = (Host.Need<UIImage>($"Image:IconStar_{star}"), halves - 2 * star);
            image.AtlasSprite = earned == 1 ? "Image_StarHalf" : "Image_Star";
            image.VertexColour = earned > 0 ? Colour.White : ColourInactiveStar;
        }
    }
}
