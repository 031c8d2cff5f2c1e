namespace Dravon;

// The lessons on the barges that bring the loot of raids on other captains.
public partial class TutorialDialog
{
    const int BargesInFullHarbour = 4;

    static bool IsAtHome => MenuController.GetMode() == MenuModes.MainMenu;

    public static bool DoCollectLoot()
    {
        if (!Lesson.CollectLoot.IsDue || !IsAtHome)
            return false;
        if (LoadedBarges().Exists(barge => barge.Opening))
            return GiveUp(Lesson.CollectLoot);

        return GetLootBarge(collectReward: false) != null && TellAtHarbour(Lesson.CollectLoot, "CollectLoot");
    }

    public static bool DoCollectBarge() =>
        Lesson.CollectBarge.IsDue && IsAtHome && GetLootBarge(collectReward: true) != null
        && TellAtHarbour(Lesson.CollectBarge, "CollectBarge", UIGame.TrackBargesFull);

    public static bool DoBargesFull() =>
        Lesson.BargesFull.IsDue && IsAtHome && LoadedBarges() is { Count: BargesInFullHarbour } barges
        && barges.TrueForAll(barge => barge.Locked && !barge.Opening)
        && TellAtHarbour(Lesson.BargesFull, "BargesFull");

    /// <summary>The barge that a lesson points at.</summary>
    /// <param name="collectReward">Only an open one will do.</param>
    public static SceneObject? GetLootBarge(bool collectReward) =>
        LoadedBarges().FindLast(barge => !(collectReward && barge.Locked)).Ship;

    static bool TellAtHarbour(Lesson lesson, string topic, Action? onFinish = null)
    {
        lesson.Give();
        UIGame.TrackBargesFull();
        return TellOnce(topic, onFinish);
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
