namespace Dravon;

public sealed partial class BuildingController
{
    /// <summary>Where the models stand; without it, at the root.</summary>
    public SceneObject? BuildingPositioner;
    public PrefabLink? BuildingPrefabLink, DestroyedPrefabLink;

    SceneObject? mainIntactObj, mainDestroyedObj;
    Box destroyedBounds;
    bool visibilityControlActive, visibilityControlIntact, visibilityControlDestroyed;
    Tween? tweenDescriptor;

    [Runtime] public bool CreatedObjects { get; set; }

    /// <summary>The box around the standing model, in the world, as it was built.</summary>
    public Box IntactBounds { get; private set; }

    public void SetObjectVisibility(bool mainActive, bool destroyedActive)
    {
        mainIntactObj.Alive?.Active = mainActive;
        mainDestroyedObj.Alive?.Active = destroyedActive;
    }

    /// <summary>Fresh from the layout's tray and still in the player's hand, so no ground is paved for it.</summary>
    public bool AwaitsPlace
    {
        get;
        set
        {
            field = value;
            LevelBuilder.Instance.RenewGroundDetail();
        }
    }

    /// <summary>Holds both models hidden, and afterwards shows again what was shown.</summary>
    public void SetVisibilityControlActive(bool active)
    {
        if (active == visibilityControlActive)
            return;

        visibilityControlActive = active;
        if (active)
        {
            visibilityControlIntact = mainIntactObj.Alive?.Active == true;
            visibilityControlDestroyed = mainDestroyedObj.Alive?.Active == true;
        }

        SetObjectVisibility(!active && visibilityControlIntact, !active && visibilityControlDestroyed);
    }

    public void UpdateVisibilityControl()
    {
        if (visibilityControlActive)
            SetObjectVisibility(false, false);
    }

    /// <summary>Its box is off from the start and only measures it: clicks and shots meet the models.</summary>
    public void SetEditorColliderActive(bool active) => Get<Collider>().Alive?.Enabled = active;

    /// <summary>Clears the stage for a cutscene.</summary>
    public void HideBuilding()
    {
        SetObjectVisibility(!CanCollapse, false);
        collapseVFXObj.Alive?.Active = false; // the dust would hang before a scene that is played here
        KillActiveEnemies();
        ActionScene.Alive?.Host.Active = false;
        Host.Below("StaticParts").Alive?.Active = false;
        GetGridCell(ActiveCards).Alive?.PlacementObj.Alive?.Active = false;

        var laid = SceneManager.GetPartition(PartitionID.Enemy).AllBelow<MineController>();
        foreach (var mine in Host.AllBelow<MineController>().Concat(laid.Where(mine => mine.OwnerBuilding == this)))
            mine.SetVisibility(false, false);
    }

    public void DestroyBuildingObjects()
    {
        DestroyObject(ref mainIntactObj);
        DestroyObject(ref mainDestroyedObj);
        CreatedObjects = false;
    }

    /// <summary>Puts a copy of a template into a slot, in place of what was there.</summary>
    public void CreateObject(SceneObject template, ref SceneObject? slot, Vector3 position, Quaternion rotation)
    {
        DestroyObject(ref slot);
        slot = template.Get<PoolObject>() != null ? SceneManager.ObjectPools?.Instantiate(template) : template.Copy();
        if (slot == null)
            return;

        Seat(slot, position, rotation);
        hitTint = Host.Below<TintChildMaterials>();
        FindLogicTimeline();

        var body = slot.GetOrAdd<Body>();
        (body.IsKinematic, body.UseGravity) = (true, false);
    }

    public void GetIntactInitialPosRotWorld(out Vector3 position, out Quaternion rotation)
    {
        var place = (BuildingPositioner.Alive ?? Host).Transform;
        (position, rotation) = (place.Position, place.Rotation);
    }

    public void GetIntactInitialPosRotLocal(out Vector3 position, out Quaternion rotation)
    {
        (position, rotation) = (Vector3.Zero, Quaternion.Identity);
        if (BuildingPositioner == null)
            return;

        position = Transform.ToLocal(BuildingPositioner.Transform.Position);
        rotation = BuildingPositioner.Transform.Rotation * Quaternion.Inverse(Transform.Rotation);
    }

    /// <summary>Moves the whole building to a point in the world.</summary>
    public void TweenMove(Vector3 destination, Func<float, float> ease, float seconds)
    {
        tweenDescriptor?.Cancel();
        tweenDescriptor = Tween.Move(Host, destination, seconds).Ease(ease).Then(() => tweenDescriptor = null);
    }

    static void DestroyObject(ref SceneObject? slot)
    {
        Pooled.Release(slot);
        slot = null;
    }

    /// <returns>False if the model has nothing to draw.</returns>
    static bool FindBounds(SceneObject? model, out Box bounds)
    {
        bounds = default;
        if (model == null)
            return false;

        foreach (var link in model.AllBelow<PrefabLink>())
            link.Initialise();
        DropExtraDetail(model);

        var renderers = model.AllBelow<MeshRenderer>();
        if (renderers.Length == 0)
            return false;

        bounds = renderers[0].Bounds;
        foreach (var renderer in renderers)
            bounds.Enclose(renderer.Bounds);
        return true;
    }

    static void DropExtraDetail(SceneObject top)
    {
        if (!DeviceSettings.PerfIsLessThan(ProjectGlobals.MinShadowPerf))
            return;

        foreach (var renderer in top.AllBelow<MeshRenderer>())
        {
            if (GridCell.IsExtraDetail(renderer.Host))
                Destroy(renderer.Host);
        }
    }

    /// <summary>Gathers parts, where they are, under a new child.</summary>
    static void Regroup(string name, SceneObject parent, List<Transform> parts)
    {
        if (parts.Count == 0)
            return;

        var group = new SceneObject(name).Transform;
        group.SetParent(parent.Transform, keepWorld: false);
        foreach (var part in parts)
            part.SetParent(group);
    }

    void CreateBuildingObjects()
    {
        BuildingPrefabLink.Alive?.Initialise();
        DestroyedPrefabLink.Alive?.Initialise();
        mainIntactObj = BuildingPrefabLink.Alive?.PrefabInstance;
        mainDestroyedObj = DestroyedPrefabLink.Alive?.PrefabInstance;
        GetIntactInitialPosRotLocal(out var position, out var rotation);
        SceneObject?[] parts = [mainIntactObj, mainDestroyedObj, Host.Below("TriggerRoot"), Host.Below("DressingRoot")];
        foreach (var part in parts)
            Seat(part, position, rotation);

        FitToIsland(Transform, Builder.IslandScalar());
        DropExtraDetail(Host);
        if (!Builder.IsEditorLevel() && FocalPointObject != null)
            MarkFocalPoint(FocalPointObject);

        // A template cannot refer into the model that its link makes.
        DestructibleGroup = DestructibleGroup.Alive ?? mainIntactObj.Alive?.Below<BuildingDestructibleGroup>();
        DestructibleGroup.Alive?.OwnerBuilding = this;

        SetObjectVisibility(true, false);
        CreatedObjects = true;

        var staying = mainIntactObj.Alive?.AllBelow<BuildingStaticPart>() ?? [];
        Regroup("StaticParts", Host, [.. staying.SelectMany(part => part.Transforms())]);
    }

    void Seat(SceneObject? part, Vector3 position, Quaternion rotation)
    {
        if (part == null)
            return;

        part.Transform.SetParent(Transform, keepWorld: false);
        part.Transform.SetLocal(position, rotation, part.Transform.LocalScale);
    }

    /// <summary>
    /// Templates are laid out for the home island. On a larger one the models grow, while markers and spawners only
    /// move apart: whoever appears at one keeps his size.
    /// </summary>
    void FitToIsland(Transform parent, float scalar)
    {
        for (var i = 0; i < parent.ChildCount; i++)
        {
            var child = parent.Child(i);
            child.LocalPosition *= scalar;
            if (child.Host == mainIntactObj || child.Host == mainDestroyedObj)
                child.LocalScale *= scalar;
            else
                FitToIsland(child, scalar);
        }
    }

    void MarkFocalPoint(SceneObject focus)
    {
        var marker = Host.GetOrAdd<TargetMarker>();
        marker.TargetName = $"BUILDINGFOCUS_{Host.Name}_{focus.Name}";
        marker.Type = TargetMarker.TargetType.BuildingFocus;
        marker.VTMOffset = Vector3.Zero;
        marker.ParentTransform = focus.Transform;
        marker.BuildingOwner = this;
    }

    void InitCollapsibleParts()
    {
        var foot = Transform.Position;
        IntactBounds = FindBounds(mainIntactObj, out var bounds)
            ? bounds
            : Box.FromCorners(foot - new Vector3(0.5f, 0, 0.5f), foot + new Vector3(0.5f, collapseDropRate / 2, 0.5f));
        FindBounds(mainDestroyedObj, out destroyedBounds);
    }

    void SetupDynamicParts()
    {
        var sinking = Host.AllBelow<BuildingDynamicPart>().Select(part => part.Transform);
        if (mainIntactObj != null)
            Regroup("DynamicParts", mainIntactObj, [.. sinking]);
    }
}
