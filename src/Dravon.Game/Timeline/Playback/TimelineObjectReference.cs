namespace QOR;

/// <summary>
/// Puts a copy of a template, or of a scene's object, below its thread for as long as the thread is shown.
/// </summary>
public sealed class TimelineObjectReference : Script
{
    /// <summary>
    /// An asset path with <see cref="PathReference"/>; else the name or path of an object in the scenes.
    /// </summary>
    public string ObjectReferencePath = "";

    public SceneObject? ObjectReference;
    public bool PathReference;

    /// <summary>The copy takes this object's layer.</summary>
    public bool InheritLayer;

    AssetRef? objectAssetRef;
    bool wanted;

    public SceneObject? ObjectInstance { get; private set; }

    /// <summary>The timeline on the copy's root. It keeps to the thread's time.</summary>
    internal TimelineController? InstanceTimeline { get; private set; }

    public void OnEnableReference() => OnEnableReferencePlayMode();

    public void OnEnableReferencePlayMode()
    {
        wanted = true;
        if (PathReference)
        {
            // Given back only now, so that an asset that stays in use is not read again.
            var earlier = objectAssetRef;
            objectAssetRef = AssetManager.LoadAsset(ObjectReferencePath, asyncLoad: true, OnLoaded);
            earlier?.UnloadAsset();
            return;
        }

        if (ObjectReference == null)
            ObjectReference = SceneObject.Named(ObjectReferencePath);
        InstantiateReference(ObjectReference);
    }

    public void OnDisableReference()
    {
        Destroy(ObjectInstance);
        (ObjectInstance, InstanceTimeline, wanted) = (null, null, false);
    }

    public void RefreshObjectInstance()
    {
        OnDisableReference();
        OnEnableReferencePlayMode();
    }

    /// <summary>Does nothing while there is a copy already.</summary>
    public void InstantiateReference(SceneObject? template)
    {
        if (template == null || ObjectInstance != null)
            return;

        var instance = ObjectInstance = template.CopyInactive();
        instance.Name = template.Name;
        instance.Transform.SetParent(Transform, keepWorld: false);
        instance.Transform.SetLocal(Vector3.Zero, Quaternion.Identity, template.Transform.LocalScale);
        if (InheritLayer)
            instance.SetLayer(Host.Layer, below: true);
        instance.Active = true;

        InstanceTimeline = instance.Get<TimelineController>();
        var thread = Get<TimelineThread>();
        var outer = thread.Alive?.GetTimelineController();
        if (InstanceTimeline == null || outer == null)
            return;

        InstanceTimeline.CopyDelegates(outer);
        InstanceTimeline.GetTimeModifierComponent().ParentTimeModifier = thread;
    }

    protected override void OnDestroyed() => objectAssetRef?.UnloadAsset();

    // The thread may have been hidden again while the asset was on its way.
    void OnLoaded(AssetRef loaded)
    {
        if (this != null && wanted)
            InstantiateReference(loaded.Asset as SceneObject);
    }
}
