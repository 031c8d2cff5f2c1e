namespace Dravon;

// What is seen and heard of the game. The scene may leave out any piece of it.
public sealed partial class CashSwipe
{
    const int PopUpCount = 5;
    const float MultiplierSpawnDelay = 0.25f;

    /// <summary>The glow and the flames are at their fullest one step before the highest multiplier.</summary>
    const float GlowSteps = 7;

    static readonly int[] Denominations = [1, 5, 10, 20, 50, 100, 200, 500, 1000, 2000, 5000];

    /// <summary>One turn of the roller. Like the glow and the flames, it is set and not played.</summary>
    public TimelineController? Timeline;

    public TimelineController? TimelineCountDown, TimelineTimeUp, TimelineGlowingLight, TimelineFlameBorder;

    /// <summary>Templates with the range "Appear"; the multiplier's has a text.</summary>
    public SceneObject? MultiplierPopUp, GoldenTicket;

    /// <summary>One for each denomination, the smallest first.</summary>
    public List<Material> BankNoteMaterials = [];

    public List<UIImage> BankNotes = [];
    public List<ParticleEffect> ParticlesFallingNotesList = [];

    /// <summary>For each of those, the multiplier above which its notes fall.</summary>
    public List<float> ParticleEmitLimits = [];

    readonly Queue<TimelineController> timelineMults = new(), timelineGoldenTickets = new();
    float multiplierSpawnTimer;

    bool IsCountingDown => TimelineCountDown.Alive?.ActiveRange?.Identifier == "CountDownAppear";

    static void Appear(TimelineController? timeline, string range)
    {
        timeline.Alive?.Host.Active = true;
        timeline.Alive?.PlayRange(range);
    }

    static void Seek(TimelineController? timeline, float share)
    {
        if (timeline != null)
            timeline.Time = float.Lerp(timeline.StartTime, timeline.EndTime, Math.Clamp(share, 0, 0.999f));
    }

    void BeginShow()
    {
        // A value without a note of its own keeps the last look.
        if (BankNoteMaterials.ElementAtOrDefault(Array.IndexOf(Denominations, mirData.CashValue)).Alive is { } note)
        {
            BankNotes.ForEach(image => image.ImageMaterial = note);
            ParticlesFallingNotesList.ForEach(shower => shower.SharedMaterial = note);
        }

        Appear(TimelineCountDown, "CountDownAppear");
        Audio.Post("Music/Menu", action: AudioAction.Pause);
        Audio.Post("Amb/PrintMoney");
        Audio.Post("Music/PrintMoney");
    }

    void EndShow()
    {
        TimelineCountDown.Alive?.Host.Active = false;
        TimelineTimeUp.Alive?.Host.Active = false;
        Audio.Post("Amb/PrintMoney", action: AudioAction.Stop);
        Audio.Post("Music/PrintMoney", action: AudioAction.Stop);
        Audio.Post("Music/Menu", action: AudioAction.Resume);
    }

    void UpdateShow()
    {
        multiplierSpawnTimer -= Clock.Delta;
        Seek(Timeline, spinRotation % SpinAmountForReward / SpinAmountForReward);
        Seek(TimelineGlowingLight, (multCurrent - 1) / GlowSteps);
        Seek(TimelineFlameBorder, (multCurrent - 1) / GlowSteps);
        for (var i = 0; i < ParticlesFallingNotesList.Count; i++)
            ParticlesFallingNotesList[i].Emitting = spinRate > 0 && multCurrent > ParticleEmitLimits[i];
    }

    void ShowGoldenTicket()
    {
        Audio.Post("Music/PrintMoeny_GoldenBill");
        PopUp(GoldenTicket, timelineGoldenTickets);
    }

    void ShowMultiplier(bool rose)
    {
        Audio.Post(
            !rose ? "Hud/PrintMoney_MultiplierDecrement"
            : multCurrent >= MultMax ? "Hud/PrintMoney_MultiplierMax"
            : "Hud/PrintMoney_MultiplierIncrement",
            Host);
        if (multiplierSpawnTimer > 0)
            return;

        multiplierSpawnTimer = MultiplierSpawnDelay;
        PopUp(MultiplierPopUp, timelineMults).Alive?.Host.Need<UITextBlock>("TextBlock").Text = $"x{(int)multCurrent}";
    }

    /// <summary>Makes a few copies, and then uses the oldest again.</summary>
    TimelineController? PopUp(SceneObject? template, Queue<TimelineController> copies)
    {
        if (template == null)
            return null;

        var popUp = copies.Count < PopUpCount ? template.Copy(Host).Get<TimelineController>()! : copies.Dequeue();
        copies.Enqueue(popUp);
        Appear(popUp, "Appear");
        return popUp;
    }
}
