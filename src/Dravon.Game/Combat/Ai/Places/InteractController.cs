namespace Dravon;

/// <summary>A door, or the like, that opens when a character announces itself nearby.</summary>
public sealed class InteractController : Script
{
    /// <summary>Where the distance is measured from, if not from here.</summary>
    public Transform? ObjectLocator;

    public float InteractRange = 3;

    /// <summary>Height does not count.</summary>
    public bool RangeCheck2d = true;

    public string WaitRangeName = "Closed", ActivateRangeName = "Open";

    /// <summary>It opens only once.</summary>
    public bool RemoveOnActivate = true;

    [Authored] TimelineController? timelineController;
    bool markedForRemove;

    protected override void OnStarted()
    {
        timelineController = timelineController.Alive ?? Get<TimelineController>();
        if (timelineController == null)
            return;

        timelineController.PlayRange(WaitRangeName);
        InteractManager.Instance.AddInteractObj(this);
    }

    protected override void OnStep()
    {
        if (markedForRemove)
            InteractManager.Instance.RemoveInteractObj(this);
    }

    protected override void OnDestroyed()
    {
        if (InteractManager.ValidInstance)
            InteractManager.Instance.RemoveInteractObj(this);
    }

    /// <summary>Opens if the point is in range, and says whether it was.</summary>
    public bool CheckActivationOK(Vector3 vActivationPos)
    {
        var way = vActivationPos - (ObjectLocator.Alive ?? Transform).Position;
        if ((RangeCheck2d ? way.Flat : way).LengthSquared() >= InteractRange * InteractRange)
            return false;

        ActivateMe();
        return true;
    }

    public void ActivateMe()
    {
        timelineController.Alive?.PlayRange(ActivateRangeName);
        markedForRemove = RemoveOnActivate;
    }
}

/// <summary>Knows the doors that are waiting to be opened.</summary>
public sealed class InteractManager : MonoSingletonAuto<InteractManager>
{
    readonly List<InteractController> interactList = [];

    public void AddInteractObj(InteractController interactObj) => interactList.AddUnique(interactObj);

    public void RemoveInteractObj(InteractController interactObj) => interactList.Remove(interactObj);

    /// <summary>Opens all that are in range, and says whether there were any.</summary>
    public bool ProcessInteractMessage(Vector3 vProcessLocation)
    {
        var any = false;
        foreach (var door in interactList)
            any |= door.CheckActivationOK(vProcessLocation);
        return any;
    }
}
