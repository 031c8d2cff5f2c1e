/*
 * Holds a mine's state, its models and its distance checks. OnStep repeats Initialise until the
 * mine has a building and island cards, and after that only raises the model that the current mode
 * calls for. The mine's actions poll the range checks and call the Trigger methods, which set
 * Mode, and for reveal and explosion also swap the models and restart revealTimer. Mine and crater
 * share that timer, as only one of them rises at a time.
 */
namespace Dravon;

/// <summary>A mine in its patch: hidden from raiders, it comes up when they are near. Its actions set it off.</summary>
public sealed class MineController : Script
{
    /// <summary>
    /// Reveal and Explode last while their model rises, and OnStep then moves them to their
    /// finished modes. A mine that is already used up starts at ExplodeFinished.
    /// </summary>
    public enum MineMode
    {
        Asleep,
        Primed,
        Reveal,
        RevealFinished,
        Explode,
        ExplodeFinished,
    }

    /// <summary>
    /// The ranges are nested and their limits excluded: at 5 the squad is in the first two, and at
    /// exactly 2 not yet in the last.
    /// </summary>
    const float DistancePrime = 9, DistanceReveal = 6, DistanceExplode = 2;
    const float RevealMaxTime = 0.1f;

    public PrefabLink? MinePrefabLink, DestroyedPrefabLink, ArmedVFXPrefabLink;
    public SceneObject? RevealVFXPrefab, ExplodeVFXPrefab;

    SceneObject? mineObj, destroyedObj, armedVFXObj;
    float mineHeight, destroyedHeight;
    float revealTimer;
    bool initialised, consumed;

    public MineMode Mode { get; private set; }

    [Runtime] public BuildingController? OwnerBuilding { get; set; }

    /// <summary>Only its owner sees a mine in advance, and only a player's mine can be used up.</summary>
    public static (bool Visible, bool Consumed) GetMineArmedStatus(BuildingController? building, IslandCards? islandCards)
    {
        if (building == null || islandCards == null)
            return (false, true);

        var island = LevelBuilder.Instance.GetIslandType();
        var visible = LevelBuilder.Instance.IsEditorLevel()
            && (island == LevelBuilder.IslandType.Local || RBaseManager.Instance.EnteredRBase)
            && !MenuMode_IslandInspector.IsShowingIslandForPlayer();
        // A building without a card counts as used up, because null is not equal to false; on a
        // PvE island none does.
        return (visible, island != LevelBuilder.IslandType.PvE && islandCards.Card(building.BuildingCardMetaID)?.AmmoConsumed() != false);
    }

    protected override void OnCreated()
    {
        mineObj = AttachLinkedObject(MinePrefabLink);
        destroyedObj = AttachLinkedObject(DestroyedPrefabLink);
        armedVFXObj = AttachLinkedObject(ArmedVFXPrefabLink);
        SetVisibility(mineVisibility: false, destroyedVisibility: false);
    }

    protected override void OnStarted() => Initialise();

    protected override void OnStep()
    {
        if (!initialised)
            Initialise();
        else if (Mode == MineMode.Reveal && Rise(mineObj, mineHeight, Clock.Delta))
            Mode = MineMode.RevealFinished;
        else if (Mode == MineMode.Explode && Rise(destroyedObj, destroyedHeight, Clock.Delta))
            Mode = MineMode.ExplodeFinished;
    }

    /// <summary>It tries again in every step until it lies in a building.</summary>
    public void Initialise()
    {
        // On this layer the mine is only on display: it needs no building or cards and stays
        // asleep, so no heights are measured.
        if (Host.Layer == (int)Layers.User_UI3D)
        {
            (consumed, Mode, initialised) = (false, MineMode.Asleep, true);
            SetVisibility(mineVisibility: true, destroyedVisibility: false);
            return;
        }

        if (Host.Above<BuildingController>().Alive is not { } building || MissionManager.GetIslandCards() is not { } cards)
            return;

        (var visible, consumed) = GetMineArmedStatus(OwnerBuilding = building, cards);
        if (consumed)
            building.InstantDestroy();
        else if (!building.IsActive) // a mine that is spawned late must not end the fight at its patch
            building.Sleep();

        // Where mines are visible, a used one shows its crater instead; elsewhere both stay
        // hidden.
        SetVisibility(visible && !consumed, visible && consumed);
        Mode = consumed ? MineMode.ExplodeFinished : MineMode.Asleep;
        (mineHeight, destroyedHeight, initialised) = (HeightOf(mineObj), HeightOf(destroyedObj), true);
    }

    public void SetVisibility(bool mineVisibility, bool destroyedVisibility)
    {
        mineObj.Alive?.Active = mineVisibility;
        armedVFXObj.Alive?.Active = mineVisibility;
        destroyedObj.Alive?.Active = destroyedVisibility;
    }

    public bool IsConsumed() => consumed;

    public bool InPrimeRange() => GetDistanceToNearestSquadMember() < DistancePrime;

    public bool InRevealRange() => GetDistanceToNearestSquadMember() < DistanceReveal;

    public bool InExplodeRange() => GetDistanceToNearestSquadMember() < DistanceExplode;

    public float GetDistanceToNearestSquadMember() => SquadController.Instance.DistanceToNearest(Transform.Position);

    public void TriggerPrime()
    {
        Mode = MineMode.Primed;
        Audio.Post("CS/MineField1_Intro", Host);
    }

    public void TriggerReveal()
    {
        MachineParts.ShowEffect(RevealVFXPrefab, Transform);
        SetVisibility(mineVisibility: true, destroyedVisibility: false);
        (Mode, revealTimer) = (MineMode.Reveal, 0);
        // Adding no time puts the model a full height down at once, so that it does not stand in
        // place before the next step.
        Rise(mineObj, mineHeight, 0);
        Audio.Post("CS/MineField2_Reveal", Host);
    }

    public void TriggerExplode()
    {
        MachineParts.ShowEffect(ExplodeVFXPrefab, Transform);
        SetVisibility(mineVisibility: false, destroyedVisibility: true);
        (Mode, revealTimer) = (MineMode.Explode, 0);
        Rise(destroyedObj, destroyedHeight, 0);
        Audio.Post("CS/MineField3_Explode", Host);
    }

    /// <summary>Of all its meshes, in the mine's own units.</summary>
    float HeightOf(SceneObject? part)
    {
        var boxes = Array.ConvertAll(part.Alive?.AllBelow<MeshRenderer>() ?? [], mesh => mesh.Bounds);
        // Bounds are in world units, so the scale is divided out to suit the local offset in Rise:
        // meshes from 1 to 3 at scale 2 give 1. Without meshes the height is 0, and the part does
        // not sink.
        return boxes.Length == 0 ? 0 : (boxes.Max(box => box.Max.Y) - boxes.Min(box => box.Min.Y)) / Transform.WorldScale.Y;
    }

    SceneObject? AttachLinkedObject(PrefabLink? link)
    {
        link.Alive?.Initialise();
        var instance = link.Alive?.PrefabInstance;
        instance.Alive?.Transform.MountOn(Transform);
        return instance;
    }

    /// <returns>Whether it is all the way up.</returns>
    bool Rise(SceneObject? part, float height, float seconds)
    {
        // The cap makes the timer end at exactly RevealMaxTime, where the offset is 0. Half way,
        // at 0.05, a part of height 1 is still 0.5 down.
        revealTimer = MathF.Min(revealTimer + seconds, RevealMaxTime);
        part.Alive?.Transform.LocalPosition = Vector3.Down * ((1 - revealTimer / RevealMaxTime) * height);
        return revealTimer >= RevealMaxTime;
    }
}
