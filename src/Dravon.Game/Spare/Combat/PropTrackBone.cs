/*
 * Moves a prop along with a bone of the character it starts under. OnStarted finds the bone and
 * the animator through the parent before it hands the prop to its partition. OnLateStep then
 * copies the bone's world pose while TrackWeight gives more than 0.9.
 */
namespace Dravon;

/// <summary>A prop that leaves its character's hierarchy, and follows one of its bones while the clip says so.</summary>
public sealed class PropTrackBone : Script
{
    static readonly int AnimVAR_Curve_TrackWeight = Animator.Hash("PropTrackWeight");

    public bool UseAnimCurveWeight = true;
    public string BoneName = "";
    public PartitionID TargetPartition = PartitionID.Allies;

    /// <summary>It follows once, whatever the clip says.</summary>
    public bool ForceTracking;

    Transform? trackBone;
    Animator? ownerAnim;

    protected override void OnStarted()
    {
        var owner = Transform.Parent.Alive?.Host;
        ownerAnim = owner.Alive?.Below<Animator>();
        if (BoneName.Length > 0 && owner.Alive?.Below<CharController>().Alive is { } character)
            trackBone = CharController.SearchHierarchyForBone(character.Transform, BoneName);
        SceneManager.AddToPartition(Host, TargetPartition);
    }

    protected override void OnLateStep()
    {
        if (TrackWeight() > 0.9f && trackBone != null)
            (Transform.Position, Transform.Rotation) = (trackBone.Position, trackBone.Rotation);
    }

    public float TrackWeight()
    {
        // Reading uses up the forced step, so a second call goes by the clip again. Without the
        // curve or an animator the weight is 1, which passes the 0.9 threshold.
        var forced = ForceTracking;
        ForceTracking = false;
        return !forced && UseAnimCurveWeight && ownerAnim != null ? ownerAnim.GetFloat(AnimVAR_Curve_TrackWeight) : 1;
    }
}
