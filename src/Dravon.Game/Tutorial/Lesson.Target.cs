namespace Dravon;

// The building, member or mission that a lesson is about, and what the player's cards say of it.
public sealed partial class Lesson
{
    /// <summary>Its friendly id.</summary>
    public string? Target => Step?.Target;

    /// <summary>The building that it wants, at that level.</summary>
    public BuildingCardDefinition? Building =>
        CardDefinitionManager.Instance.CardDefinition<BuildingCardDefinition>(Target);

    /// <summary>What the player has of that kind, nearest to the level; of equal ones the one that is being raised.</summary>
    public MetaCard? Standing
    {
        get
        {
            var (kind, nearest) = (Building?.BaseID, default(MetaCard));
            foreach (var card in Profile.BuildingCards)
            {
                if (kind != null && BuildingCardDefinition.Definition(card)?.BaseID == kind
                    && (nearest == null || Progress(card).CompareTo(Progress(nearest)) >= 0))
                    nearest = card;
            }

            return nearest;

            static (int, bool) Progress(MetaCard card) => (LevelOf(card), card.UnderConstruction());
        }
    }

    /// <summary>The player's first member of the kind that it names.</summary>
    public MetaCard? Pupil
    {
        get
        {
            var kind = StepOf(Target)?.BaseID;
            foreach (var card in Profile.SquadCards)
            {
                if (kind != null && StepOf(card.FID)?.BaseID == kind)
                    return card;
            }

            return null;
        }
    }

    /// <summary>How many stages of its mission are won. Null if that is not on the map.</summary>
    public int? Stage => Target is { } id && MissionManager.Instance.IsMissionVisible(id)
        ? Profile.GetMissionStat(MissionManager.Instance.FindMission(id)!.Hash)?.Stage ?? 0
        : null;

    /// <summary>Some member, no matter who, stands where it is to lead, or is being promoted to there.</summary>
    /// <remarks>What the first lesson has asked for is no answer to a later one.</remarks>
    public bool IsMastered => StepOf(Target) is { } goal && Array.Exists(
        Profile.SquadCards,
        card => (this == UpgradeSquad || card.FID != UpgradeSquad.Target) && StepOf(card.FID) is { } now
            && now.Level + (card.UnderConstruction() ? 1 : 0) >= goal.Level);

    /// <summary>The player has got there, with the guides or without; or, once it is due, there is nobody left to teach.</summary>
    bool IsDone => this == SecondBuilder ? Profile.NumBuilders() > 1
        : Building is { } building ? Standing is { } card && LevelOf(card) >= building.Level
        : this == UpgradeSquad || this == UpgradeSquadB ? IsMastered || (IsDue && !HasPupilInBoat)
        : Screen == MenuModes.Archipelago && Target != null && IsDue && !HasStageToTeach;

    /// <summary>It cannot be paid or has no place yet, what is to be raised still has to be built, or its swap is made.</summary>
    bool IsOutOfReach
    {
        get
        {
            if (this == EquipSquad)
                return given == this && !HasSwap;
            if (this == SecondBuilder)
                return !UIBuildersDialog.IsNextAffordable;
            if (Building is not { } wanted)
                return false;
            if (Standing is not { } card)
                return wanted.PrevLevelDefinition() is not { Level: 0 } offer || UIBuildPanel.Obstacle(offer) != null
                    || !MenuMode_MainMenu.IsBuildingAffordable(offer);

            return card.UnderConstruction()
                ? card.GetFinishCost() > 0
                : !MenuMode_MainMenu.IsBuildingAffordable(BuildingCardDefinition.Definition(card));
        }
    }

    /// <summary>The two whom the guides have named still sit as they did. The boat is also manned before a raid.</summary>
    static bool HasSwap => BarrackCardDefinition.Squad(Profile.Rules).ConvertAll(member => member.IID) is var squad
        && squad.Contains(Lessons.EquipSquadOld!) && !squad.Contains(Lessons.EquipSquadNew!);

    /// <summary>Nobody spends medals on a pupil who has lost his seat.</summary>
    bool HasPupilInBoat => Pupil is { } pupil
        && BarrackCardDefinition.BuildBarrackList() is [({ AssignedIIDs: { } seats }, _), ..] && seats.Contains(pupil.IID);

    /// <summary>The advanced boot camp goes on for squads that are stronger than its pupils.</summary>
    bool HasStageToTeach => Stage is { } stage && (stage < 1 || this != PlayAdvBootCamp);

    static ProfileManager Profile => ProfileManager.Instance;

    static SquadCardDefinition? StepOf(string? friendlyID) =>
        CardDefinitionManager.Instance.CardDefinition<SquadCardDefinition>(friendlyID);

    /// <summary>Of one that is being raised, the next; but the hand still leads to a free end, or the player would wait.</summary>
    static int LevelOf(MetaCard building) => BuildingCardDefinition.Definition(building)!.Level
        + (building.UnderConstruction() && building.GetFinishCost() > 0 ? 1 : 0);
}
