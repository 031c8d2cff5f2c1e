namespace Dravon;

public partial class CharController
{
    public const string WeaponHand = "R_Hand_Prop";

    protected const int WeaponLayer = (int)Layers.User_Bullet_PassThrough;

    /// <summary>Radians a second.</summary>
    const float TossSpin = 7;

    /// <summary>Enough to stop what is round. It would roll on for as long as somebody looks.</summary>
    const float TossDrag = 3;

    readonly List<Transform> weapon = [];
    readonly List<WeaponProjectile?> weaponProjectileList = [];
    readonly List<Transform> prop = [];
    readonly OrderedDictionary<string, SceneObject> equipmentMap = [];
    Transform? headBone, neckBone, gameRootBone;
    SceneObject? crownInstance, crownPersonal, crownCartel;

    /// <summary>In the order in which they were attached.</summary>
    public IReadOnlyList<Transform> Weapons => weapon;

    /// <summary>For each of <see cref="Weapons"/> what fires it, if anything does.</summary>
    public List<WeaponProjectile?> WeaponProjectileList => weaponProjectileList;

    /// <summary>The weapons were dropped, and remove themselves.</summary>
    public bool WeaponDetached { get; private set; }

    public Transform? TransformLeftFoot { get; private set; }

    public Transform? TransformRightFoot { get; private set; }

    public bool HasHead => GetHead() != null;

    public static Transform? SearchHierarchyForBone(Transform current, string name) =>
        Helper.FindInChildren(current, name);

    public static string GetWeaponParentBoneName(WeaponProjectile? weapon) =>
        weapon.Alive?.WeaponDBInstance?.ParentNode is { Length: > 0 } bone ? bone : WeaponHand;

    /// <summary>Shows the thing on the bone, so placed that its grip lies there.</summary>
    public static void Hold(Transform thing, Transform bone, Transform? grip = null)
    {
        thing.SetParent(bone, keepWorld: false);
        thing.SetLocal(-(grip.Alive?.LocalPosition ?? Vector3.Zero), Quaternion.Identity, Vector3.One);
        thing.Host.Active = true;
    }

    /// <summary>Sends what is dropped tumbling up, and a little ahead of what it fell from.</summary>
    public static void Toss(Body body, Transform from)
    {
        var (up, right) = (Rng.Range(0.5f, 2), from.Right);
        var throwing = new Vector3(Rng.Range(-right.X, right.X), up, Rng.Range(-right.Z, right.Z))
            + from.Forward * Rng.Range(0, 0.25f);
        body.PushAt(throwing * 3, body.WorldCenterOfMass + Rng.OnSphere * 50, ForceMode.VelocityChange);

        // So long a lever only chooses the axis: with all of that spin, the ground would bat it into the sky.
        (body.AngularVelocity, body.AngularDrag) = (body.AngularVelocity.Normalized * TossSpin, TossDrag);
    }

    public static void MoveToLayer(Transform root, int layer) => root.Host.SetLayer(layer, below: true);

    public Transform? GetHead() => Bone(ref headBone, "Head");

    public Transform? GetNeck() => Bone(ref neckBone, "Neck");

    public Transform? GetGameRoot() => Bone(ref gameRootBone, "GameRoot");

    /// <returns>Zero for a figure without a head.</returns>
    public Vector3 GetHeadPos() => GetHead().Alive?.Position ?? Vector3.Zero;

    public Vector3 GetGameRootPos() => GetGameRoot().Alive?.Position ?? Vector3.Zero;

    /// <summary>Only once the head has been asked for.</summary>
    public void SetHeadScale(float scale) => headBone.Alive?.LocalScale = new Vector3(scale);

    /// <summary>Finds the feet that a shadow follows.</summary>
    public void CreateShadow() => (TransformLeftFoot, TransformRightFoot) =
        (SearchHierarchyForBone(Transform, "L_Foot"), SearchHierarchyForBone(Transform, "R_Foot"));

    public void ClearWeapons()
    {
        weapon.Clear();
        weaponProjectileList.Clear();
    }

    /// <summary>A weapon that cannot fire is listed, but stays where it is.</summary>
    public void AddWeapon(Transform? weaponToAttach)
    {
        if (weaponToAttach == null)
            return;

        var gun = weaponToAttach.Get<WeaponProjectile>();
        weapon.Add(weaponToAttach);
        weaponProjectileList.Add(gun);
        MoveToLayer(weaponToAttach, WeaponLayer);
        if (gun == null)
            return;

        Attach(weaponToAttach, gun);
        (gun.OwnerTypeMask, gun.WeaponIndex) = (GetCharacterTypeMask(), weapon.Count - 1);
    }

    /// <summary>Counts it among its weapons, wherever it hangs.</summary>
    public void ListWeapon(WeaponProjectile gun)
    {
        weapon.Add(gun.Transform);
        weaponProjectileList.Add(gun);
    }

    public void AttachWeaponToPropBone(Transform weaponT, Transform? rightHandLocator, string boneName)
    {
        WeaponDetached = false;
        Hold(weaponT, BoneOrRoot(boneName), rightHandLocator);
    }

    public Transform? GetWeapon() => weapon.Count > 0 ? weapon[0] : null;

    public Weapon? GetWeaponComponent() => GetWeapon().Alive?.Get<Weapon>();

    /// <returns>The first one for an index past the last.</returns>
    public WeaponProjectile? GetWeaponProjectile(int index = 0) => weaponProjectileList.Count == 0
        ? null
        : weaponProjectileList[index < weaponProjectileList.Count ? index : 0];

    public void DoFire(int shots, Vector3? targetPos = null)
    {
        for (var i = 0; i < weaponProjectileList.Count; i++)
            weaponProjectileList[i].Alive?.FireMultiple(targetPos, shots);
    }

    public void DetachWeapon(float deleteTime)
    {
        if (WeaponDetached)
            return;

        foreach (var gun in weaponProjectileList)
            gun.Alive?.DropWeapon(deleteTime);
        WeaponDetached = true;
    }

    public void ReattachWeapon()
    {
        if (!WeaponDetached)
            return;

        WeaponDetached = false;
        for (var i = 0; i < weapon.Count; i++)
        {
            if (weapon[i] == null)
                continue;

            Attach(weapon[i], weaponProjectileList[i]);
            if (weapon[i].Get<Body>().Alive is { } body)
                (body.IsKinematic, body.UseGravity) = (true, false);
            weaponProjectileList[i].Alive?.RigidBodyCollider.Alive?.Enabled = false;
        }
    }

    public void EnableWeapon(bool enable)
    {
        foreach (var gun in weaponProjectileList)
            gun.Alive?.Host.Active = enable;
    }

    public void DestroyWeapon()
    {
        if (WeaponDetached)
            return;

        foreach (var carried in weapon)
            Pooled.Release(carried.Alive?.Host);
        ClearWeapons();
    }

    public void AddProp(Transform newProp) => prop.Add(newProp);

    public void DestroyProps()
    {
        foreach (var held in prop)
            Destroy(held.Alive?.Host);
        prop.Clear();
    }

    public void AttachEquipmentToBone(Transform equipment, string? boneName, string equipmentID)
    {
        WeaponDetached = false;
        Hold(equipment, BoneOrRoot(boneName));
        equipmentMap[equipmentID] = equipment.Host;
        equipment.Get<DestroyDelayed>().Alive?.Enabled = false; // it may have been dropped in an earlier life
        Burn(equipment.Host, true);
    }

    public SceneObject? GetEquipment(string equipmentID) => equipmentMap.GetValueOrDefault(equipmentID);

    /// <summary>Forgets it, and leaves it where it hangs.</summary>
    public void ReleaseEquipment(SceneObject equipment)
    {
        for (var i = equipmentMap.Count - 1; i >= 0; i--)
        {
            if (equipmentMap.GetAt(i).Value == equipment)
                equipmentMap.RemoveAt(i);
        }
    }

    public void ReleaseAllEquipment() => equipmentMap.Clear();

    public void DropEquipment(string equipmentID, float destroyDelayed) =>
        DropEquipment(GetEquipment(equipmentID), destroyDelayed);

    public void DropEquipment(SceneObject? equipment, float destroyDelay)
    {
        if (equipment == null)
            return;

        ReleaseEquipment(equipment);
        Burn(equipment, false);
        SceneManager.AddToPartition(equipment, PartitionID.Enemy);
        var countdown = equipment.GetOrAdd<DestroyDelayed>();
        countdown.InitialiseDestroyDelayed(destroyDelay);
        countdown.Enabled = true;
        if (equipment.Get<Body>().Alive is not { } body)
            return;

        body.IsKinematic = false;
        body.Get<Collider>().Alive?.Enabled = true;
        body.Host.Layer = (int)Layers.User_Enemy;
        Toss(body, Transform);
    }

    public void DropAllEquipment(float destroyDelay)
    {
        foreach (var equipment in equipmentMap.Values.ToArray())
            DropEquipment(equipment, destroyDelay);
    }

    public void SetEquipmentLayer(int layer)
    {
        foreach (var equipment in equipmentMap.Values)
            equipment.Alive?.SetLayer(layer, below: true);
    }

    public void BurnEquipment(bool burns)
    {
        foreach (var equipment in equipmentMap.Values)
        {
            if (equipment != null)
                Burn(equipment, burns);
        }
    }

    /// <summary>It can then be neither seen nor hit.</summary>
    public void DisableRender() => SetPresent(false);

    public void EnableRender() => SetPresent(true);

    /// <summary>Its outline only, not the shapes that take hits.</summary>
    public void EnableColliders(bool state) => Switch<MovementCapsule>(Host, state);

    public void EnableSkinnedRenderers(bool state) => Switch<SkinnedRenderer>(Host, state);

    /// <param name="layer">-1 leaves the crown on its own.</param>
    public void DoMaintainCrowns(bool doPersonalCrown, bool doCartelCrown, int layer, bool frontend)
    {
        if (!doPersonalCrown && !doCartelCrown)
        {
            Destroy(crownInstance);
            crownInstance = crownPersonal = crownCartel = null;
            return;
        }

        if (crownInstance == null)
            PutOnCrown(layer, frontend);
        crownPersonal.Alive?.Active = doPersonalCrown;
        crownCartel.Alive?.Active = doCartelCrown;
    }

    public void SetCrownVisibility(bool visible)
    {
        if (crownInstance != null)
            Switch<Renderer>(crownInstance, visible);
    }

    protected static void Switch<T>(SceneObject root, bool on) where T : Component
    {
        using var components = new Scratch<T>();
        root.AllBelow(components.List);
        foreach (var component in components.List)
            component.Enabled = on;
    }

    /// <summary>Leaves the body bare for whoever takes it from the pool next.</summary>
    protected void ShedEverything()
    {
        DestroyWeapon();
        ClearWeapons();
        WeaponDetached = false;
        DestroyProps();
        foreach (var (_, equipment) in equipmentMap)
            Pooled.Release(equipment);
        ReleaseAllEquipment();
        DoMaintainCrowns(false, false, layer: -1, frontend: false);
    }

    /// <summary>A jetpack burns only on somebody's back.</summary>
    static void Burn(SceneObject equipment, bool burns) => equipment.Below("Flames").Alive?.Active = burns;

    Transform? Bone(ref Transform? known, string name) => known = known.Alive ?? SearchHierarchyForBone(Transform, name);

    Transform BoneOrRoot(string? name) =>
        string.IsNullOrEmpty(name) ? Transform : SearchHierarchyForBone(Transform, name).Alive ?? Transform;

    void Attach(Transform carried, WeaponProjectile? gun) =>
        AttachWeaponToPropBone(carried, gun.Alive?.RightHandLocator.Alive?.Transform, GetWeaponParentBoneName(gun));

    void SetPresent(bool present)
    {
        Switch<Renderer>(Host, present);
        foreach (var collider in Host.AllBelow<Collider>())
        {
            if (collider is not MovementCapsule)
                collider.Enabled = present;
        }
    }

    void PutOnCrown(int layer, bool frontend)
    {
        var name = frontend ? "Combined_Crown_MenuScreens" : "Combined_Crown";
        if (GameResourceHolder.Instance.Alive?.GetReferencedPrefab(name).Alive is { } template)
            template.Copy(crownInstance = new SceneObject("Crown"));
        else
            crownInstance = EnemyManager.Instance.CrownPrefab.Alive?.Host.Copy();
        if (crownInstance == null)
            return;

        Hold(crownInstance.Transform, GetHead().Alive ?? Transform);
        (crownPersonal, crownCartel) = (crownInstance.Below("Solo Crown"), crownInstance.Below("Cartel Crown"));
        if (layer != -1)
            MoveToLayer(crownInstance.Transform, layer);
    }
}
