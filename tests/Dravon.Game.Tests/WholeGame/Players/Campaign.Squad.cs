
namespace Dravon.Game.Tests;

// Medals go to the four in the boat, and the captain's points to whichever skill takes them.
sealed partial class Campaign
{
    /// <summary>The show of a promotion, which waits for a tap.</summary>
    const string Celebration = "Button: Celebration";

    MetaCard Boat => BarrackCardDefinition.BuildBarrackList(Player)[0].Card!;

    List<MetaCard> Crew => BarrackCardDefinition.Squad(Player);

    float SquadLevel => (float)Crew.Select(LevelOf).DefaultIfEmpty().Average();

    static UIElement Seat(int position) =>
        MenuController.GetSceneRootNode("MenuScene_Squad")!.Need<UIElement>($"Grid: Card {position}");

    int LevelOf(MetaCard member) => SquadCardDefinition.GetLevel(member, Player);

    SquadCardDefinition StepOf(MetaCard member) => Player.Definition<SquadCardDefinition>(member)!;

    /// <summary>Seats are empty only if somebody has meddled with her squad.</summary>
    bool ManBoat()
    {
        var aboard = Crew.Count;
        return Player.GetHQLevel() >= 2 && aboard < Math.Min(BarrackDraft.Positions, Player.Cards(CardTypes.Squad).Length)
            && Errand("mans the boat", TakeAboard, () => Crew.Count > aboard);
    }

    void TakeAboard()
    {
        Open("Button: Squad", MenuModes.Squad);
        var draft = new BarrackDraft(Boat);
        var seat = Enumerable.Range(0, BarrackDraft.Positions).First(position => draft.MemberAt(position) == null);
        var tile = MenuController.GetSceneRootNode("MenuScene_Squad")!.Need("Grid: Items").AllBelow<UIButton>()
            .First(tile => (tile.Row, tile.Column) == (0, 1) && tile.GetIsVisibleInHierarchy()); // the first takes out
        var (from, to) = (PlaceOf(tile), PlaceOf(Seat(seat)));
        game.Run($"press {from.X} {from.Y}\nwait 0.4\nmove to {to.X} {to.Y}\nrelease\nwait 1.2");
    }

    bool TrainSquad()
    {
        if (Player.GetHQLevel() < 2)
            return false;

        var boat = Player.Definition<BarrackCardDefinition>(Boat)!;
        if (Crew.Exists(member => StepOf(member).Next?.Rank > boat.MaximumRank)
            && Player.CanAfford(boat.LevelUpCost)
            && Errand($"raises {boat}", RaiseBoat, () => Boat.FID != boat.FriendlyID))
            return true;

        return Crew.FindAll(CanTrain).Exists(member =>
        {
            var (id, step) = (member.IID, member.FID);
            return Errand(
                $"trains {step}", () => Train(id),
                () => Player.FindCard(id) is not { } now || now.FID != step || now.UnderConstruction());
        });
    }

    bool CanTrain(MetaCard member) => Purse.CanTrain(member, Player.Definition<BarrackCardDefinition>(Boat)!);

    void RaiseBoat()
    {
        Open("Button: Squad", MenuModes.Squad);
        Tap("Button: Level Up", "UI Purchase Button");
    }

    void Train(MetaID id)
    {
        Open("Button: Squad", MenuModes.Squad);
        Tap(Seat(new BarrackDraft(Boat).PositionOf(id))); // she may sit in another bank too
        AwaitScreen(MenuModes.SquadMember);
        while (Player.FindCard(id) is { } member && CanTrain(member))
        {
            var step = member.FID;
            for (var tap = 0; tap < 20 && Hand.Sees(Celebration); tap++)
                Tap(Celebration);

            TapIfAsked("UI Purchase Button: Accept"); // the bonus of a top rank
            Tap("UI Purchase Button");
            TapIfAsked("Button:Promote");
            TapIfAsked("Button:Upgrade");
            Await(() => Player.FindCard(id) is { } now && (now.FID != step || now.UnderConstruction()), "new level");
        }
    }

    /// <summary>Here the hand asks for a drag.</summary>
    bool SeatRecommendedMember()
    {
        if (!Lesson.EquipSquad.IsCurrent || Screen != MenuModes.Squad || !Hand.Sees("Arrow"))
            return false;

        Note($"  seats {Player.FindCard(TutorialEventManager.Instance.EquipSquadNew)?.FID}");
        game.Run("press \"Arrow\"\nwait 0.6\nmove to \"Drop\" in 0.5\nrelease\nwait 1");
        return true;
    }

    bool SpendPoints()
    {
        var points = game.Profile.HeroPoints;
        if (Screen != MenuModes.Attributes || !ScreenIsFree || UIRoot.IsModalActive() && !Hand.Sees("Button: Tab HeroSkills")
            || points == 0 || TutorialDialog.IsActiveCheap())
            return false;

        foreach (var skill in Driver.Touchable!().Where(name => name.HasPrefix("Skill: ")).ToList())
        {
            game.Run($"tap \"{skill}\"\nwait 0.6");
            if (Hand.Sees("UI Purchase Button"))
                game.Run("tap \"UI Purchase Button\"\nwait 0.3");
            for (var back = 0; back < 10 && !Hand.Sees(skill); back++)
                game.Run("back\nwait 1");
            if (game.Profile.HeroPoints < points)
            {
                Note($"  learns {skill}");
                return true;
            }
        }

        return false;
    }
}
