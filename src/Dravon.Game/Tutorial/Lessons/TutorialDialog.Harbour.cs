using static Dravon.UITutorialArrowHelpers;

namespace Dravon;

// The lessons on the barges that bring the loot of raids on other captains.
public partial class TutorialDialog
{
    const int BargesInFullHarbour = 4;

    static bool IsAtHome => MenuController.GetMode() == MenuModes.MainMenu;

    public static bool DoCollectLoot() =>
        Lessons.IsActive("collectLoot") && IsAtHome && GetLootBarge(collectReward: false) != null
        && TellAtHarbour(TutorialType.CollectLoot, "CollectLoot", MenuMode_MainMenu.UpdateTutorialArrow);

    public static bool DoCollectBarge() =>
        Lessons.IsActive("collectBarge") && IsAtHome && GetLootBarge(collectReward: true) != null
        && TellAtHarbour(TutorialType.CollectBarge, "CollectBarge", DoCollectBarge2);

    public static bool DoBargesFull() =>
        Lessons.IsActive("bargesFull") && IsAtHome && LoadedBarges() is { Count: BargesInFullHarbour } barges
        && barges.TrueForAll(barge => barge.Locked && !barge.Opening)
        && TellAtHarbour(TutorialType.BargesFull, "BargesFull", null);

    /// <summary>The barge that a lesson points at. One that is being opened shows that its lesson is learnt.</summary>
    /// <param name="collectReward">Only an open one will do.</param>
    public static SceneObject? GetLootBarge(bool collectReward)
    {
        var barges = LoadedBarges();
        if (collectReward || !barges.Exists(barge => barge.Locked && barge.Opening))
            return barges.FindLast(barge => !(collectReward && barge.Locked)).Ship;

        ConsumeCollectLoot();
        return null;
    }

    public static void ConsumeCollectLoot()
    {
        Lessons.Consume("collectLoot");
        LeaveHarbour(TutorialType.CollectLoot);
    }

    public static void ConsumeCollectBarge() => ConsumeIfHinted(TutorialType.CollectBarge, "collectBarge");

    public static void ConsumeBargesFull() => ConsumeIfHinted(TutorialType.BargesFull, "bargesFull");

    static void DoCollectBarge2()
    {
        MenuMode_MainMenu.UpdateTutorialArrow();
        UIGame.TrackBargesFull();
    }

    static void ConsumeIfHinted(TutorialType hint, string id)
    {
        if (LeaveHarbour(hint))
            Lessons.Consume(id);
    }

    /// <summary>Whoever repaired the Carrier early has lessons waiting, and the hand goes back to them.</summary>
    static bool LeaveHarbour(TutorialType hint)
    {
        if (!EndHint(hint))
            return false;

        ModalBottomStripDialog.UpdateTutorialArrow();
        return true;
    }

    static bool TellAtHarbour(TutorialType hint, string topic, Action? onFinish)
    {
        BeginHint(hint);
        UIGame.TrackBargesFull();
        return TellOnce($"done{topic}", topic, onFinish);
    }

    /// <summary>The docked barges that can be tapped and carry loot.</summary>
    static List<(SceneObject? Ship, bool Locked, bool Opening)> LoadedBarges()
    {
        List<(SceneObject?, bool, bool)> loaded = [];
        var harbour = LevelBuilder.Instance.Alive?.GetHarbourController(HarbourController.HarbourID.Pvp);
        for (var dock = 0; harbour != null && dock < harbour.MaxDocks(); dock++)
        {
            if (harbour.GetRewardBarge(dock).Alive is { } barge && barge.CanInvoke() && barge.GetCard() is { } card)
                loaded.Add((barge.Host, ModalShipLootDialog.CanUpgradeMiscCard(card), card.UnderConstruction()));
        }

        return loaded;
    }
}
