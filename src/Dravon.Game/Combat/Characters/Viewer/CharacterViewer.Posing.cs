/*
 * Poses, places and equips the figure that the viewer shows, either a skin instance or a spawned
 * character. SetWeaponPose only stores a request; OnStep writes it to the animator on each step
 * until the values read back, then marks the pose active and runs the callback. The other triggers
 * go to the animator at once. AttachWeight and RemoveWeight exchange a spawned character's weapons
 * for a weight and back, with weightGO as the link between the two calls.
 */
namespace Dravon;

public sealed partial class CharacterViewer
{
    const string WeightName = "GYM_Weight";

    static readonly int AnimID_Weapon = Hash("Weapon"), AnimID_Random = Hash("Random"), AnimID_Evo = Hash("EvoBool");
    static readonly int AnimID_LevelUpTrigger = Hash("LevelUpTrigger");
    static readonly int AnimState_LevelUpEnter = Hash("FullBody.LevelUpEnter"), AnimState_LevelUpLoop = Hash("FullBody.LevelUpLoop");
    static readonly int WorldScaleID = Shader.Id("_ObjWorldScale");

    SceneObject? weightGO;
    float poseWeapon, poseRandom;
    /// <summary>
    /// A pending request has poseRefreshOnUpdate set and poseIsActive clear; confirmation swaps the
    /// two. Both are false before the first request.
    /// </summary>
    bool poseEvo, poseRefreshOnUpdate, poseIsActive;
    /// <summary>
    /// Belongs to the latest request: a SetWeaponPose made before confirmation replaces it, and the
    /// earlier callback is not called.
    /// </summary>
    Action? onPoseIsActive;

    /// <summary>
    /// The skin instance wins if both figures exist.
    /// </summary>
    Transform? Shown => skinInstance != null ? skinInstance.Transform : enemyInstance.Alive?.Transform;

    /// <summary>
    /// Null without a spawned character, so a plain skin instance gets no weight and has no weapons
    /// to hide.
    /// </summary>
    Transform? SpawnedHand => enemyInstance.Alive?.Get<CharacterSkinInstance>().Alive?.AvatarRoot().Alive
        ?.FindBone(CharController.WeaponHand);

    protected override void OnStep()
    {
        // An animator that is missing or not ready leaves the request pending for a later step.
        if (!poseRefreshOnUpdate || Animator().Alive is not { Ready: true } animator)
            return;

        animator.SetFloat(AnimID_Weapon, poseWeapon);
        animator.SetFloat(AnimID_Random, poseRandom);
        animator.SetBool(AnimID_Evo, poseEvo);

        // A spawned character may not have the menus' controller yet.
        if (animator.GetFloat(AnimID_Weapon) != poseWeapon || animator.GetFloat(AnimID_Random) != poseRandom
            || animator.GetBool(AnimID_Evo) != poseEvo)
            return;

        (poseRefreshOnUpdate, poseIsActive) = (false, true);
        // The flags are settled before this call, so a callback that asks for another pose leaves
        // that new request pending.
        onPoseIsActive?.Invoke();
    }

    public Animator? Animator() => skinInstance.Alive?.Animator.Alive ?? enemyInstance.Alive?.AssetInstance()?.Animator;

    public Vector3 GetSkinPosition() => Shown.Alive?.LocalPosition ?? Vector3.Zero;

    public Vector3 GetSkinRotation() => Shown.Alive?.LocalEulerAngles ?? Vector3.Zero;

    public Vector3 GetSkinScale() => Shown.Alive?.LocalScale ?? Vector3.One;

    public void SetSkinPosition(Vector3 position)
    {
        skinInstance.Alive?.Transform.LocalPosition = position;
        enemyInstance.Alive?.Transform.LocalPosition = position;
    }

    public void SetSkinRotation(Vector3 degrees)
    {
        skinInstance.Alive?.Transform.LocalEulerAngles = degrees;
        enemyInstance.Alive?.Transform.LocalEulerAngles = degrees;
    }

    public void SetSkinScale(Vector3 scale)
    {
        enemyInstance.Alive?.Transform.LocalScale = scale;
        if (skinInstance == null)
            return;

        // The scale must be set before the loop reads WorldScale, which also takes in the parents:
        // 2 under a parent at 0.5 gives the shader 1.
        skinInstance.Transform.LocalScale = scale;
        // Bind gave these renderers materials of their own, so the value reaches no other figure.
        foreach (var renderer in skinInstance.Renderers)
            renderer.Material.Alive?.Set(WorldScaleID, new Vector4(skinInstance.Transform.WorldScale, 0));
    }

    public void SetSkinLayer(int layer, bool recursive) => skinInstance.Alive?.Host.SetLayer(layer, recursive);

    /// <summary>A spawned character is no child of the stage, and does not follow it by itself.</summary>
    public void RefreshPosition() => enemyInstance.Alive?.Transform.Position = Stage.Position;

    /// <summary>
    /// Switches the skin's bound renderers and not its object, so what it carries is left as it
    /// was.
    /// </summary>
    public void SetVisibility(bool visible) => skinInstance.Alive?.Show(visible);

    /// <param name="weapon">How the weapon is held: its animation index.</param>
    /// <param name="random">From 0 to 1; chooses among the stances.</param>
    /// <param name="callback">Called once, when the animator has taken the pose.</param>
    /// <param name="evo">It is in training for a promotion.</param>
    public void SetWeaponPose(float weapon, float random, Action? callback = null, bool evo = false)
    {
        (poseWeapon, poseRandom, onPoseIsActive, poseEvo) = (weapon, random, callback, evo);
        (poseRefreshOnUpdate, poseIsActive) = (true, false);
    }

    public bool GetPoseIsActive() => poseIsActive;

    /// <summary>One who is cheering already begins the cheer again, without the run-up.</summary>
    public void SetLevelUpTrigger()
    {
        if (Animator().Alive is not { } animator)
            return;

        // Nothing is set during the run-up, since a trigger set there could stay pending and start
        // a second cheer later.
        if (animator.Current().Path == AnimState_LevelUpLoop)
            animator.Play(AnimState_LevelUpLoop);
        else if (animator.Current().Path != AnimState_LevelUpEnter)
            animator.SetTrigger(AnimID_LevelUpTrigger);
    }

    public void SetRewardTrigger() => Animator().Alive?.SetTrigger(Hash("RewardTrigger"));

    public void SetSelectTrigger() => Animator().Alive?.SetTrigger(Hash("SelectTrigger"));

    public void SetTutorialTrigger(bool left) =>
        skinInstance.Alive?.Animator.Alive?.SetTrigger(Hash(left ? "TutorialLeftTrigger" : "TutorialRightTrigger"));

    public void SetExitTutorialTrigger() => skinInstance.Alive?.Animator.Alive?.SetTrigger(Hash("ExitTutorialTrigger"));

    public void SetTutorialShaderKeywords()
    {
        foreach (var renderer in Host.AllBelow<Renderer>(inactive: false))
        {
            // Its own copy: a weapon shares its material with the whole world.
            if (renderer.Material.Alive is not { } material)
                continue;

            // The opposite keyword goes first so that the two are not set together, and the check
            // below keeps a repeated call from adding a duplicate.
            material.Keywords.Remove("OUTLINE_OFF");
            if (!material.HasKeyword("OUTLINE_ON"))
                material.Keywords.Add("OUTLINE_ON");
        }
    }

    /// <summary>A spawned character lifts the weight that lies beside the viewer, in place of its weapon.</summary>
    public void AttachWeight()
    {
        weightGO = weightGO.Alive ?? Transform.Parent.Alive?.Host.Below(WeightName);
        if (weightGO == null || SpawnedHand.Alive is not { } hand)
            return;

        CharController.Hold(weightGO.Transform, hand);
        // On the hand's layer, the weight is drawn by the same cameras as the hand.
        weightGO.SetLayer(hand.Host.Layer, below: true);
        ShowWeaponsInHand(false);
    }

    public void RemoveWeight()
    {
        weightGO = weightGO.Alive ?? Host.Below(WeightName);
        // With no weight found, the weapons stay as they are.
        if (weightGO == null)
            return;

        PutWeightAway();
        ShowWeaponsInHand(true);
    }

    static int Hash(string name) => Engine.Animator.Hash(name);

    void ShowWeaponsInHand(bool shown)
    {
        // AllBelow also reaches objects that are switched off unless told otherwise, so hidden
        // weapons can be found and shown again.
        foreach (var weapon in SpawnedHand.Alive?.Host.AllBelow<Weapon>() ?? [])
            weapon.Host.Active = shown;
    }

    void PutWeightAway()
    {
        // It goes back under the viewer's parent because the next AttachWeight, with the reference
        // cleared, searches from there.
        weightGO.Alive?.Transform.SetParent(Transform.Parent);
        weightGO.Alive?.Active = false;
        weightGO = null;
    }
}
