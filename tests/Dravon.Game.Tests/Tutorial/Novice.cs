namespace Dravon.Game.Tests;

/// <summary>A player who knows nothing but to follow the arrow, turn the pages and fight.</summary>
sealed class Novice(PlayedGame game)
{
    const string Choose = "UI Purchase Button", Close = "Button: Close";
    const float PatienceSeconds = 90;

    /// <summary>What anybody would press where no arrow points: the one way on.</summary>
    static readonly string[] WaysOn = ["Button:Continue", "Button: Continue", "Button: Dismiss", "Button:No"];

    /// <summary>The pages read and the things touched, in order.</summary>
    public List<string> Diary { get; } = [];

    /// <summary>What he could not read because the hand lay over it, when he did what it said.</summary>
    public List<string> Hidden { get; } = [];

    /// <summary>Takes the place of his own fighting.</summary>
    public Action? Fight { get; init; }

    Driver Driver => game.Driver;

    static TutorialDialog? Speaker => SceneObject.All<TutorialDialog>(inactive: false).FirstOrDefault();

    /// <summary>The words that the hand lies over just now.</summary>
    public static IEnumerable<string> HiddenByHand()
    {
        // In shares of its picture.
        Rect[] shape = [Rect.FromEdges(0.15f, 0, 0.78f, 0.62f), Rect.FromEdges(0.47f, 0.6f, 0.7f, 0.97f)];
        var hand = SceneObject.All<UITutorialArrow>()[0].Host.Need<UIImage>("Image");
        if (!UITutorialArrow.IsDrawn)
            yield break;

        foreach (var text in SceneObject.All<UITextBlock>(inactive: false))
        {
            if (!text.GetIsVisibleInHierarchy() || text.Get<Renderer>().Alive is not { Enabled: true, Bounds: var ink }
                || (UITutorialArrow.TrackElement()!.Root!.Modal && text.Root != UITutorialArrow.TrackElement()!.Root)
                || UILocator.IsBehindAnotherRoot(text)
                || text.Host.Above<UIFader>().Alive?.IsFadingOut() == true) // a sign that has given way
                continue;

            var points = from x in Enumerable.Range(0, 12) from y in Enumerable.Range(0, 4) select new Vector2((x + 0.5f) / 12, (y + 0.5f) / 4);
            var hidden = points.Count(share =>
            {
                var point = ink.Min + ink.Size * share.WithZ(0.5f);
                var onHand = UIRoot.ConvertWorldPointToControlPoint(hand, point) / hand.RenderSize.ToVector();
                return Array.Exists(shape, part => part.Contains(onHand))
                    && UIRoot.IsPointInsideClippedControl(UIRoot.ConvertWorldPointToControlPoint(text.Root!, point), text.Parent);
            });
            if (hidden > 4)
                yield return text.ConvertedText;
        }
    }

    public void PlayUntil(Func<bool> done, int mostMoves = 400)
    {
        for (var moves = 0; !done(); moves++)
        {
            var repeats = Diary.Count > 8 && Diary.TakeLast(8).Distinct().Count() == 1;
            Assert.True(moves < mostMoves && !repeats, $"The novice goes round in circles:\n{string.Join('\n', Diary.TakeLast(12))}");
            Move(done);
        }
    }

    /// <summary>Waits until there is something to do, and does it.</summary>
    public void Move(Func<bool>? done = null)
    {
        for (var waited = 0f; done?.Invoke() != true; waited += 0.25f)
        {
            if (TryToMove())
                return;

            if (waited > PatienceSeconds)
                Driver.WaitUntil(() => false, $"a lead after {string.Join(" | ", Diary.TakeLast(4))}", seconds: 0);
            Driver.Wait(0.25f);
        }
    }

    /// <returns>False if there is nothing to do just now.</returns>
    public bool TryToMove()
    {
        if (Window.Asking)
        {
            Diary.Add($"declines: {Window.QuestionText}");
            Driver.Back();
            return true;
        }

        if (Driver.Sees("Guide"))
            return Tap("Guide", $"\"{Speaker!.PageText}\"");

        if (TextEntry.Current != null)
        {
            Diary.Add("types");
            Driver.Type("Mabel");
            return true;
        }

        if (Driver.Sees("Arrow") && UITutorialArrow.TrackElement() is UIScrollViewer)
            return Scroll();
        if (Driver.Sees("Arrow"))
            return Tap("Arrow", $"-> {UITutorialArrow.TrackElementName()}");
        if (Array.Find(WaysOn, Driver.Sees) is { } way)
            return Tap(way, way);
        if (MenuController.GetMode() == MenuModes.PickSquadCard && Driver.Sees(Choose))
            return Tap(Choose, "takes the first on offer");
        if (MenuController.GetMode() == MenuModes.Attributes && Driver.Sees(Close))
            return Tap(Close, "leaves the skills for later");
        if (!Driver.Sees("Foe"))
            return false;

        Diary.Add($"fights on {MissionManager.ActiveMissionInstance!.MissionUID}");
        if (Fight != null)
            Fight();
        else
            Driver.Chase("Foe", "Button:Continue");
        return true;
    }

    /// <summary>The hand points at the end of a list whose next entry is meant.</summary>
    bool Scroll()
    {
        Diary.Add("scrolls");
        game.Run("drag 0.5 0.3 to 0.5 0.6 in 0.3");
        return true;
    }

    /// <summary>Only what is still there after a look at it. By then the hand has left words that came up under it.</summary>
    bool Tap(string name, string what)
    {
        Driver.Wait(0.8f);
        if (Driver.Locate!(name) is not { } place)
            return false;

        Diary.Add(what);
        if (name == "Arrow")
            Hidden.AddRange(HiddenByHand().Select(words => $"{words} {what}"));
        if (name == "Arrow" && Driver.Sees("Drop"))
            game.Run("press \"Arrow\"\nwait 0.6\nmove to \"Drop\" in 0.5\nrelease\nwait 1");
        else
            Driver.TapAt(place.Center);
        return true;
    }
}
